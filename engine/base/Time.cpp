#include "engine/base/Uptime.h"

#include <ctime>
#include <mutex>

namespace Engine::Time {
namespace {
std::mutex lock;
std::function<DateTime()> clock;
std::function<Ticks()> uptime;
}  // namespace

DateTime UtcNow() {
  std::lock_guard hold(lock);
  return clock ? clock() : std::chrono::floor<Ticks>(std::chrono::system_clock::now());
}

void SetClock(std::function<DateTime()> other) {
  std::lock_guard hold(lock);
  clock = std::move(other);
}

Ticks Uptime() {
  std::lock_guard hold(lock);
  if (uptime) return uptime();
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  const auto passed =
      std::chrono::floor<Ticks>(std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec));
  static const DateTime begin = std::chrono::floor<Ticks>(std::chrono::system_clock::now()) - passed;
  return clock ? clock() - begin : passed;
}

void SetUptime(std::function<Ticks()> other) {
  std::lock_guard hold(lock);
  uptime = std::move(other);
}

LocalDateTime ToLocal(DateTime moment) {
  const auto seconds = std::chrono::floor<std::chrono::seconds>(moment.time_since_epoch());
  const std::time_t time = seconds.count();
  std::tm here{};
  localtime_r(&time, &here);
  return LocalDateTime(moment.time_since_epoch() + std::chrono::seconds(here.tm_gmtoff));
}

Parts Split(LocalDateTime dateTime) {
  const auto day = std::chrono::floor<std::chrono::days>(dateTime);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::milliseconds>(dateTime - day));
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          int(time.hours().count()),
          int(time.minutes().count()),
          int(time.seconds().count()),
          int(time.subseconds().count()),
          int(std::chrono::weekday(day).c_encoding())};
}

}  // namespace Engine::Time
