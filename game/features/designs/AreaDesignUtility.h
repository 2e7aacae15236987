#pragma once
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

class AreaDesignUtility {
 public:
  /// The first picture that there is, in the shape of the image.
  static void ShowPicture(YRImage& image, Pictures::Urls urls, Pictures::Loader loader, Callback<void()> shown = {});
};

}  // namespace Halvo
