#pragma once
#include "game/features/profile/HonorItemView.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Leads to somebody's board. Its icon shows whether it can be read.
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

/// An icon with a word. Both pale when there is nothing to do.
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

/// The card with all that is known of a player, and buttons for what can be done about them.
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
  /// The server has refused this name. What the player has typed since stays.
  void RevertNickName(const std::string& name);
  void UpdateHonor(HonorItemView::Title title);
  // What the player's own page has, and what that of others.
  void SelfSetting(bool canLeave);  // for the mirror and the board
  void OtherSetting();
  void ShowTalk();
  void HideTalk();
  void HideNewHonorBalloon();

  // The server has agreed.
  void Favorite();
  void UnFavorite();
  void RequestFriend();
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
  void Say(YRImage& balloon, std::string message, ScopedSubscription& hides, Callback<void()> then = {});
  /// All buttons of somebody else's page, by what the two are to each other.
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
  Profile _data;  // what the player changes here is changed in it
  bool _isSelf = false;
  ScopedSubscription _copyHides, _favoriteObserver, _friendObserver, _friendDaysHides, _goAreaHides;
};

}  // namespace Halvo
