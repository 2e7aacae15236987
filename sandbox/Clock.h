#pragma once
#include <cstdint>

namespace Sandbox {

constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

/// Days begin at five in the morning in Japan, their second halves at five in the afternoon.
constexpr int64_t HalfDayOf(int64_t moment) { return (moment + 4 * HOUR) / (DAY / 2); }
constexpr int64_t DayOf(int64_t moment) { return HalfDayOf(moment) / 2; }
constexpr int64_t StartOf(int64_t day) { return day * DAY - 4 * HOUR; }

}  // namespace Sandbox
