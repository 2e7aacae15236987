#pragma once
#include "engine/base/Time.h"

namespace Engine::Time {

/// Returns the time since the device was switched on, including sleep. Unlike the clock, nobody can set it.
Ticks Uptime();
/// For tests: replaces the uptime; null restores it. Without this, the uptime follows a clock that SetClock() has set.
void SetUptime(std::function<Ticks()> uptime);

}  // namespace Engine::Time
