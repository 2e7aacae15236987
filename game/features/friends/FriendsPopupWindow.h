#pragma once
#include "game/features/friends/FriendView.h"

namespace Halvo {

/// Window that answers a friend request, or cancels one that the player has sent.
class FriendsPopupWindow final : public BaseUIComponent {
 public:
  Callback<void(std::string code)> OnClickAccept, OnClickReject, OnClickCancelRequest;
  Callback<void()> OnClickClose;

  /// `userThumbnail` lies on a canvas of its own, between the parts of its frame.
  void Initialize(WeakRef<ITextureLoader> loader, SelfUserThumbnail& userThumbnail);
  void ShowRequestCheck(const FriendData& from);
  void ShowCancelRequest(const FriendData& to);
  void UpdateLayer() { _frame.UpdateLayer(); }
  void Show() override;
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleText, _popupText, _submitButton, _cancelButton, _closeButton);
  }

 private:
  void ShowConfirmWindow(const FriendData& who, std::string titleText, std::string submitText, std::string cancelText);

  WeakRef<YRText> _titleText, _popupText;
  WeakRef<YRThickButton> _submitButton, _cancelButton, _closeButton;
  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<ITextureLoader> _textureLoader;
  FriendFrame _frame{SceneCanvas::Friends::PopupBackSkel, SceneCanvas::Friends::PopupFrontSkel};
};

}  // namespace Halvo
