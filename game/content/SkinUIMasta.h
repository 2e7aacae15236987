#pragma once
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// A look of the garden's frame. What it leaves empty stays as it is.
struct SkinUIMasta {
  std::string Name;
  std::string AtlasName;  // the asset beside it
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
