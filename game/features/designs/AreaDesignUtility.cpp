#include "game/features/designs/AreaDesignUtility.h"

namespace Halvo {

void AreaDesignUtility::ShowPicture(YRImage& image, Pictures::Urls urls, Pictures::Loader loader,
                                    Callback<void()> shown) {
  Pictures::Replace(image, std::move(urls), std::move(loader), [&image, shown = std::move(shown)] {
    Pictures::CropToFill(image);
    shown();
  });
}

}  // namespace Halvo
