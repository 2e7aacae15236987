#include "game/features/hud/VisitorViews.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static SpriteRef Icon(const char* name) { return Resources::Get<Sprite>(std::string("ui/icon-") + name); }

static void ShowIf(const WeakRef<YRBaseButton>& button, bool isShown) {
  if (button) isShown ? button->Show() : button->Hide();
}

void ChatVisitorItemView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  const auto isFree = [this] { return !_data->IsBlocked && !_data->IsBlocking; };
  if (_reportButton) _reportButton->OnClick([this] { Actions.OnTappedReport(_data); });
  _friendButton->OnClick([this, isFree] {
    const bool canAsk = _data->IsAllowFriendRequest && !_data->IsFriendRequest;
    if (isFree() && (canAsk || _data->IsFriendReceive)) Actions.OnTappedRequestFriend(_data);
  });
  for (auto& button : {_blockButton, _unblockButton}) button->OnClick([this] { Actions.OnTappedUserBlock(_data); });
  _kickButton->OnClick([this] { Actions.OnTappedUserKick(_data); });
  if (_goAreaButton) {
    _goAreaButton->OnClick([this, isFree] {
      if (_data->IsAllowLand && isFree()) Actions.OnTappedAreaEnter(_data->Code);
    });
  }
  _favoriteButton->OnClick([this, isFree] {
    if (_data->IsAllowFavorite && isFree()) Actions.OnTappedFavorite(_data->Code, !_data->IsFavorite);
  });
}

void ChatVisitorItemView::UpdateData(bool isSelfArea, User data) {
  _isSelfArea = isSelfArea;
  _data = std::move(data);
  const FaceOptions own{.EmptySize = 30, .Scale = 0.12f}, others{.EmptySize = 40, .Scale = 0.17f};
  Pictures::ShowFace(*_userThumbnail, _data->Code, _textureLoader, _data->IsSelf ? own : others);
  _nameText->SetText(Text::Escape(_data->Name));
  RefreshButtons();
}

// ---- Buttons

void ChatVisitorItemView::RefreshButtons() {
  for (auto& button : {_friendButton, _kickButton, _blockButton, _unblockButton, _reportButton}) {
    if (button) button->AddTo(*_poolContainer);
  }
  if (_buttonContainer) {
    _buttonContainer->ResetAll();
    _buttonContainer->Show();
  }
  const bool isBlocking = _data->IsBlocking;
  for (auto& button : {_favoriteButton, _friendButton}) button->Show();
  ShowIf(_blockButton, !isBlocking);
  ShowIf(_unblockButton, isBlocking);
  _blockButton->SetColor(0xFF7C79);
  if (_blockButton->BaseLabel) _blockButton->BaseLabel->SetColor(0x99784C);
  if (_blockingText) isBlocking ? _blockingText->Show() : _blockingText->Hide();
  if (isBlocking && _buttonContainer) _buttonContainer->Hide();

  const bool isFree = !isBlocking && !_data->IsBlocked;
  const bool showsStar = _data->IsFavorite && (isFree ? _data->IsAllowFavorite : !isBlocking);
  _favoriteButton->SetImage(Icon(showsStar ? "star" : isFree && _data->IsAllowFavorite ? "star-add" : "star-off"));
  if (_goAreaButton) _goAreaButton->SetImage(Icon(isFree && _data->IsAllowLand ? "home" : "home-off"));
  RefreshFriendButton();
  AssortButtons();
}

void ChatVisitorItemView::SetFriendButton(const char* icon, const char* label, bool isActive) {
  _friendButton->SetImage(Icon(icon));
  if (!_friendButton->BaseLabel) return;
  _friendButton->BaseLabel->SetText(label);
  _friendButton->BaseLabel->SetColor(isActive ? 0x99784C : 0xC4C4C4);
}

