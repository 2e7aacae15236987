#include "game/features/designs/AreaDesignUtility.h"

#include "game/core/services/Logger.h"
#include "game/core/services/TextureUtility.h"

namespace Halvo {

Task<> AreaDesignUtility::ShowPicture(YRImage& image, std::vector<std::string> urls, Ref<ITextureLoader> loader,
                                      Callback<void()> shown) {
  for (const std::string& url : urls) {
    if (!loader || url.empty()) continue;
    TextureClaim claim(url, loader);  // the picture is copied
    const auto texture = co_await Try(loader->CreateLoadTask(url));
    if (texture && *texture.Value) {
      image.SetImage(TextureUtility::ClipTexture(*texture.Value, int(image.Width()), int(image.Height()), false));
      image.SetColor(0xFFFFFF);
      shown();
      co_return;
    }
    claim.HandOver();
    if (&url == &urls.back()) Log::Error(url, " can't be shown");
  }
}

}  // namespace Halvo
