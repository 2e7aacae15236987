#include "game/core/services/ResourceLoader.h"

#include "engine/data/Resources.h"
#include "game/core/services/Logger.h"

namespace Halvo {

static std::map<std::string, AtlasRef, std::less<>> atlases;  // atlases by category

TextureRef ResourceLoader::LoadPng(std::string_view path) { return Resources::Get<Texture>(path); }

SpriteRef ResourceLoader::LoadSprite(std::string_view category, std::string_view name) {
  AtlasRef& atlas = atlases[std::string(category)];
  const bool core = category == "Core";  // the sprites that all controls share
  if (!atlas) atlas = Resources::Get<Atlas>(core ? "atlas/ui" : StringUtility::join("UIAsset/", category, "Atlas"));
  if (!atlas) {
    Log::Info("UIAsset/", category, "Atlasがありません");
    return nullptr;
  }
  SpriteRef sprite = atlas->Get(name);
  if (!sprite) Log::Info(category, core ? "UIAtlasに含まれていません : " : "Atlasに含まれていません : ", name);
  return sprite;
}

AtlasRef ResourceLoader::LoadFurnitureAtlas(std::string_view code) {
  return Resources::Get<Atlas>(StringUtility::join("Furniture/", code));
}

void ResourceLoader::ClearFurnitureAtlas(const std::string& code) { atlases.erase(code); }

}  // namespace Halvo
