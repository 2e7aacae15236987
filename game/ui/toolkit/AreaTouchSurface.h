#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Takes touches on an area that is drawn on a canvas. Distinguishes touches on the area from those on pages and
/// windows in front of it.
class AreaTouchSurface : public InteractiveUIComponent {};

}  // namespace Halvo
