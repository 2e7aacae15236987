#pragma once
// The time of day, as far as the device knows it.
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <functional>

namespace Engine {

/// Steps of 100 nanoseconds.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
/// A moment, the same everywhere.
using DateTime = std::chrono::time_point<std::chrono::system_clock, Ticks>;
/// What a calendar and a clock on the wall show. Moments and readings do not mix.
using LocalDateTime = std::chrono::local_time<Ticks>;

namespace Time {

DateTime UtcNow();
/// For tests: from now on the device's clock says this; null gives it back.
void SetClock(std::function<DateTime()> clock);

/// The device's own time zone.
LocalDateTime ToLocal(DateTime moment);

/// What lies before the year 1 or after 9999 becomes the nearest moment within, so that one can reckon with it.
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
Parts Split(LocalDateTime reading);

}  // namespace Time
}  // namespace Engine
