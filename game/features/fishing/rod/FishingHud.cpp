#include "game/features/fishing/rod/FishingHud.h"

#include "engine/scene/Kinds.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"

namespace Halvo {

LAYOUT_KIND(FishingSlot);
LAYOUT_KIND(FishingHud);

}  // namespace Halvo
