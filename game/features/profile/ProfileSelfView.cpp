#include "game/features/profile/ProfileSelfView.h"

#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/device/Device.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/FadingBalloon.h"

namespace Halvo {

static SpriteRef Picture(const char* name) { return Resources::Get<Sprite>(std::string("ui/") + name); }

template <class Button> static void EnableButton(Button& button, bool on) { on ? button.Enable() : button.Disable(); }

/// Removes line breaks and characters that the game's fonts lack, and cuts the text to `limit` UTF-16 units.
static std::string CleanInput(std::string_view text, size_t limit) {
  constexpr char32_t LAST = 0xFFFF;
  std::string plain;
  for (size_t at = 0; at < text.size();) {
    const char32_t sign = Utf8::Next(text, at);
    if (sign != '\n' && sign <= LAST) Utf8::Add(plain, sign);
  }
  return std::string(Utf16::Cut(plain, limit));
}

// ---- Buttons

void ProfileBbsButton::Enable() {
  YRThickButton::Enable();
  _shadow->SetColor(0x99784C);
  _icon->SetImage(_enableImage);
}

void ProfileBbsButton::Disable() {
  YRThickButton::Disable();
  _shadow->SetColor(0xA8A8A8);
  _icon->SetImage(_disableImage);
}

void ProfileSubMenuItemButton::Enable() {
  InteractiveUIComponent::Enable();
  BaseImage->SetColor(_enableIconColor);
  BaseLabel->SetColor(_enableLabelColor);
}

void ProfileSubMenuItemButton::Disable() {
  InteractiveUIComponent::Disable();
  BaseImage->SetColor(_disableIconColor);
  BaseLabel->SetColor(_disableLabelColor);
}

// ---- Card

void ProfileSelfView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr size_t MAX_NAME_LENGTH = 10, MAX_INTRODUCTION_LENGTH = 45;
  constexpr double COPIED_SECONDS = 1.5;
  _dressupButton->OnClick([this] { OnClickDressup(); });
  _lock->OnTappedHandler = [this] { OnClickLocked(); };
  _copyButton->OnClick([this] {
    Device::Current().SetClipboardText(_zovivuriIdText->Text());
    _copyCompleteBalloon->Show();
    _copyHides = After(*this, COPIED_SECONDS, [this] { _copyCompleteBalloon->Hide(); });
  });
  _nickNameInputText->OnEndEdit = [this] { EditText(*_nickNameInputText, MAX_NAME_LENGTH, OnEndEditNickName); };
  _selfIntroductionInputText->OnEndEdit = [this] {
    EditText(*_selfIntroductionInputText, MAX_INTRODUCTION_LENGTH, OnEndEditSelfIntroduction);
  };
  _nickNameEditButton->Hide();  // a click on the name itself starts editing
  _selfIntroductionEditButton->OnClick([this] { _selfIntroductionInputText->Focus(); });
  _favoriteButton->OnClick([this] {
    _favoriteBalloon->Hide();
    OnFavoriteButton(_data->IsFavorite);
  });
  _friendButton->OnClick([this] {
    _friendBalloon->Hide();
    if (_data->IsFriendRequest) ShowBalloon(*_friendBalloon, "庭とも申請中です", _friendObserver);
    else OnFriendButton(_data->IsFriend);
  });
  _friendDaysContainer->OnTappedHandler = [this] {
    FadingBalloon(*_friendDaysBalloon, *_friendDaysBalloonText).Show(_friendDaysHides);
  };
  _subMenuButton->OnClick([this] { SetVisible(*_subMenuBalloon, !_subMenuBalloon->IsActive()); });
  _honorItemView->Initialize(std::move(loader));
  _talkText->SupportRichText(false);
  for (auto& balloon : {_copyCompleteBalloon, _favoriteBalloon, _friendBalloon, _subMenuBalloon, _talkBalloon}) {
    balloon->Hide();
  }
}

void ProfileSelfView::EditText(YRInputField& field, size_t limit, const Callback<void(std::string)>& done) {
  const std::string text = CleanInput(field.GetInputText(), limit);
  field.SetInputText(text);
  done(text);
}

void ProfileSelfView::RevertNickName(const std::string& name) {
  if (_nickNameInputText->GetInputText() == name) _nickNameInputText->SetInputText(_data->Name);
}

