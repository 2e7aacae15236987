#pragma once
#include "engine/scene/Kinds.h"

namespace Halvo {

/// The controls of this folder, for layouts.
void AddToolkit(Engine::Kinds& kinds);

}  // namespace Halvo
