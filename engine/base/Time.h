#pragma once
// Dates and times.
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <functional>

namespace Engine {

/// Steps of 100 nanoseconds.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
/// Point in time, in UTC.
using DateTime = std::chrono::time_point<std::chrono::system_clock, Ticks>;
/// Date and time of day without a time zone.
using LocalDateTime = std::chrono::local_time<Ticks>;

namespace Time {

DateTime UtcNow();
/// Replaces the system clock in tests. Null restores it.
void SetClock(std::function<DateTime()> clock);

/// Converts to the device's time zone.
LocalDateTime ToLocal(DateTime moment);

/// Clamps to the years 1 to 9999, so that calculations can't overflow.
inline DateTime FromMilliseconds(int64_t sinceEpoch) {
  constexpr int64_t FIRST = -62'135'596'800'000, LAST = 253'402'300'799'999;
  return DateTime(std::chrono::milliseconds(std::clamp(sinceEpoch, FIRST, LAST)));
}
inline int64_t ToMilliseconds(DateTime moment) {
  return std::chrono::floor<std::chrono::milliseconds>(moment.time_since_epoch()).count();
}

struct Parts {
  int Year, Month, Day, Hour, Minute, Second, Millisecond;
  int Weekday;  // 0 is Sunday
};
Parts Split(LocalDateTime dateTime);

}  // namespace Time
}  // namespace Engine
