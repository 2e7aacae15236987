#include "game/ui/windows/YRUIAvatarView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/npc/NPCCreator.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"

namespace Halvo {

/// Returns the code of the townsperson, or an empty string for players.
static std::string NpcCode(const std::string& avatar) {
  if (avatar.starts_with("npc_")) return avatar;
  return avatar == "emily" || avatar == "mary" ? "npc_" + avatar : "";
}

void YRUIAvatarView::Initialize(int sortingOrder, bool hasName, std::string name) {
  IsLoaded = false;
  _sortingOrder = sortingOrder;
  _balloon->Initialize();
  UIAvatarView::SetLayer(_balloon->Host());
  _balloon->SetSortingLayer(SortingLayerDefine::BaseUI);
  _balloon->SetSortingOrder(sortingOrder + 1);
  _balloon->SetName(hasName ? std::optional(std::move(name)) : std::nullopt);
  _balloon->HideBalloon();
}

Task<> YRUIAvatarView::SetAvatar(std::shared_ptr<AvatarData> data) {
  IsLoaded = false;
  _avatarContainer->RemoveAllChildren();  // also removes an avatar that is still being created
  _avatar = {};
  if (const std::string code = NpcCode(data->Code); !code.empty()) {
    const auto items = data->Body ? data->Body->Item : NPCCreator::Items();
    NPCView* const npc =
        co_await UINPCView::Create(NPCView::Make(&_avatarContainer->Host()), code, SortingLayerDefine::BaseUI, items);
    npc->UpdateSortingGroupOrder(_sortingOrder);
    npc->UpdateScale(float(_avatarSize));
    _avatar = npc;
    IsLoaded = true;
    co_return;
  }
  Node& node = AvatarView::Make(&_avatarContainer->Host());
  AvatarView* const made =
      co_await UIAvatarView::Create(node, data, SortingLayerDefine::BaseUI, _avatarContainer->Host(), false, false);
  _avatar = made;
  _avatar->UpdateSortingGroupOrder(_sortingOrder);
  _avatar->UpdateScale(float(_avatarSize * _avatar->AvatarScale()) / 90);
  _avatar->ShowCurrentView();
  _avatar->Host().SetPosition({});
  IsLoaded = true;
}

void YRUIAvatarView::PlayAction(const std::string& actionCode) {
  if (_avatar) _avatar->PlayAction(actionCode, false);
}

void YRUIAvatarView::StopAction(bool immediate) {
  if (_avatar) _avatar->StopAction(immediate);
}

void YRUIAvatarView::ChangeDirection(int direction) {
  if (_avatar) _avatar->ChangeDirection(direction);
}

void YRUIAvatarView::HideAvatar() {
  if (_avatar) _avatar->Host().SetActive(false);
}

void YRUIAvatarView::Talk(const std::string& message, std::string_view balloonType, double displayMS,
                          Callback<void()> onComplete) {
  _balloon->UpdateBalloon(balloonType, true);
  _balloon->SetText(message);
  _balloon->ShowBalloon();
  After(*this, displayMS / 1000, std::move(onComplete));
}

REGISTER_COMPONENT(YRUIAvatarView);

}  // namespace Halvo