void ChatVisitorItemView::RefreshFriendButton() {
  if (_data->IsBlocking) return SetFriendButton("friend-off", "庭とも", false);
  if (_data->IsBlocked) return SetFriendButton(_data->IsFriend ? "friend" : "friend-off", "庭とも", _data->IsFriend);
  if (_data->IsFriendReceive) return SetFriendButton("friend-add", "庭とも\nへんじ", true);
  if (!_data->IsAllowFriendRequest) return SetFriendButton("friend-off", "庭とも", false);
  if (_data->IsFriend) return SetFriendButton("friend", "庭とも", true);
  if (_data->IsFriendRequest) return SetFriendButton("friend-off", "庭とも\n申請中", false);
  SetFriendButton("friend-add", "庭とも\n申請", true);
}

/// Arranges the buttons with a separator between each two.
void ChatVisitorItemView::LayOut(std::initializer_list<WeakRef<YRBaseButton>> buttons) {
  if (!_buttonContainer) return;
  const auto style = std::make_shared<HorizontalLayoutStyle>();
  style->Align = _align;
  style->Height = _buttonContainer->Height();
  _buttonContainer->Initialize(style);
  _buttonContainer->SetPadding({.Paddings = {_gap}});
  bool isFirst = true;
  for (auto& button : buttons) {
    if (!button) continue;
    if (!std::exchange(isFirst, false) && _separateImage) {
      _buttonContainer->Add(*_separateImage->Clone().Get<BaseUIComponent>());
    }
    _buttonContainer->Add(*button);
  }
  _buttonContainer->Refresh();
}

void ChatVisitorItemView::AssortButtons() {
  if (_data->IsSelf) return _favoriteButton->Hide();
  ShowIf(_kickButton, _isSelfArea);
  if (_isSelfArea) LayOut({_friendButton, _kickButton, _blockButton, _reportButton});
  else LayOut({_friendButton, _blockButton, _reportButton});
}

// ---- Changes

void ChatVisitorItemView::ShowBalloon(YRImage& balloon, std::string message, ScopedSubscription& hides) {
  if (const Node* const text = balloon.Host().Find("text")) text->Get<YRText>()->SetText(std::move(message));
  balloon.Show();
  hides = After(balloon, 1.4, [&balloon] { balloon.Hide(); });
}

void ChatVisitorItemView::SetFavorite(bool isFavorite, std::string message) {
  _data->IsFavorite = isFavorite;
  ShowBalloon(*_favoriteBalloon, std::move(message), _favoriteObserver);
  RefreshButtons();
}

void ChatVisitorItemView::RequestFriend() {
  _data->IsFriend = false;
  _data->IsFriendRequest = true;
  ShowBalloon(*_friendBalloon, "庭とも申請しました", _friendObserver);
  RefreshButtons();
}

void ChatVisitorItemView::AcceptFriend() {
  _data->IsFriend = true;
  _data->IsFriendReceive = false;
  ShowBalloon(*_friendBalloon, "庭ともに なりました", _friendObserver);
  RefreshButtons();
}

void ChatVisitorItemView::RemoveFriend() {
  _data->IsFriend = false;
  ShowBalloon(*_friendBalloon, "庭とも解除しました", _friendObserver);
  RefreshButtons();
}

void ChatVisitorItemView::ReceiveFriend() {
  _data->IsFriendReceive = true;
  RefreshFriendButton();
}

/// Blocking also ends friendship, requests and favourites.
void ChatVisitorItemView::SetBlocking(bool isBlocking) {
  _data->IsBlocking = isBlocking;
  if (isBlocking) _data->IsFriend = _data->IsFriendRequest = _data->IsFriendReceive = _data->IsFavorite = false;
  RefreshButtons();
}

// ---- Small profile

void UserMiniProfileView::Initialize(WeakRef<ITextureLoader> loader) {
  ChatVisitorItemView::Initialize(std::move(loader));
  _align = YRAlignment::Top;
  _gap = 4;
  _subMenuButton->OnClick([this] { _subMenuBalloon->IsActive() ? _subMenuBalloon->Hide() : _subMenuBalloon->Show(); });
  _thumbnailButton->OnClick([this] { Actions.OnTappedThumbnail(Code()); });
  _closeButton->OnClick([this] { HideUIMotion(SECONDS); });
  Hide();
}

