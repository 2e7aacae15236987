#pragma once
#include <cstdint>
#include <initializer_list>

namespace Sandbox {

constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

/// A game day begins at 5:00 in Japan, its second half at 17:00.
constexpr int64_t HalfDayOf(int64_t moment) { return (moment + 4 * HOUR) / (DAY / 2); }
constexpr int64_t DayOf(int64_t moment) { return HalfDayOf(moment) / 2; }
constexpr int64_t StartOf(int64_t day) { return day * DAY - 4 * HOUR; }

/// A period of something that is open for some days, closed for others, and then starts again.
struct Season {
  int64_t Number, Start, End;

  bool IsOn(int64_t now) const { return now < End; }
};
/// Returns the latest period that has begun.
constexpr Season SeasonAt(int64_t now, int32_t days, int32_t pause = 0) {
  const int64_t length = days + pause, number = DayOf(now) / length;
  return {number, StartOf(number * length), StartOf(number * length + days)};
}

/// Corrects times that were saved while the clock was ahead: a start in the future is set to now, and `ends` move by
/// the same amount. Returns whether anything was wrong.
constexpr bool ShiftToNow(int64_t& start, int64_t now, std::initializer_list<int64_t*> ends = {}) {
  const int64_t ahead = start - now;
  if (ahead <= 0) return false;
  start = now;
  for (int64_t* const end : ends) *end -= ahead;
  return true;
}

/// Corrects the day of the last daily event if the clock was ahead when it was saved: more than a week in the future
/// becomes today. Returns whether it was wrong.
constexpr bool SetDayBack(int64_t& last, int64_t now) {
  const int64_t today = DayOf(now);
  if (last - today <= 7) return false;
  last = today;
  return true;
}

}  // namespace Sandbox
