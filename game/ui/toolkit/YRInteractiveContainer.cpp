#include "game/ui/toolkit/YRInteractiveContainer.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

LAYOUT_KIND(YRInteractiveContainer);

}  // namespace Halvo
