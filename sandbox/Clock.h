#pragma once
#include <cstdint>
#include <initializer_list>

namespace Sandbox {

constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

/// Days begin at five in the morning in Japan, their second halves at five in the afternoon.
constexpr int64_t HalfDayOf(int64_t moment) { return (moment + 4 * HOUR) / (DAY / 2); }
constexpr int64_t DayOf(int64_t moment) { return HalfDayOf(moment) / 2; }
constexpr int64_t StartOf(int64_t day) { return day * DAY - 4 * HOUR; }

/// What is there for some days, pauses for others and comes anew.
struct Season {
  int64_t Number, Start, End;

  bool IsOn(int64_t now) const { return now < End; }
};
/// The one that began last.
constexpr Season SeasonAt(int64_t now, int32_t days, int32_t pause = 0) {
  const int64_t length = days + pause, number = DayOf(now) / length;
  return {number, StartOf(number * length), StartOf(number * length + days)};
}

/// What began while the clock was ahead begins now, and its ends come as much sooner. True if it did.
constexpr bool ShiftToNow(int64_t& start, int64_t now, std::initializer_list<int64_t*> ends = {}) {
  const int64_t ahead = start - now;
  if (ahead <= 0) return false;
  start = now;
  for (int64_t* const end : ends) *end -= ahead;
  return true;
}

/// What comes once a day waits for one that is later than the last. Nobody waits for longer than a week.
constexpr bool SetDayBack(int64_t& last, int64_t now) {
  const int64_t today = DayOf(now);
  if (last - today <= 7) return false;
  last = today;
  return true;
}

}  // namespace Sandbox
