#include "game/features/garden/AreaUIUtility.h"

#include "game/core/services/StringUtility.h"

namespace Halvo {

template <class... A> static std::string join(const A&... parts) { return StringUtility::join(parts...); }

static constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

std::string AreaUIUtility::GetGrowTime(double time) {
  constexpr double MAX_LENGTH = 1e9;
  const auto seconds = int64_t(std::clamp(time, 0., MAX_LENGTH));
  const int64_t days = seconds / DAY, hours = seconds % DAY / HOUR, minutes = seconds % HOUR / MINUTE;
  if (days >= 1) return hours == 0 ? join(days, "日") : Format::F1(float(days) + float(hours) / 24) + "日";
  const std::string minute = minutes >= 1 ? join(minutes, "分") : "";
  if (hours >= 1) return join(hours, "時間", minute);
  return minute + (seconds % MINUTE >= 1 ? join(seconds % MINUTE, "秒") : "");
}

std::string AreaUIUtility::GetRestTime(Ticks left) {
  if (left <= Ticks(0)) return "収穫できます";
  const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();
  if (seconds < MINUTE) return join("あと", Format::D2(int(seconds)), "秒");
  if (seconds < HOUR)
    return join("あと", Format::D2(int(seconds / MINUTE)), "分", Format::D2(int(seconds % MINUTE)), "秒");

  // Round up to the smallest unit that is shown.
  const int64_t unit = seconds < DAY ? MINUTE : HOUR, rounded = (seconds + unit - 1) / unit * unit;
  const int64_t days = rounded / DAY, hours = rounded % DAY / HOUR, minutes = rounded % HOUR / MINUTE;
  return join("あと", days >= 1 ? join(days, "日") : "", hours >= 1 ? join(hours, "時間") : "",
              minutes >= 1 ? join(Format::D2(int(minutes)), "分") : "");
}

}  // namespace Halvo
