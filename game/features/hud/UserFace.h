#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// A player's picture, which comes from the content host. Until then, and if there is none, it is an empty face.
class UserFace {
 public:
  /// The empty one is so many units large; the other so many for each pixel of its picture. The last one asked for
  /// counts.
  void Load(YRImage& image, const std::string& code, float emptySize, float scale, Ref<ITextureLoader> loader);

 private:
  Slot _loading;
};

}  // namespace Halvo
