#include "game/content/SpriteAtlasResourceManager.h"

#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"

namespace Halvo {

void SpriteAtlasResourceManager::OnWake() {
  Atlas::Requested().Subscribe(
      *this, [this](const std::string& tag, const Atlas::Supply& give) { AtlasRequested(tag, give); });
}

void SpriteAtlasResourceManager::AtlasRequested(const std::string& tag, const Atlas::Supply& give) {
  if (LocalPreferences::LowMemoryMode.Get()) SearchAtlas("n_" + tag, variantAtlases, give);
  else SearchAtlas(tag, masterAtlases, give);
}

void SpriteAtlasResourceManager::SearchAtlas(const std::string& tag, const std::vector<AtlasRef>& atlases,
                                             const Atlas::Supply& give) {
  const auto found = std::ranges::find_if(atlases, [&](const AtlasRef& atlas) { return atlas && atlas->Name == tag; });
  if (found != atlases.end()) give(*found);
  else Log::Debug("<color=red>アトラスが見つかりません", tag, "</color>");
}

}  // namespace Halvo
