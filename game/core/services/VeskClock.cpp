#include "game/core/services/VeskClock.h"

#include <array>
#include <mutex>
#include <shared_mutex>

#include "engine/base/Uptime.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {
namespace {

struct Adjustment {
  std::shared_mutex lock;
  DateTime server = Time::UtcNow();
  Ticks device = Time::Uptime();
};
Adjustment& Last() {
  static Adjustment last;
  return last;
}

}  // namespace

DateTime VeskClock::UtcNow() {
  auto& last = Last();
  std::shared_lock hold(last.lock);
  return last.server + (Time::Uptime() - last.device);
}

void VeskClock::Adjust(int64_t serverTimeSinceEpoch) {
  constexpr auto JUMP = std::chrono::seconds(5);  // smaller differences are the time that an answer takes
  const DateTime expected = UtcNow(), now = Time::FromMilliseconds(serverTimeSinceEpoch);
  {
    auto& last = Last();
    std::unique_lock hold(last.lock);
    last.server = now;
    last.device = Time::Uptime();
  }
  if (std::chrono::abs(now - expected) > JUMP) Jumped();
}

TimeSlot VeskClock::GetTimeSlotNow() {
  const int hour = Time::Split(Time::ToLocal(UtcNow())).Hour;
  return hour >= 5 && hour < 19 ? TimeSlot::Am : TimeSlot::Pm;
}

// ---- texts

namespace {

constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

template <class... A> std::string JoinAll(const A&... parts) { return StringUtility::join(parts...); }

Time::Parts InJapan(double end) { return Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(end)); }

std::string HourOfHalfDay(const Time::Parts& time) {
  return JoinAll(time.Hour < 12 ? "午前" : "午後", time.Hour % 12 ? time.Hour % 12 : 12, "時");
}

}  // namespace

std::string DateUtility::formatDisitColon(int seconds) {
  const std::string hours = seconds < HOUR ? "" : Format::D2(seconds / HOUR) + ":";
  return JoinAll(hours, Format::D2(seconds % HOUR / MINUTE), ":", Format::D2(seconds % MINUTE));
}

std::string DateUtility::RestTime(int64_t seconds) {
  if (seconds >= DAY) return JoinAll("あと", seconds / DAY, "日");
  return seconds >= HOUR ? JoinAll("あと", seconds / HOUR, "時間") : "あと" + formatDisitColon(int(seconds));
}

std::string DateUtility::formatForUnlimitedStamina(int totalSec, std::string_view prefix) {
  if (totalSec >= HOUR) return JoinAll(prefix, totalSec / HOUR, "時間");
  return JoinAll(prefix, Format::D2(totalSec / MINUTE), ":", Format::D2(totalSec % MINUTE));
}

std::string DateUtility::formatDisitJp(int sec, std::string_view prefix) {
  if (sec >= DAY) return JoinAll(prefix, sec / DAY, "日");
  if (sec >= HOUR) return JoinAll(prefix, Format::D2(sec / HOUR), "時間", Format::D2(sec % HOUR / MINUTE), "分");
  if (sec >= MINUTE) return JoinAll(prefix, Format::D2(sec / MINUTE), "分", Format::D2(sec % MINUTE), "秒");
  return sec >= 1 ? JoinAll(prefix, Format::D2(sec), "秒") : "";
}

std::string DateUtility::EndTerm(double end, int fontSize, std::string_view suffix, bool isShowYear) {
  const auto time = InJapan(end);
  const std::string year = isShowYear ? JoinAll(time.Year, "/") : "";
  return JoinAll("<size=", fontSize, ">", year, Format::D2(time.Month), "/", Format::D2(time.Day), " ",
                 Format::D2(time.Hour), ":", Format::D2(time.Minute), "</size>", suffix);
}

std::string DateUtility::EndTermDay(double end, int fontSize, std::string_view suffix) {
  const auto time = InJapan(end);
  return JoinAll("<size=", fontSize, ">", Format::D2(time.Month), "月", Format::D2(time.Day), "日</size>", suffix);
}

std::string DateUtility::ResetTerm(double end, int fontSize) {
  return JoinAll("<size=", fontSize, ">", HourOfHalfDay(InJapan(end)), "</size>");
}

std::string DateUtility::ResetTermOfWeek(double end, int fontSize) {
  const auto time = InJapan(end);
  return JoinAll("<size=", fontSize, ">", GetDayOfWeekJp(time.Weekday), HourOfHalfDay(time), "</size>");
}

std::string DateUtility::GetDayOfWeekJp(int dayOfWeek) {
  static constexpr std::array NAMES{"日曜日", "月曜日", "火曜日", "水曜日", "木曜日", "金曜日", "土曜日"};
  return dayOfWeek >= 0 && dayOfWeek < int(NAMES.size()) ? NAMES[size_t(dayOfWeek)] : "";
}

}  // namespace Halvo
