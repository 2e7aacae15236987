#pragma once
#include "game/core/services/URLConfiguration.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

/// Second fish of a bonus time, while it is pulled out of the water.
class FishingAbundanceFish {
 public:
  std::shared_ptr<FishingSignData> SignData;
  WeakRef<YRImage> RealFishImage;

  void SetSignData(std::shared_ptr<FishingSignData> sign) { SignData = std::move(sign); }
  /// Loads the fish's picture. Does nothing until both the data and the image are set.
  void SetRealFishImage(WeakRef<ITextureLoader> loader) {
    if (!SignData || !RealFishImage) return;
    Pictures::Replace(*RealFishImage, {URLConfiguration::GetFishingImageURL("fish", SignData->Code)},
                      std::move(loader));
  }
  void Clean() { *this = {}; }
};

}  // namespace Halvo
