#pragma once
#include "game/features/profile/HonorItemView.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Button to a player's board. Its icon shows whether the board can be read.
class ProfileBbsButton final : public YRThickButton {
 public:
  void Enable() override;
  void Disable() override;
  void Describe(auto& field) {
    YRThickButton::Describe(field);
    FIELDS(field, _shadow, _icon, _enableImage, _disableImage);
  }

 private:
  WeakRef<YRImage> _shadow, _icon;
  SpriteRef _enableImage, _disableImage;
};

/// Button with an icon and a label, which turn pale while it is disabled.
class ProfileSubMenuItemButton final : public YRBaseButton {
 public:
  void Enable() override;
  void Disable() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _enableIconColor, _enableLabelColor, _disableIconColor, _disableLabelColor);
  }

 private:
  Colour _enableIconColor, _enableLabelColor, _disableIconColor, _disableLabelColor;
};

/// Card with a player's data, and buttons to edit it or to change the relation to that player.
class ProfileSelfView final : public BaseUIComponent {
 public:
  using Profile = std::shared_ptr<UserProfileData>;

  Callback<void()> OnClickDressup, OnClickLocked, GoArea;
  Callback<void(std::string)> OnEndEditNickName, OnEndEditSelfIntroduction;
  Callback<void(bool isFavorite)> OnFavoriteButton;
  Callback<void(bool isFriend)> OnFriendButton;

  YRBaseButton& TalkEditButton() const { return *_talkEditButton; }
  YRBaseButton& RequestFriendButton() const { return *_requestFriendButton; }
  YRBaseButton& ChangeHonorButton() const { return *_changeHonorButton; }
  ProfileBbsButton& BbsButton() const { return *_bbsButton; }
  YRThickButton& ShareButton() const { return *_shareButton; }
  ProfileSubMenuItemButton& BlockButton() const { return *_blockButton; }
  ProfileSubMenuItemButton& UnblockButton() const { return *_unblockButton; }
  YRImage& TalkBalloon() const { return *_talkBalloon; }
  void SetTalkText(std::string text) { _talkText->SetText(std::move(text)); }

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(Profile data);
  /// Shows the old name after the server has refused `name`, unless the player has typed another one since.
  void RevertNickName(const std::string& name);
  void UpdateHonor(HonorItemView::Title title);
  // Shows the buttons of the player's own profile, or those of others' profiles.
  void SelfSetting(bool canLeave);  // `canLeave`: whether mirror and board can be opened
  void OtherSetting();
  void ShowTalk();
  void HideTalk();
  void HideNewHonorBalloon();

  // Show a change of the relation. Called when the server has confirmed it.
  void Favorite();
  void UnFavorite();
  void RequestFriend();
  void AcceptFriend();
  void RemoveFriend();
  void Block();
  void Unblock();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _dressupButton, _changeHonorButton, _talkEditButton, _nickNameEditButton, _selfIntroductionEditButton,
           _copyButton, _favoriteButton, _friendButton, _requestFriendButton, _goAreaButton, _subMenuButton);
    FIELDS(field, _shareButton, _bbsButton, _blockButton, _unblockButton, _friendDaysContainer, _lock);
    FIELDS(field, _nicknameEditIconText, _selfIntroductionEditIcon, _levelText, _zovivuriIdText, _talkText,
           _friendTimeText, _blockText);
    FIELDS(field, _selfProfileDecoration, _copyCompleteBalloon, _talkBalloon, _favoriteBalloon, _friendBalloon,
           _subMenuBalloon, _newHonorBalloon, _officialBadgeImage, _operatingBadgeImage);
    FIELDS(field, _zovivuriIdContainer, _nickNameInputText, _selfIntroductionInputText, _friendDaysBalloon,
           _friendDaysBalloonText, _disablGoAreaBalloon, _disablGoAreaBalloonText, _honorItemView, _badgeContainer);
  }

 private:
  void SetOwner(bool isSelf);
  void EditText(YRInputField& field, size_t limit, const Callback<void(std::string)>& done);
  void ShowFriendDays();
  void ShowBadges();
  void ShowNewHonorBalloon();
  void ShowBalloon(YRImage& balloon, std::string message, ScopedSubscription& hides, Callback<void()> then = {});
  /// Shows the buttons that fit the relation between the player and the owner.
  void RefreshRelation();

  WeakRef<YRBaseButton> _dressupButton, _changeHonorButton, _talkEditButton, _nickNameEditButton,
      _selfIntroductionEditButton, _copyButton, _favoriteButton, _friendButton, _requestFriendButton, _goAreaButton,
      _subMenuButton;
  WeakRef<YRThickButton> _shareButton;
  WeakRef<ProfileBbsButton> _bbsButton;
  WeakRef<ProfileSubMenuItemButton> _blockButton, _unblockButton;
  WeakRef<InteractiveUIComponent> _friendDaysContainer, _lock;
  WeakRef<YRText> _nicknameEditIconText, _selfIntroductionEditIcon, _levelText, _zovivuriIdText, _talkText,
      _friendTimeText, _blockText;
  WeakRef<YRImage> _selfProfileDecoration, _copyCompleteBalloon, _talkBalloon, _favoriteBalloon, _friendBalloon,
      _subMenuBalloon, _newHonorBalloon, _officialBadgeImage, _operatingBadgeImage;
  WeakRef<BaseUIComponent> _zovivuriIdContainer;
  WeakRef<YRInputField> _nickNameInputText, _selfIntroductionInputText;
  WeakRef<YRElasticImage> _friendDaysBalloon, _disablGoAreaBalloon;
  WeakRef<YRElasticText> _friendDaysBalloonText, _disablGoAreaBalloonText;
  WeakRef<HonorItemView> _honorItemView;
  WeakRef<YRVerticalLayout> _badgeContainer;
  Profile _data;  // data of the shown player, updated when the player changes something here
  bool _isSelf = false;
  ScopedSubscription _copyHides, _favoriteObserver, _friendObserver, _friendDaysHides, _goAreaHides;
};

}  // namespace Halvo
