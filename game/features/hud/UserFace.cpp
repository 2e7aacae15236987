#include "game/features/hud/UserFace.h"

#include "engine/async/Load.h"
#include "engine/data/Resources.h"
#include "game/core/services/Logger.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {

static Task<> LoadFace(YRImage& image, std::string url, float scale, Ref<ITextureLoader> loader) {
  auto texture = co_await Try(loader->CreateLoadTask(url));
  if (!texture) co_return Log::Error("Failed LoadUserThumbnail : ", url);
  image.SetImage(*texture, url, loader).SetColor(0xFFFFFF);
  image.SetSize(float((*texture)->Width()) * scale, float((*texture)->Height()) * scale);
}

void UserFace::Load(YRImage& image, const std::string& code, float emptySize, float scale, Ref<ITextureLoader> loader) {
  _loading.End();
  image.SetImage(Resources::Get<Sprite>("ui/UserEmptyIcon")).SetColor(0xF0EADA).PreserveAspect(true);
  image.SetSize(emptySize, emptySize);
  std::string url = URLConfiguration::GetUserThumbnailURL(code, "left");
  if (loader && !url.empty()) _loading = Start(image, LoadFace(image, std::move(url), scale, loader));
}

}  // namespace Halvo
