// Speech, balloons and icons of AvatarView.
#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "game/avatar/AvatarView.h"
#include "game/core/names/Constant.h"
#include "game/protocol/records/BalloonProperty.h"

namespace Halvo {

// ---- Speech

AsyncResult<ActionResult> AvatarView::Talk(std::string message, const std::string& talkExpressionCode,
                                           double displayMS) {
  constexpr size_t LINE = 17;  // characters in a line
  if (!_balloon) return ActionCompletion::Completed(ActionResult::Unsupported);
  _isTalking = true;
  if (message.find('\n') == std::string::npos && Utf8::Length(message) > LINE) {
    message.insert(Utf8::Cut(message, LINE).size(), 1, '\n');
  }
  _balloon->SetText(message);
  _balloon->Host().SetActive(true);
  if (auto* const front = dynamic_cast<AvatarFrontView*>(_current.Get())) front->Talk(talkExpressionCode);
  _talking = After(*this, displayMS / 1000, [this] {
    EndTalk();
    _talkCompletion.Complete(ActionResult::Played);
  });
  return _talkCompletion.Begin();
}

void AvatarView::StopTalk() {
  _talking.Cancel();
  EndTalk();
  _talkCompletion.Complete(ActionResult::Replaced);
}

void AvatarView::EndTalk() {
  PlayIdle();
  _isTalking = false;
  if (!_balloon) return;
  _balloon->Host().SetActive(false);
  _balloon->SetText("");
  _balloon->SetSystemFont();
}

void AvatarView::ChatTalk(const std::string& message) {
  if (!_chatBalloonListView) return;
  _chatBalloonListView->SetText(message);
  _chatBalloonListView->UpdatePosition(Host().Position(), Host().Scale());
  _chatBalloonListView->ShowBalloon(Host().Active());
  if (auto* const front = dynamic_cast<AvatarFrontView*>(_current.Get())) front->Talk("talk");
}

void AvatarView::SetBalloonFont(std::string_view font) { _balloon.SetFont(font); }

void AvatarView::SetCustomBalloon(const BalloonProperty* property) {
  if (!property || !_balloon) return;
  _balloon.Customize(*property, Host());
  if (_isAreaAvatar) OnMoveCamera();
}

void AvatarView::SetBalloonName(const std::string& displayName) {
  if (_balloon) _balloon->SetName(displayName);
}

// ---- Status

void AvatarView::ShowChatTypingBalloon() {
  if (_chatTypingBalloon) _chatTypingBalloon->ShowBalloon(Host().Active());
}

void AvatarView::HideChatTypingBalloon() {
  if (_chatTypingBalloon) _chatTypingBalloon->HideBalloon();
}

void AvatarView::SetAreaAvatarStatus(AreaAvatarStatus status) {
  _areaAvatarStatus = status;
  if (!_statusBalloonView) return;
  // The player's own avatar shows no icon for this status.
  const bool isOwnQuietStatus = IsSelf() && status == AreaAvatarStatus::Quiet;
  const bool hasIcon = _statusBalloonView->UpdateStatus(status) && !isOwnQuietStatus;
  hasIcon ? _statusBalloonView->ShowBalloon(Host().Active()) : _statusBalloonView->HideBalloon();
}

void AvatarView::Show() {
  ForFloatingBalloons([](FloatingBalloon& balloon) {
    if (balloon.IsShow()) balloon.Show();
  });
  Host().SetActive(true);
}

void AvatarView::Hide() {
  ForFloatingBalloons([](FloatingBalloon& balloon) {
    if (balloon.IsShow()) balloon.Hide();
  });
  Host().SetActive(false);
}

void AvatarView::ShowInformationIcon(std::string_view icon, float height, bool isAutoHide) {
  constexpr double SHOWN = 3;
  if (!_informationIcon) return;
  _informationIcon->Image = Resources::Get<Sprite>("avatar/" + std::string(icon));
  _informationIcon->Host().SetPosition({0, height});
  _informationDispose.Cancel();
  if (isAutoHide) _informationDispose = After(*this, SHOWN, [this] { HideInformationIcon(); });
}

void AvatarView::HideInformationIcon() {
  if (_informationIcon) _informationIcon->Image = nullptr;
}

// ---- In areas, where the balloons are not children of the avatar

void AvatarView::SetAreaAvatarMode() {
  if (std::exchange(_isAreaAvatar, true)) return;
  Node* const parent = Host().Parent();
  ForFloatingBalloons([&](FloatingBalloon& balloon) {
    balloon.SetUpPosition();
    balloon.Host().SetParent(parent, true);
    balloon.SetSortingLayer(SortingLayerDefine::Info);
  });
  _balloon.Detach(Host(), true);
  UpdateAreaAvatarBalloonScale(true);
}

void AvatarView::UpdateAreaAvatarBalloonScale(bool adjustPosition) {
  _balloon.UpdateScale(Host());
  if (adjustPosition) UpdateAreaAvatarBalloonPosition();
}

void AvatarView::UpdateAreaAvatarBalloonPosition() {
  if (!_isAreaAvatar) return;
  _balloon.UpdatePosition(Host());
  OnMoveCamera();
}

void AvatarView::OnMoveCamera() {
  ForFloatingBalloons([this](FloatingBalloon& balloon) { balloon.UpdatePosition(Host().Position(), Host().Scale()); });
}

void AvatarView::HideAreaAvatarBalloon() {
  if (_balloon) _balloon->Host().SetActive(false);
  ForFloatingBalloons([](FloatingBalloon& balloon) { balloon.Clean(); });
}

void AvatarView::UpdateSortingGroupOrder(int order) {
  Group().Order = order;
  if (!_isAreaAvatar) return;
  if (_balloon) _balloon->SetSortingOrder(order);
  ForFloatingBalloons([&](FloatingBalloon& balloon) { balloon.SetSortingOrder(order); });
}

}  // namespace Halvo
