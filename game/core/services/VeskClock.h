#pragma once
#include <string>
#include <string_view>

#include "engine/base/Time.h"
#include "game/core/Halvo.h"
#include "game/foundation/values/Numbers.h"

namespace Halvo {

enum class TimeSlot { Am, Pm };

/// The server's time: its last word, and what the device has seen pass since. From any thread.
class VeskClock {
 public:
  static DateTime UtcNow();
  static void Adjust(int64_t serverTimeSinceEpoch);
  /// The moment that the server means by so many milliseconds since 1970, whatever it sends.
  static DateTime At(double milliseconds) { return TobuKit::UnixTimestamp::FromMilliseconds(milliseconds); }
  static Ticks TimeSpanFromNow(DateTime time) { return time - UtcNow(); }
  /// By the device's own time zone.
  static TimeSlot GetTimeSlotNow();
};

/// Japan's calendar and clock, which all dates on the screen follow. It has no summer time.
class DateTimeUtility {
 public:
  static LocalDateTime ToJST(DateTime moment) {
    return LocalDateTime((moment + std::chrono::hours(9)).time_since_epoch());
  }
  static LocalDateTime ToJSTDateTimeFromUTCMillisec(double ms) { return ToJST(VeskClock::At(ms)); }
  static LocalDateTime JSTNow() { return ToJST(VeskClock::UtcNow()); }
};

/// Times as the screens show them. Ends are milliseconds since 1970.
class DateUtility {
 public:
  static std::string formatDisitColon(int seconds);
  /// How long an offer or an event still goes on: "あと3日", "あと5時間" or "あと45:07".
  static std::string RestTime(int64_t seconds);
  static std::string formatForUnlimitedStamina(int totalSec, std::string_view prefix);
  static std::string formatDisitJp(int sec, std::string_view prefix);
  static std::string EndTerm(double end, int fontSize, std::string_view suffix, bool isShowYear);
  static std::string EndTermDay(double end, int fontSize, std::string_view suffix);
  static std::string ResetTerm(double end, int fontSize);
  static std::string ResetTermOfWeek(double end, int fontSize);
  static std::string GetDayOfWeekJp(int dayOfWeek);
};

}  // namespace Halvo
