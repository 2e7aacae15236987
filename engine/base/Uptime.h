#pragma once
#include "engine/base/Time.h"

namespace Engine::Time {

/// What has passed since the device was switched on, its sleep included. The clock can be set, this can't.
Ticks Uptime();
/// For tests: from now on it is this; null gives it back. Without it a test's clock counts.
void SetUptime(std::function<Ticks()> uptime);

}  // namespace Engine::Time
