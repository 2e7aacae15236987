#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class AreaDesignUtility {
 public:
  /// Shows the first picture that can be downloaded, in the shape of the element. The flow ends with the element.
  static Task<> ShowPicture(YRImage& image, std::vector<std::string> urls, Ref<ITextureLoader> loader,
                            Callback<void()> shown = {});
};

}  // namespace Halvo
