#include "game/features/profile/ProfileAvatarView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/npc/NPCCreator.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"

namespace Halvo {

static constexpr float SIZE = 180;
static constexpr int FRONT_LEFT = 0, FRONT_RIGHT = 1;  // directions of AvatarView

void ProfileAvatarView::Initialize(int sortingOrder) {
  _sortingOrder = sortingOrder;
  _defaultAvatarContainerPosition = {_avatarContainer->X(), _avatarContainer->Y()};
}

Task<> ProfileAvatarView::SetAvatar(std::shared_ptr<AvatarData> userData) {
  _avatarContainer->RemoveAllChildren();  // removes an avatar that is still loading, too
  _avatar = {};
  Node& container = _avatarContainer->Host();
  if (userData->Code == "emily" || userData->Code == "mary") {
    _defaultAvatarContainerPosition = {203, -142};
    _avatarContainer->SetPosition(_defaultAvatarContainerPosition);
    NPCView* const npc =
        co_await UINPCView::Create(NPCView::Make(&container), "npc_" + userData->Code, SortingLayerDefine::BaseUI, {});
    npc->UpdateScale(SIZE);
    _avatar = npc;
  } else {
    AvatarView* const avatar = co_await UIAvatarView::Create(AvatarView::Make(&container), userData,
                                                             SortingLayerDefine::BaseUI, container, false, false);
    avatar->UpdateScale(SIZE * float(avatar->AvatarScale()) / 90);
    avatar->ShowCurrentView();
    avatar->Host().SetPosition({});
    _avatar = avatar;
  }
  _avatar->UpdateSortingGroupOrder(_sortingOrder);
}

void ProfileAvatarView::PlayAction(const std::string& action) {
  if (_avatar) _avatar->PlayAction(action, false);
}

void ProfileAvatarView::HideAvatar() {
  if (_avatar) _avatar->Host().SetActive(false);
}

void ProfileAvatarView::UpdateAvatarOrder(int sortingOrder) {
  _sortingOrder = sortingOrder;
  if (_avatar) _avatar->UpdateSortingGroupOrder(sortingOrder);
}

void ProfileAvatarView::SetReactionMode() {
  Walk(_defaultAvatarContainerPosition + Vec2{8, -29}, FRONT_RIGHT, [this] { OnCompleteReactionMode(); });
}

void ProfileAvatarView::SetNormalMode() {
  if (_avatar) _avatar->StopTalk();
  Walk(_defaultAvatarContainerPosition, FRONT_LEFT, [this] { OnCompleteNormalMode(); });
}

void ProfileAvatarView::Walk(Vec2 to, int direction, Callback<void()> arrived) {
  constexpr float SECONDS = 0.8f;
  Node& container = _avatarContainer->Host();
  Motion::Cancel(container);
  if (_avatar) {
    _avatar->ChangeDirection(direction);
    _avatar->Move();
  }
  Motion::Move(container, to, SECONDS).OnEnd([this, arrived = std::move(arrived)] {
    if (_avatar) {
      _avatar->ChangeDirection(FRONT_LEFT);
      _avatar->StopAction(false);
    }
    arrived();
  });
}

REGISTER_COMPONENT(ProfileAvatarView);

}  // namespace Halvo
