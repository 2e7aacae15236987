#pragma once
// Commands for friends, friend requests, favourites, helpers and recommended players.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct FriendData : ResponseData {
  std::string Code, Name;
  int32_t Left = 0, Count = 0;  // counters that the player's card shows
  bool IsFriend = false;
  std::string ZamuId;
  double HelpTime = 0;  // when the player last helped this friend; set by the screen
  bool IsAllowLand = false;
  std::string Skinset, AreaCode;
  bool IsBlocking = false, IsBlocked = false;  // whether the player blocks this person, and the other way round
  std::vector<std::string> Badges;             // codes; only the first badge is shown
  bool IsAllowOnline = false, IsOnline = false;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, Left, Count, IsFriend, ZamuId);
    field("point", _point);
    field("points", _points);
    FIELDS(field, IsAllowLand, Skinset, AreaCode, IsBlocking, IsBlocked, Badges, IsAllowOnline, IsOnline);
  }
  const std::shared_ptr<UserStatusData>& Point() const { return _point ? _point : _points; }
  void SetPoint(std::shared_ptr<UserStatusData> point) { _point = std::move(point); }

 private:
  std::shared_ptr<UserStatusData> _point, _points;  // the server uses one of the two names
};

/// Numbers on the tabs of the friends screen.
struct FriendNotificationData : Record {
  int32_t Approved = 0, Helped = 0, Receive = 0;

  void Describe(auto& field) { FIELDS(field, Approved, Helped, Receive); }
};
struct FriendListData : ResponseData {
  DataList<FriendData> List;
  int32_t Maxpage = 0, Size = 0, Total = 0, FriendPoint = 0;
  std::string Description;
  int32_t Page = 0;
  std::shared_ptr<FriendNotificationData> Notification;

  void Describe(auto& field) {
    FIELDS(field, List, Maxpage, Size, Total, FriendPoint, Description, Page, Notification);
  }
};
struct FriendListCommand : Command<"friend.list", FriendListData> {
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Size, Page); }
};
struct FavoriteListCommand : Command<"favorite.list", FriendListData> {
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Size, Page); }
};
struct RecommendListCommand : Command<"recommend.list", FriendListData> {};

struct FriendSearchData : ResponseData {
  DataList<FriendData> List;
  bool IsMoreData = false;

  void Describe(auto& field) { FIELDS(field, List, IsMoreData); }
};
struct FriendSearchCommand : Command<"friend.search", FriendSearchData> {
  std::optional<std::string> Query;
  int32_t Page = 0;

  void Describe(auto& field) { FIELDS(field, Query, Page); }
};

// ---- players who have helped in the garden

struct HelpListUserData : ResponseData {
  std::string Code, Name;
  bool IsFavorite = false, IsFriend = false, IsAllowLand = false, IsBlocking = false, IsBlocked = false;
  int32_t Left = 0, Count = 0;
  double Time = 0;
  std::string Skinset;
  std::vector<std::string> Badges;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, IsFavorite, IsFriend, IsAllowLand, IsBlocking, IsBlocked, Left, Count, Time, Skinset,
           Badges);
  }
};
struct HelpListData : ResponseData {
  int32_t Maxpage = 0, Size = 0, Page = 0, Total = 0;
  DataList<HelpListUserData> List;
  std::string Description;
  int32_t FriendPoint = 0;

  void Describe(auto& field) { FIELDS(field, Maxpage, Size, Page, Total, List, Description, FriendPoint); }
};
struct HelpListCommand : Command<"help.list", HelpListData> {
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Size, Page); }
};

// ---- friend requests, received and sent. Codes are those of the other player

struct FriendRequestUserData : ResponseData {
  std::string Message, Code, Name, Skinset;
  bool IsDenied = false;
  std::string AreaCode;
  std::vector<std::string> Badges;

  void Describe(auto& field) { FIELDS(field, Message, Code, Name, Skinset, IsDenied, AreaCode, Badges); }
};
struct FriendRequestListData : ResponseData {
  DataList<FriendRequestUserData> List;
  int32_t Maxpage = 0, Page = 0;  // used by the screen to store the list as a page

  void Describe(auto& field) { FIELDS(field, List, Maxpage, Page); }
};
struct FriendReceiveListCommand : Command<"friend.receive.list", FriendRequestListData> {};
struct FriendRequestListCommand : Command<"friend.request.list", FriendRequestListData> {};

struct FriendRequestData : SuccessData {};
struct FriendRequestCommand : Command<"friend.request", FriendRequestData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FriendRequestCancelData : SuccessData {};
struct FriendRequestCancelCommand : Command<"friend.request.cancel", FriendRequestCancelData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FriendApproveData : ResponseData {
  std::string Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FriendApproveCommand : Command<"friend.approve", FriendApproveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FriendReceiveCancelData : SuccessData {};
struct FriendReceiveCancelCommand : Command<"friend.receive.cancel", FriendReceiveCancelData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FriendRemoveData : SuccessData {};
struct FriendRemoveCommand : Command<"friend.remove", FriendRemoveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FavoriteAddData : SuccessData {};
struct FavoriteAddCommand : Command<"favorite.add", FavoriteAddData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct FavoriteRemoveData : SuccessData {};
struct FavoriteRemoveCommand : Command<"favorite.remove", FavoriteRemoveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

}  // namespace Halvo
