#include "game/features/profile/ProfileView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

void ProfileView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  const WeakRef<ITextureLoader> loader = UITextureLoader();
  _avatarView->Initialize(SceneCanvasManager::Instance().GetSortingOrder(sceneName, int(SceneCanvas::Profile::Avatar)));
  _selfView->Initialize(loader);
  _profileShareView->Initialize(loader);
  _profileReactionView->Initialize();
  _profileReactionConfirmView->Initialize();
  for (auto& window : {_requestFriendConfirmView, _acceptFriendConfirmView, _removeFriendConfirmView, _blockConfirmView,
                       _unblockConfirmView}) {
    window->Initialize(loader);
  }
  Hide();
}

void ProfileView::OpenShareViewOnly() {
  _backdrop->SetActive(false);
  _closeButton->Hide();
  _selfView->Hide();
  Show();
}

REGISTER_COMPONENT(ProfileView);

}  // namespace Halvo