void ProfileSelfView::UpdateData(Profile data) {
  _data = std::move(data);
  const bool hasLevel = _data->Point && _data->Point->Garden;  // townspeople have no level
  _levelText->Host().Parent()->SetActive(hasLevel);
  if (hasLevel) _levelText->SetText(std::to_string(_data->Point->Garden->Level));
  SetVisible(*_zovivuriIdContainer, !_data->ZovivuriId.empty());
  _zovivuriIdText->SetText(_data->ZovivuriId);
  _nickNameInputText->InputField().Refresh(_data->Name);
  _selfIntroductionInputText->InputField().Refresh(_data->Description);
  SetTalkText(_data->Word ? _data->Word->Message : "");
  ShowFriendDays();
  const bool hasTitle = _data->Trophy && !_data->Trophy->Code.empty();
  UpdateHonor(hasTitle ? _data->Trophy : HonorItemView::EmptyTitle());
  _data->IsNewTrophy ? ShowNewHonorBalloon() : HideNewHonorBalloon();
  ShowBadges();
}

void ProfileSelfView::ShowFriendDays() {
  SetVisible(*_friendDaysContainer, _data->IsFriend);
  if (!_data->IsFriend) return;
  const DateTime since = VeskClock::At(_data->FriendTime);
  const auto date = Time::Split(DateTimeUtility::ToJST(since));
  _friendTimeText->SetText(StringUtility::join(date.Year, "/", Format::D2(date.Month), "/", Format::D2(date.Day)));
  const auto days = std::chrono::ceil<std::chrono::days>(VeskClock::UtcNow() - since).count();
  _friendDaysBalloonText->SetText(StringUtility::join(std::max<int64_t>(days, 1), "日目"));
}

void ProfileSelfView::ShowBadges() {
  _badgeContainer->ResetList();
  _badgeContainer->SetPadding({.Paddings = {4}});
  for (auto& badge : {_officialBadgeImage, _operatingBadgeImage}) badge->Hide();
  for (const std::string& badge : _data->Badges) {
    const auto& image = badge == "official" ? _officialBadgeImage : _operatingBadgeImage;
    if (badge != "official" && badge != "operating") continue;
    image->Show();
    _badgeContainer->AddLeft(*image);
  }
  if (_badgeContainer->ListCount() > 0) _badgeContainer->Refresh();
}

// ---- Title

void ProfileSelfView::UpdateHonor(HonorItemView::Title title) {
  _honorItemView->UpdateData(std::move(title));
  _honorItemView->Unselect();
  _honorItemView->Disable();
}

void ProfileSelfView::ShowNewHonorBalloon() {
  HideNewHonorBalloon();
  _newHonorBalloon->Show();
  Motion::Scale(_newHonorBalloon->Host(), {1.2f, 1.2f}, 0.6f).With(Ease::InOutSine).Loops(0);
}

void ProfileSelfView::HideNewHonorBalloon() {
  Motion::Cancel(_newHonorBalloon->Host());
  _newHonorBalloon->Host().SetScale({1, 1});
  _newHonorBalloon->Hide();
}

// ---- Own and others' profiles

void ProfileSelfView::SetOwner(bool isSelf) {
  _isSelf = isSelf;
  for (auto* own : std::initializer_list<BaseUIComponent*>{
           _dressupButton.Get(), _selfIntroductionEditButton.Get(), _selfIntroductionEditIcon.Get(), _shareButton.Get(),
           _nicknameEditIconText.Get(), _changeHonorButton.Get(), _selfProfileDecoration.Get()}) {
    SetVisible(*own, isSelf);
  }
  for (auto* others :
       std::initializer_list<BaseUIComponent*>{_friendButton.Get(), _favoriteButton.Get(), _requestFriendButton.Get(),
                                               _goAreaButton.Get(), _subMenuButton.Get(), _blockText.Get()}) {
    SetVisible(*others, !isSelf);
  }
  _subMenuBalloon->Hide();
  _nickNameInputText->ReadOnly(!isSelf);
  _selfIntroductionInputText->ReadOnly(!isSelf);
  _selfIntroductionInputText->InputField().Multiline = !isSelf;  // players' introductions have no line breaks
}

void ProfileSelfView::SelfSetting(bool canLeave) {
  SetOwner(true);
  _honorItemView->Show();
  _dressupButton->SetImage(Picture(canLeave ? "btn-green" : "btn-off"));
  EnableButton(*_dressupButton, canLeave);
  EnableButton(*_bbsButton, canLeave);
  SetVisible(*_lock, !canLeave);
}

void ProfileSelfView::OtherSetting() {
  SetOwner(false);
  _lock->Hide();
  SetVisible(*_honorItemView, _data->Trophy && !_data->Trophy->Code.empty());
  RefreshRelation();
}

