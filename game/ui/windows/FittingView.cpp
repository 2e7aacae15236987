#include "game/ui/windows/FittingView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"

namespace Halvo {

void FittingView::Initialize() {
  _backButton->OnClick([this] { OnClickBackButton(); });
}

void FittingView::UpdateAvatar(const AvatarData& userData, float avatarSize, int order) {
  _dressing.Cancel();
  _avatarContainer->RemoveAllChildren();
  auto data = userData.Clone();
  data->IsSelf = false;
  _dressing = Start(*this, Dress(std::move(data), avatarSize, order));
}

Task<> FittingView::Dress(std::shared_ptr<AvatarData> data, float avatarSize, int order) {
  Node& node = AvatarView::Make(&_avatarContainer->Host());
  AvatarView* const avatar =
      co_await UIAvatarView::Create(node, data, SortingLayerDefine::BaseUI, _avatarContainer->Host(), true, false);
  avatar->UpdateSortingGroupOrder(order);
  avatar->UpdateScale(avatarSize);
  avatar->ShowCurrentView();
}

REGISTER_COMPONENT(FittingView);

}  // namespace Halvo
