#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Loads pictures that are packaged with the client. Returns null and logs a message if a picture is missing.
class ResourceLoader {
 public:
  static TextureRef LoadPng(std::string_view path);
  static SpriteRef LoadSprite(std::string_view name) { return LoadSprite("Core", name); }
  static SpriteRef LoadSprite(std::string_view category, std::string_view name);
  static AtlasRef LoadFurnitureAtlas(std::string_view code);
  static void ClearFurnitureAtlas(const std::string& code);
};

}  // namespace Halvo
