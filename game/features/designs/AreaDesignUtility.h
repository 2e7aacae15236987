#pragma once
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

class AreaDesignUtility {
 public:
  /// Shows the first of the `urls` that can be loaded, cropped to fill the image.
  static void ShowPicture(YRImage& image, Pictures::Urls urls, Pictures::Loader loader, Callback<void()> shown = {});
};

}  // namespace Halvo
