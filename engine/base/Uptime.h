#pragma once
#include "engine/base/Time.h"

namespace Engine::Time {

/// What has passed since the device was switched on, its sleep included. The clock can be set, this can't.
Ticks Uptime();

}  // namespace Engine::Time
