#pragma once
#include "engine/base/Time.h"

namespace Engine::Time {

/// Returns the time since the device was switched on, including sleep. Unlike the clock, nobody can set it.
Ticks Uptime();

}  // namespace Engine::Time
