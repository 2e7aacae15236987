#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Calls Show() or Hide().
inline void SetVisible(BaseUIComponent& element, bool on) { on ? element.Show() : element.Hide(); }

}  // namespace Halvo
