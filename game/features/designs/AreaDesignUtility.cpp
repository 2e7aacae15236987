#include "game/features/designs/AreaDesignUtility.h"

namespace Halvo {

void AreaDesignUtility::ShowPicture(YRImage& image, Pictures::Urls urls, Pictures::Loader loader,
                                    Callback<void()> shown) {
  Pictures::Exchange(image, std::move(urls), std::move(loader), [&image, shown = std::move(shown)] {
    Pictures::Cover(image);
    shown();
  });
}

}  // namespace Halvo
