#include "game/area/objects/AreaObjectManager.h"

#include <map>

namespace Halvo {

static SpriteRef Cut(const TextureRef& texture, Box pixels, Vec2 pivot) {
  using Key = std::tuple<const Texture*, float, float, float, float>;
  static std::map<Key, std::weak_ptr<const Sprite>> sprites;
  std::weak_ptr<const Sprite>& known = sprites[{texture.get(), pixels.x, pixels.y, pixels.w, pixels.h}];
  if (auto sprite = known.lock()) return sprite;
  const auto sprite =
      std::make_shared<const Sprite>(Sprite{.Source = texture, .Pixels = pixels, .Pivot = pivot, .PixelsPerUnit = 1});
  known = sprite;
  std::erase_if(sprites, [](auto& one) { return one.second.expired(); });
  return sprite;
}

SpriteRef AreaObjectManager::CreatePartSprite(const TextureRef& texture,
                                              const FurnitureImageMetadata::PartImageMetadata& meta) {
  const Vec2 size = texture->Size();
  const float x = std::clamp(meta.OffsetX, 0.f, size.x);
  const float y = std::clamp(size.y - meta.OffsetY - meta.Height, 0.f, size.y);
  return Cut(texture, {x, y, std::clamp(meta.Width, 0.f, size.x - x), std::clamp(meta.Height, 0.f, size.y - y)},
             {0, 0});
}

SpriteRef AreaObjectManager::CreatePlantSprite(const TextureRef& texture,
                                               const PlantMetadata::PlantImageMetadata& meta) {
  const Vec2 size = texture->Size();
  return Cut(texture, {0, 0, std::clamp(meta.Width, 0.f, size.x), std::clamp(meta.Height, 0.f, size.y)}, {0.5f, 0});
}

SpriteRef AreaObjectManager::CreateSoilSprite(const TextureRef& texture) {
  return Cut(texture, {0, 0, texture->Size().x, texture->Size().y}, {0.5f, 0});
}

}  // namespace Halvo
