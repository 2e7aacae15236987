#pragma once
#include <string>
#include <string_view>

#include "engine/async/Event.h"
#include "engine/base/Time.h"
#include "game/core/Halvo.h"
#include "game/foundation/values/Numbers.h"

namespace Halvo {

enum class TimeSlot { Am, Pm };

/// Server time: the last time that the server has sent, plus the device's uptime since then. Setting the device's clock
/// doesn't change it.
class VeskClock {
 public:
  /// Notified after Adjust() has moved the time by more than a few seconds: timers that wait for a server time must be
  /// started anew.
  static inline const Event<> Jumped;

  /// Thread-safe.
  static DateTime UtcNow();
  /// Takes over the server's time, in milliseconds since 1970. Call it on the main thread.
  static void Adjust(int64_t serverTimeSinceEpoch);
  /// Converts a server time in milliseconds since 1970. Values out of range are clamped.
  static DateTime At(double milliseconds) { return TobuKit::UnixTimestamp::FromMilliseconds(milliseconds); }
  static Ticks TimeSpanFromNow(DateTime time) { return time - UtcNow(); }
  /// Returns the current half of the day in the device's time zone.
  static TimeSlot GetTimeSlotNow();
};

/// Japanese local time, in which all dates on the screen are shown. Japan has no daylight saving time.
class DateTimeUtility {
 public:
  static LocalDateTime ToJST(DateTime moment) {
    return LocalDateTime((moment + std::chrono::hours(9)).time_since_epoch());
  }
  static LocalDateTime ToJSTDateTimeFromUTCMillisec(double ms) { return ToJST(VeskClock::At(ms)); }
  static LocalDateTime JSTNow() { return ToJST(VeskClock::UtcNow()); }
};

/// Formats times for the screen. End times are in milliseconds since 1970.
class DateUtility {
 public:
  static std::string formatDisitColon(int seconds);
  /// Formats the remaining time of an offer or event: "あと3日", "あと5時間" or "あと45:07".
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
