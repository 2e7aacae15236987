#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Provides the atlases of sprites that are loaded late. In low memory mode these are smaller ones.
class SpriteAtlasResourceManager final : public QNKit::ComponentSingleton<SpriteAtlasResourceManager> {
 public:
  std::vector<AtlasRef> masterAtlases;
  std::vector<AtlasRef> variantAtlases;  // smaller atlases, named "n_" and the name of the master atlas

  void AtlasRequested(const std::string& tag, const Atlas::Supply& give);
  /// Passes the first atlas of this name to `give`.
  static void SearchAtlas(const std::string& tag, const std::vector<AtlasRef>& atlases, const Atlas::Supply& give);

 protected:
  void OnWake() override;
};

}  // namespace Halvo
