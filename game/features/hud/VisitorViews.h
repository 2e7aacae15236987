#pragma once
#include "engine/scene/Layout.h"
#include "game/protocol/commands/Visitors.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Callbacks for the actions on another player.
struct VisitorActions {
  using User = std::shared_ptr<AreaUserProfileGetData>;
  Callback<void(User)> OnTappedReport, OnTappedRequestFriend, OnTappedUserBlock, OnTappedUserKick;
  Callback<void(std::string code)> OnTappedAreaEnter, OnTappedThumbnail;
  Callback<void(std::string code, bool adds)> OnTappedFavorite;
};

/// Row of the visitor list: a player with buttons for the possible actions.
class ChatVisitorItemView : public BaseUIComponent {
 public:
  using User = VisitorActions::User;

  VisitorActions Actions;

  virtual void Initialize(WeakRef<ITextureLoader> loader);
  virtual void UpdateData(bool isSelfArea, User data);
  std::string Code() const { return _data ? _data->Code : ""; }
  void RefreshButtons();
  void HideKick() { _isSelfArea = false, RefreshButtons(); }

  // Called when the server has confirmed a change.
  void AddFavorite() { SetFavorite(true, "お気に入りに追加しました"); }
  void RemoveFavorite() { SetFavorite(false, "お気に入りを解除しました"); }
  void RequestFriend();
  void AcceptFriend();
  void RemoveFriend();
  void ReceiveFriend();
  void SetBlocking(bool isBlocking);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userThumbnail, _favoriteButton, _favoriteBalloon, _friendButton, _friendBalloon, _nameText,
           _blockButton, _unblockButton, _kickButton, _poolContainer);
    field("goAreaButton", _goAreaButton, Optional);
    field("reportButton", _reportButton, Optional);
    field("blockingText", _blockingText, Optional);
    field("buttonContainer", _buttonContainer, Optional);
    field("separateImage", _separateImage, Optional);
  }

 protected:
  virtual void AssortButtons();
  void LayOut(std::initializer_list<WeakRef<YRBaseButton>> buttons);

  WeakRef<YRImage> _userThumbnail, _favoriteBalloon, _friendBalloon;
  WeakRef<YRBaseButton> _favoriteButton, _friendButton, _goAreaButton, _blockButton, _kickButton, _reportButton,
      _unblockButton;
  WeakRef<YRText> _nameText, _blockingText;
  WeakRef<YRHorizontalLayout> _buttonContainer;
  WeakRef<BaseUIComponent> _poolContainer;  // holds the buttons that aren't shown
  WeakRef<Node> _separateImage;
  WeakRef<ITextureLoader> _textureLoader;
  User _data;
  bool _isSelfArea = false;
  YRAlignment _align = YRAlignment::Middle;
  float _gap = 10;

 private:
  void SetFavorite(bool isFavorite, std::string message);
  void SetFriendButton(const char* icon, const char* label, bool isActive);
  void ShowBalloon(YRImage& balloon, std::string message, ScopedSubscription& hides);
  void RefreshFriendButton();

  ScopedSubscription _favoriteObserver, _friendObserver;
};

/// Small profile that slides up when an avatar is clicked. Some of its buttons are in a balloon.
class UserMiniProfileView final : public ChatVisitorItemView {
 public:
  static constexpr float SECONDS = 0.24f;  // duration of the slide

  void Initialize(WeakRef<ITextureLoader> loader) override;
  void UpdateData(bool isSelfArea, User data) override;
  void Hide() override;
  void ShowUIMotion(float duration);
  void HideUIMotion(float duration);

  void Describe(auto& field) {
    ChatVisitorItemView::Describe(field);
    FIELDS(field, _closeButton, _subMenuButton, _subMenuBalloon, _thumbnailButton);
  }

 private:
  void AssortButtons() override;
  float HiddenY() const;

  WeakRef<YRThickButton> _closeButton;
  WeakRef<YRBaseButton> _subMenuButton, _thumbnailButton;
  WeakRef<YRImage> _subMenuBalloon;
};

/// List of the players in the area, beginning with the player.
class ChatVisitorListView final : public BaseUIComponent {
 public:
  using User = VisitorActions::User;

  VisitorActions Actions;  // callbacks for all rows
  WeakRef<YRThickButton> CloseButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Lists only the users for which `isShown` returns true.
  void UpdateData(bool isSelfArea, const std::vector<User>& users, Callback<bool(const std::string& code)> isShown);
  /// Returns null if the player isn't listed.
  ChatVisitorItemView* Row(const std::string& code) const;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CloseButton, _scroll, _visitorCountText, _selfView);
    field("row", _row);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _container;
  WeakRef<YRText> _visitorCountText;
  WeakRef<ChatVisitorItemView> _selfView;
  std::shared_ptr<Template> _row;
  std::map<std::string, WeakRef<ChatVisitorItemView>> _rows;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
