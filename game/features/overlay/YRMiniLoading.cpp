#include "game/features/overlay/YRMiniLoading.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/Logger.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRMiniLoading::SetAnimal(std::string_view key, int posX, int posY, bool flipX) {
  const auto data = Resources::Get<SkeletonData>("skeletons/" + std::string(key));
  if (!data) return Log::Error("there is no skeleton ", key);
  _skelSkeleton->Show(data);
  _skelSkeleton->FlipX = flipX;
  _skelSkeleton->Host().SetScale({});
  _skelSkeleton->Host().SetPosition({float(posX), float(posY), 0});
  _skelSkeleton->Play(0, "loading_0", true);
}

void YRMiniLoading::Show() {
  if (std::exchange(_isShowAnime, true)) return;
  _next.Cancel();
  BaseUIComponent::Show();
}

void YRMiniLoading::StartAnimation() {
  _next = After(*this, 0.2, [this] {
    _skelSkeleton->Host().SetScale({ViewConfiguration::SkelScale, ViewConfiguration::SkelScale});
    _isShowAnime = false;
  });
}

void YRMiniLoading::StartHideAnimation() {
  _isShowAnime = false;
  _skelSkeleton->Host().SetScale({});
  _next = After(*this, 0.6, [this] { Hide(); });
}

REGISTER_COMPONENT(YRMiniLoading);

}  // namespace Halvo
