#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Gives sprites their atlas when they are first drawn, where that comes late. Where memory is scarce it is a smaller
/// one.
class SpriteAtlasResourceManager final : public QNKit::ComponentSingleton<SpriteAtlasResourceManager> {
 public:
  std::vector<AtlasRef> masterAtlases;
  std::vector<AtlasRef> variantAtlases;  // each is named after its master, with "n_" before it

  void AtlasRequested(const std::string& tag, const Atlas::Supply& give);
  /// The first of that name.
  static void SearchAtlas(const std::string& tag, const std::vector<AtlasRef>& atlases, const Atlas::Supply& give);

 protected:
  void OnWake() override;
};

}  // namespace Halvo
