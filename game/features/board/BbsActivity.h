#pragma once
// The list of notifications about the player's posts, and the list of players who like a post.
#include "game/features/board/BbsModel.h"
#include "game/features/board/BbsPostItem.h"
#include "game/features/board/BbsRows.h"

namespace Halvo {

class BbsNotificationItem final : public BaseUIComponent {
 public:
  using Data = std::shared_ptr<BbsNotificationData>;

  Callback<void(const Data&)> OnTappedReturnButton, OnTappedPostButton;
  Callback<void(const std::string& userCode)> OnTappedUserButton;

  const std::string& Id() const { return _id; }
  void Initialize(const WeakRef<ITextureLoader>& loader, const Data& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _userButton, _userThumbnail, _notificationText, _termText, _returnButton, _otherPostButton,
           _selfPostButton);
  }

 private:
  WeakRef<YRThickButton> _userButton, _returnButton, _otherPostButton, _selfPostButton;
  WeakRef<YRImage> _userThumbnail;
  WeakRef<YRText> _notificationText, _termText;
  std::string _id;
};

/// List of notifications about the player's posts and board, newest first.
class BbsNotificationContainer final : public BaseUIComponent {
 public:
  Callback<void(const BbsNotificationItem::Data&)> OnTappedReturnButton, OnTappedPostButton;
  Callback<void(const std::string& userCode)> OnTappedUserButton;
  Callback<void()> OnTappedReloadButton, OnTappedMoreNotificationButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Adds a page. Returns whether older notifications are left below it.
  bool AddNotificationData(const BbsNotificationListData& data, BbsPage page);
  void Reset() { _notifications.Clear(); }
  void MoveToTop() { _notifications.MoveToTop(); }
  void Show() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reloadButton, _scroll, _scrollContent, _moreButton, _empty);
  }

 private:
  WeakRef<YRThickButton> _reloadButton, _moreButton;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent, _empty;
  WeakRef<ITextureLoader> _textureLoader;
  BbsRows<BbsNotificationItem> _notifications;
};

class BbsLikeListItem final : public BaseUIComponent {
 public:
  const std::string& Id() const { return _code; }
  YRThickButton& UserButton() const { return *_userButton; }
  void Initialize(const WeakRef<ITextureLoader>& loader, const BbsUserData& user);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _userButton, _userThumbnail);
  }

 private:
  WeakRef<YRText> _nameText;
  WeakRef<YRThickButton> _userButton;
  WeakRef<YRImage> _userThumbnail;
  std::string _code;
};

/// Window with the players who like one of the player's posts.
class BbsLikeList final : public BaseUIComponent {
 public:
  Callback<void(const std::string& userCode)> OnTappedUserButton;
  Callback<void(const std::string& postId)> OnTappedMoreButton;

  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  const std::string& PostId() const { return _postId; }
  void UpdateTotalCount(const std::string& postId, int total);
  /// Adds a page. Returns whether older likes are left below it.
  bool AddUserData(const BbsPostLikeListData& data, BbsPage page);
  void Reset();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _totalCount, _scroll, _scrollContent, _moreButton, _closeButton, _empty);
  }

 private:
  WeakRef<YRText> _totalCount;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent, _empty;
  WeakRef<YRThickButton> _moreButton, _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
  BbsRows<BbsLikeListItem> _users;
  std::string _postId;
};

}  // namespace Halvo
