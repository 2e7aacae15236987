#pragma once
#include "engine/scene/ComponentRegistry.h"

namespace Engine {

/// Makes this folder's components known to layouts, and its assets to resources and bundles: textures, sprites, atlases
/// and materials.
void RegisterRenderTypes(ComponentRegistry& kinds);

}  // namespace Engine