void UserMiniProfileView::UpdateData(bool isSelfArea, User data) {
  ChatVisitorItemView::UpdateData(isSelfArea, std::move(data));
  _nameText->SetText(Text::Escape(StringUtility::ApplyEllipsis(_data->Name, 9, "…")));
}

void UserMiniProfileView::AssortButtons() {
  _friendButton->AddTo(*this);
  _subMenuButton->Show();
  const bool isBlocking = _data->IsBlocking, isWide = isBlocking || _isSelfArea;
  ShowIf(_kickButton, !isBlocking && _isSelfArea);
  _blockButton->Show();
  _buttonContainer->Show();
  if (isBlocking) {
    _favoriteButton->Hide();
    _friendButton->Hide();
    _blockButton->SetColor(0xC4C4C4);
    if (_blockButton->BaseLabel) _blockButton->BaseLabel->SetColor(0xC4C4C4);
    LayOut({_blockButton, _unblockButton, _reportButton});
  } else if (_isSelfArea) {
    LayOut({_blockButton, _kickButton, _reportButton});
  } else {
    LayOut({_blockButton, _reportButton});
  }
  _subMenuBalloon->SetSize(isWide ? 122 : 80, 48);
  if (!_data->IsSelf) return;
  _favoriteButton->Hide();
  _friendButton->Hide();
  _buttonContainer->Hide();
  _subMenuButton->Hide();
  _subMenuBalloon->Hide();
}

float UserMiniProfileView::HiddenY() const { return -Height() - ViewConfiguration::SafeAreaBottom() - 20; }

void UserMiniProfileView::Hide() {
  _subMenuBalloon->Hide();
  Motion::Cancel(Host());
  SetPosition(0, HiddenY());
  ChatVisitorItemView::Hide();
}

void UserMiniProfileView::ShowUIMotion(float duration) {
  Show();
  Motion::Cancel(Host());
  Motion::Move(Host(), {0, ViewConfiguration::SafeAreaBottom()}, duration).With(Ease::OutCubic);
}

void UserMiniProfileView::HideUIMotion(float duration) {
  _subMenuBalloon->Hide();
  Motion::Cancel(Host());
  Motion::Move(Host(), {0, HiddenY()}, duration).With(Ease::InOutQuad).OnEnd([this] { Hide(); });
}

// ---- Visitor list

void ChatVisitorListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _container = UIComponentFactory::Instance().CreateVerticalLayout(YRAlignment::Left, false, false);
  _container->SetPadding({.Left = 6, .Paddings = {5}});
  _scroll->SetContent(*_container);
  Hide();
}

/// Players who are still there keep their row, so that a touch on it isn't interrupted.
void ChatVisitorListView::UpdateData(bool isSelfArea, const std::vector<User>& users,
                                     Callback<bool(const std::string& code)> isShown) {
  auto before = std::exchange(_rows, {});
  _container->ResetList();
  _container->AddLeft(*_selfView);
  int count = 1;
  for (auto& user : users) {
    if (user->IsSelf) {
      _selfView->Initialize(_textureLoader);
      _selfView->UpdateData(isSelfArea, user);
    } else if (isShown(user->Code)) {
      const auto known = before.extract(user->Code);
      auto& row = known ? *known.mapped() : *_row->Clone().Get<ChatVisitorItemView>();
      row.Initialize(_textureLoader);
      row.Actions = Actions;
      row.UpdateData(isSelfArea, user);
      _container->AddLeft(row);
      _rows[user->Code] = row;
      ++count;
    }
  }
  for (auto& [code, row] : before) row->Host().Destroy();
  _container->Refresh();
  _scroll->SetViewportSize(_container->Width(), _container->Height(), !IsActive());
  _visitorCountText->SetText(StringUtility::join("お庭にいるトブ（", count, "/5）"));
}

ChatVisitorItemView* ChatVisitorListView::Row(const std::string& code) const {
  const auto found = _rows.find(code);
  return found == _rows.end() ? nullptr : found->second.Get();
}

REGISTER_COMPONENT(ChatVisitorItemView);
REGISTER_COMPONENT(UserMiniProfileView);
REGISTER_COMPONENT(ChatVisitorListView);

}  // namespace Halvo
