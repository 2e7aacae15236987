#pragma once
#include "engine/render/Sprite.h"
#include "game/area/objects/FurnitureMetadata.h"
#include "game/area/objects/PlantMetadata.h"

namespace Halvo {

/// Creates the sprites of area objects from their textures. Equal calls share one sprite. Rectangles that exceed the
/// texture are clipped.
struct AreaObjectManager {
  static SpriteRef CreatePartSprite(const TextureRef& texture, const FurnitureImageMetadata::PartImageMetadata& meta);
  /// The pivot is the bottom centre.
  static SpriteRef CreatePlantSprite(const TextureRef& texture, const PlantMetadata::PlantImageMetadata& meta);
  static SpriteRef CreateSoilSprite(const TextureRef& texture);
};

}  // namespace Halvo
