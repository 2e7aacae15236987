#include "game/features/fishing/rod/FishingHud.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"

namespace Halvo {

REGISTER_COMPONENT(FishingSlot);
REGISTER_COMPONENT(FishingHud);

}  // namespace Halvo
