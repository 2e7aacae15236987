#pragma once
// Those who are in an area together: how they move, act and talk, and who they are. What the player's own avatar does
// is sent without waiting; the same names come back as pushes about the others.
#include "game/core/names/AreaAvatarStatus.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- coming and going

struct AreaUserJoinData : ResponseData {
  std::shared_ptr<AreaAvatarData> User;

  void Describe(auto& field) { FIELDS(field, User); }
};

/// Somebody has left or was sent away.
struct AreaUserLeaveData : ResponseData {
  std::string Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct AreaUserKickCommand : Command<"area.user.kick", AreaUserLeaveData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- moving. Only what is set is sent

struct AreaUserMoveData : ResponseData {
  std::string Code;
  std::optional<int32_t> X, Y, Z;
  std::optional<Halvo::Direction> Direction;
  std::string ActionCode;  // what it does where it arrives

  void Describe(auto& field) { FIELDS(field, Code, X, Y, Z, Direction, ActionCode); }
};

struct AreaUserMoveCommand : Command<"area.user.move", AreaUserMoveData> {
  std::optional<int32_t> X, Y, Z, Direction;

  void Describe(auto& field) { DescribePlace(field, *this); }
  static void DescribePlace(auto& field, auto& command) {
    field("x", command.X, OmitEmpty);
    field("y", command.Y, OmitEmpty);
    field("z", command.Z, OmitEmpty);
    field("direction", command.Direction, OmitEmpty);
  }
};
struct AreaUserWarpCommand : Command<"area.user.warp", AreaUserMoveData> {
  std::optional<int32_t> X, Y, Z, Direction;

  void Describe(auto& field) { AreaUserMoveCommand::DescribePlace(field, *this); }
};
struct AreaUserMoveEndCommand : Command<"area.user.moveend", AreaUserMoveData> {
  std::optional<int32_t> X, Y, Z, Direction;
  std::optional<std::string> ActionCode;

  void Describe(auto& field) {
    AreaUserMoveCommand::DescribePlace(field, *this);
    FIELDS(field, ActionCode);
  }
};

// ---- acting

struct AreaUserActionData : ResponseData {
  std::string Code, ActionCode;

  void Describe(auto& field) { FIELDS(field, Code, ActionCode); }
};
struct AreaUserActionCommand : Command<"area.user.action", AreaUserActionData> {
  std::optional<std::string> ActionCode;

  void Describe(auto& field) { FIELDS(field, ActionCode); }
};

struct AreaUserStateData : ResponseData {
  std::string Code, State;  // the name of an AreaAvatarStatus

  void Describe(auto& field) { FIELDS(field, Code, State); }
};
struct AreaUserStateCommand : Command<"area.user.state", AreaUserStateData> {
  std::optional<std::string> State;

  void Describe(auto& field) { FIELDS(field, State); }
};

/// Somebody wears something else now.
struct AreaUpdateUserData : ResponseData {
  std::string Code, Name, Type;
  std::shared_ptr<BodyData> Body;
  int32_t X = 0, Y = 0, Z = 0;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  std::string ZamuId;

  void Describe(auto& field) { FIELDS(field, Code, Name, Type, Body, X, Y, Z, Direction, ZamuId); }
};

// ---- talking

struct AreaUserTypingData : ResponseData {
  std::string Code;
  bool IsTyping = false;

  void Describe(auto& field) { FIELDS(field, Code, IsTyping); }
};
struct AreaUserTypingCommand : Command<"area.user.typing", AreaUserTypingData> {
  bool IsTyping = false;

  void Describe(auto& field) { FIELDS(field, IsTyping); }
};

struct AreaUserTalkData : ResponseData {
  std::string Code, Name, Message, TalkId;

  void Describe(auto& field) { FIELDS(field, Code, Name, Message, TalkId); }
};
struct AreaUserTalkCommand : Command<"area.user.talk", AreaUserTalkData> {
  std::optional<std::string> Message;

  void Describe(auto& field) { FIELDS(field, Message); }
};

/// This line of the chat must go.
struct AreaTalkDeleteData : ResponseData {
  std::string TalkId;

  void Describe(auto& field) { FIELDS(field, TalkId); }
};

struct ChatStatusDetailData : Record {
  std::string Type;  // "unavailable", "suspended" or "noagreement"
  std::string Reason;
  int64_t Expired = 0;  // when a suspension ends

  void Describe(auto& field) { FIELDS(field, Type, Reason, Expired); }
};
struct ChatStatusData : ResponseData {
  bool IsAgree = false, IsAvailable = false;
  std::shared_ptr<ChatStatusDetailData> Detail;  // why it is closed

  void Describe(auto& field) { FIELDS(field, IsAgree, IsAvailable, Detail); }
};
struct ChatStatusCommand : Command<"chat.status", ChatStatusData> {};

struct ChatAgreementAgreeData : ResponseData {
  bool Agreed = false;

  void Describe(auto& field) { FIELDS(field, Agreed); }
};
struct ChatAgreementAgreeCommand : Command<"chat.agreement.agree", ChatAgreementAgreeData> {};

// ---- who they are

struct AreaUserProfileGetData : ResponseData {
  std::string Code, Name;
  bool IsSelf = false;
  bool IsAllowLand = false, IsAllowFavorite = false, IsAllowFriendRequest = false;
  bool IsBlocking = false, IsBlocked = false;  // by the player, and the player by them
  bool IsFavorite = false, IsFriend = false;
  bool IsFriendRequest = false, IsFriendReceive = false;  // the player has asked them, and they the player

  void Describe(auto& field) {
    FIELDS(field, Code, Name, IsSelf, IsAllowLand, IsAllowFavorite, IsAllowFriendRequest, IsBlocking, IsBlocked,
           IsFavorite, IsFriend, IsFriendRequest, IsFriendReceive);
  }
};
struct AreaUserProfileGetCommand : Command<"area.user.profile.get", AreaUserProfileGetData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

struct AreaUserProfileListData : ResponseData {
  DataList<AreaUserProfileGetData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct AreaUserProfileListCommand : Command<"area.user.profile.list", AreaUserProfileListData> {};

struct AreaUserReportData : SuccessData {};
struct AreaUserReportCommand : Command<"area.user.report", AreaUserReportData> {
  std::optional<std::string> Code, Category, Text;

  void Describe(auto& field) { FIELDS(field, Code, Category, Text); }
};

}  // namespace Halvo
