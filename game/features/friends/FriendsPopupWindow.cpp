#include "game/features/friends/FriendsPopupWindow.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void FriendsPopupWindow::Initialize(WeakRef<ITextureLoader> loader, SelfUserThumbnail& userThumbnail) {
  constexpr int SIZE = 100;
  _textureLoader = std::move(loader);
  _userThumbnail = userThumbnail.Initialize(SIZE);
  _popupText->SupportRichText(false);
  _closeButton->OnClick([this] { OnClickClose(); });
  Hide();
}

void FriendsPopupWindow::ShowRequestCheck(const FriendData& from) {
  _submitButton->OnClick([this, code = from.Code] { OnClickAccept(code); });
  _cancelButton->OnClick([this, code = from.Code] { OnClickReject(code); });
  _closeButton->Show();
  ShowConfirmWindow(from, "庭とも申請が届いています", "庭ともOK!", "拒否");
}

void FriendsPopupWindow::ShowCancelRequest(const FriendData& to) {
  _submitButton->OnClick([this, code = to.Code] { OnClickCancelRequest(code); });
  _cancelButton->OnClick([this] { OnClickClose(); });
  _closeButton->Hide();
  ShowConfirmWindow(to, "庭とも申請を取り下げますか？", "はい", "やめる");
}

void FriendsPopupWindow::ShowConfirmWindow(const FriendData& who, std::string titleText, std::string submitText,
                                           std::string cancelText) {
  _titleText->SetText(std::move(titleText));
  _popupText->SetText(who.Name);
  _submitButton->SetText(std::move(submitText));
  _cancelButton->SetText(std::move(cancelText));
  _userThumbnail->LoadSharedThumbnail(who.Code, _textureLoader);
  _frame.SetSkinset(*_userThumbnail, who.Skinset);
}

void FriendsPopupWindow::Show() {
  BaseUIComponent::Show();
  _userThumbnail->Show();
}

void FriendsPopupWindow::Hide() {
  BaseUIComponent::Hide();
  _userThumbnail->Hide();
}

REGISTER_COMPONENT(FriendsPopupWindow);

}  // namespace Halvo
