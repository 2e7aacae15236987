#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Where a place that lies on the canvas is touched. By it others tell a place from the pages and windows over it.
class AreaTouchSurface : public InteractiveUIComponent {};

}  // namespace Halvo
