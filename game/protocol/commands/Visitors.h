#pragma once
// Commands for the players who are together in an area: how they move, act and talk, and who they are. Commands about
// the player's own avatar expect no answer. The same names are used for pushes about other players.
#include "game/core/names/AreaAvatarStatus.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- entering and leaving

struct AreaUserJoinData : ResponseData {
  std::shared_ptr<AreaAvatarData> User;

  void Describe(auto& field) { FIELDS(field, User); }
};

/// A player has left or was removed.
struct AreaUserLeaveData : ResponseData {
  std::string Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct AreaUserKickCommand : Command<"area.user.kick", AreaUserLeaveData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- moving. Only arguments that are set are sent

struct AreaUserMoveData : ResponseData {
  std::string Code;
  std::optional<int32_t> X, Y, Z;
  std::optional<Halvo::Direction> Direction;
  std::string ActionCode;  // what the visitor does on arrival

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
  std::string Code, State;  // name of an AreaAvatarStatus

  void Describe(auto& field) { FIELDS(field, Code, State); }
};
struct AreaUserStateCommand : Command<"area.user.state", AreaUserStateData> {
  std::optional<std::string> State;

  void Describe(auto& field) { FIELDS(field, State); }
};

/// Push: another player has changed clothes.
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

/// Push: a chat message must be removed.
struct AreaTalkDeleteData : ResponseData {
  std::string TalkId;

  void Describe(auto& field) { FIELDS(field, TalkId); }
};

struct ChatStatusDetailData : Record {
  std::string Type;  // "unavailable", "suspended" or "noagreement"
  std::string Reason;
  int64_t Expired = 0;  // end of the suspension

  void Describe(auto& field) { FIELDS(field, Type, Reason, Expired); }
};
struct ChatStatusData : ResponseData {
  bool IsAgree = false, IsAvailable = false;
  std::shared_ptr<ChatStatusDetailData> Detail;  // why the chat isn't available

  void Describe(auto& field) { FIELDS(field, IsAgree, IsAvailable, Detail); }
};
struct ChatStatusCommand : Command<"chat.status", ChatStatusData> {};

struct ChatAgreementAgreeData : ResponseData {
  bool Agreed = false;

  void Describe(auto& field) { FIELDS(field, Agreed); }
};
struct ChatAgreementAgreeCommand : Command<"chat.agreement.agree", ChatAgreementAgreeData> {};

// ---- profiles

struct AreaUserProfileGetData : ResponseData {
  std::string Code, Name;
  bool IsSelf = false;
  bool IsAllowLand = false, IsAllowFavorite = false, IsAllowFriendRequest = false;
  bool IsBlocking = false, IsBlocked = false;  // whether the player blocks this person, and the other way round
  bool IsFavorite = false, IsFriend = false;
  // Whether the player has sent a friend request to this person, and the other way round.
  bool IsFriendRequest = false, IsFriendReceive = false;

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
