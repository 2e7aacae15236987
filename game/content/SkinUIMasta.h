#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Skin for the controls around the garden. Empty keys keep the default look.
struct SkinUIMasta {
  std::string Name;
  std::string AtlasName;  // name of the atlas in the same bundle
  std::string GardeningButtonFrontSkelKey, GardeningButtonBackSkelKey, UserThumbnailSkelKey;
  AtlasRef ImageAtlas;

  void Describe(auto& field) {
    field("name", Name);
    field("atlas", AtlasName, Optional);
    field("gardeningButtonFrontSkelKey", GardeningButtonFrontSkelKey, Optional);
    field("gardeningButtonBackSkelKey", GardeningButtonBackSkelKey, Optional);
    field("userThumbnailSkelKey", UserThumbnailSkelKey, Optional);
  }
};

}  // namespace Halvo