void ProfileSelfView::RefreshRelation() {
  const UserProfileData& they = *_data;
  const bool isFree = !they.IsBlocking && !they.IsBlocked, canVisit = isFree && they.IsAllowLand,
             canAnswer = they.IsFriendReceive && !they.IsFriend,
             canAsk = canAnswer || (they.IsAllowFriendRequest && !they.IsFriend && !they.IsFriendRequest);
  SetVisible(*_blockText, they.IsBlocking);
  EnableButton(*_blockButton, !they.IsBlocking);
  EnableButton(*_unblockButton, they.IsBlocking);
  _goAreaButton->SetImage(Picture(canVisit ? "btn-green" : "btn-off"));
  _goAreaButton->OnClick([this, canVisit] {
    canVisit ? GoArea() : FadingBalloon(*_disablGoAreaBalloon, *_disablGoAreaBalloonText).Show(_goAreaHides);
  });
  SetVisible(*_requestFriendButton, !they.IsFriend);
  EnableButton(*_requestFriendButton, isFree && canAsk);
  _requestFriendButton->SetText(canAnswer ? "へんじ" : "庭とも申請");
  SetVisible(*_friendButton, isFree && (they.IsFriend || they.IsFriendRequest || canAsk));
  _friendButton->SetImage(Picture(they.IsFriend ? "icon-friend" : "icon-friend-add"));
  SetVisible(*_favoriteButton, isFree && (they.IsAllowFavorite || they.IsFavorite));
  _favoriteButton->SetImage(Picture(they.IsFavorite ? "icon-star" : "icon-star-add"));
  EnableButton(*_bbsButton, isFree && they.Bbs && they.Bbs->IsAllowRead);
}

/// Shows the speech balloon. The player's own one is shown even if empty, so that it can be edited.
void ProfileSelfView::ShowTalk() {
  SetVisible(*_talkEditButton, _isSelf);
  SetVisible(*_talkBalloon, _isSelf || !_talkText->Text().empty());
}

void ProfileSelfView::HideTalk() {
  _talkEditButton->Hide();
  _talkBalloon->Hide();
}

// ---- Changes of the relation

void ProfileSelfView::ShowBalloon(YRImage& balloon, std::string message, ScopedSubscription& hides,
                                  Callback<void()> then) {
  constexpr double SECONDS = 1.4;
  balloon.Host().Find("text")->Get<YRText>()->SetText(std::move(message));
  balloon.Show();
  hides = After(*this, SECONDS, [&balloon, then = std::move(then)] {
    balloon.Hide();
    then();
  });
}

void ProfileSelfView::Favorite() {
  _data->IsFavorite = true;
  RefreshRelation();
  ShowBalloon(*_favoriteBalloon, "お気に入りに追加しました", _favoriteObserver);
}

/// Hides the balloon first, because the button itself may disappear.
void ProfileSelfView::UnFavorite() {
  _data->IsFavorite = false;
  _favoriteButton->SetImage(Picture("icon-star-add"));
  ShowBalloon(*_favoriteBalloon, "お気に入りを解除しました", _favoriteObserver, [this] { RefreshRelation(); });
}

void ProfileSelfView::RequestFriend() {
  _data->IsFriendRequest = true;
  RefreshRelation();
  ShowBalloon(*_friendBalloon, "庭とも申請しました", _friendObserver);
}

/// Only shows the message: the date of the friendship comes with the reloaded profile.
void ProfileSelfView::AcceptFriend() { ShowBalloon(*_friendBalloon, "庭ともに なりました", _friendObserver); }

void ProfileSelfView::RemoveFriend() {
  _data->IsFriend = false;
  ShowFriendDays();
  RefreshRelation();
  ShowBalloon(*_friendBalloon, "庭ともを解除しました", _friendObserver);
}

/// Blocking also ends friendship, requests and favourites.
void ProfileSelfView::Block() {
  _data->IsBlocking = true;
  _data->IsFriend = _data->IsFriendRequest = _data->IsFriendReceive = _data->IsFavorite = false;
  _subMenuBalloon->Hide();
  ShowFriendDays();
  RefreshRelation();
}

void ProfileSelfView::Unblock() {
  _data->IsBlocking = false;
  _subMenuBalloon->Hide();
  RefreshRelation();
}

REGISTER_COMPONENT(ProfileBbsButton);
REGISTER_COMPONENT(ProfileSubMenuItemButton);
REGISTER_COMPONENT(ProfileSelfView);

}  // namespace Halvo
