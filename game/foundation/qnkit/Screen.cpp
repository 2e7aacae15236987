#include "game/foundation/qnkit/Screen.h"

#include "engine/scene/ComponentRegistry.h"

namespace QNKit {

REGISTER_COMPONENT(QualityManager);
REGISTER_COMPONENT(GameScreen);

}  // namespace QNKit
