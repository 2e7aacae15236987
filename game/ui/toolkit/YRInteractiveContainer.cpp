#include "game/ui/toolkit/YRInteractiveContainer.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

REGISTER_COMPONENT(YRInteractiveContainer);

}  // namespace Halvo
