#pragma once
#include "engine/render/Sprite.h"
#include "game/area/objects/FurnitureMetadata.h"
#include "game/area/objects/PlantMetadata.h"

namespace Halvo {

/// Cuts the sprites of area objects out of their pictures. Who asks for the same one gets the same, so that a field of
/// a hundred tulips has one picture. Rectangles that reach out of the picture are cut back to it.
struct AreaObjectManager {
  static SpriteRef CreatePartSprite(const TextureRef& texture, const FurnitureImageMetadata::PartImageMetadata& meta);
  /// Stands on its lower middle.
  static SpriteRef CreatePlantSprite(const TextureRef& texture, const PlantMetadata::PlantImageMetadata& meta);
  static SpriteRef CreateSoilSprite(const TextureRef& texture);
};

}  // namespace Halvo
