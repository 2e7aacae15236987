#include "engine/render/Sprite.h"

namespace Engine {

SpriteRef Sprite::Whole(TextureRef texture, Vec2 pivot, float perUnit) {
  const Box all = texture ? Box{0, 0, float(texture->Width()), float(texture->Height())} : Box{};
  return std::make_shared<Sprite>(Sprite{std::move(texture), all, pivot, perUnit});
}

SpriteRef Atlas::Get(std::string_view name) const {
  const auto place = std::ranges::find(_sprites, name, [](const SpriteRef& sprite) -> auto& { return sprite->Name; });
  return place == _sprites.end() ? nullptr : *place;
}

}  // namespace Engine
