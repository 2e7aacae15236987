#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// `Show` or `Hide`, as it is now.
inline void SetVisible(BaseUIComponent& element, bool on) { on ? element.Show() : element.Hide(); }

}  // namespace Halvo
