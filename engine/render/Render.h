#pragma once
#include "engine/scene/ComponentRegistry.h"

namespace Engine {

/// Registers this folder's components for layouts, and textures, sprites, atlases and materials as kinds of assets.
void RegisterRenderTypes(ComponentRegistry& kinds);

}  // namespace Engine
