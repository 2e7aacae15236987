#pragma once
// Commands for profiles, greetings, titles, actions and skins, and for blocking players.
#include "game/protocol/Base64Image.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- titles

struct UserTrophyData : Record {
  std::string Code, Name;
  std::string Badge;  // code of the title's picture
  bool IsSetting = false, IsNew = false, IsLocked = false;
  std::string Description;

  void Describe(auto& field) { FIELDS(field, Code, Name, Badge, IsSetting, IsNew, IsLocked, Description); }
};
struct UserTrophyListData : ResponseData {
  DataList<UserTrophyData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct UserTrophyListCommand : Command<"user.trophy.list", UserTrophyListData> {};

struct UserTrophySaveData : SuccessData {};
struct UserTrophySaveCommand : Command<"user.trophy.save", UserTrophySaveData> {
  std::optional<std::string> Code;  // unset removes the title

  void Refresh() {
    if (Code && Code->empty()) Code.reset();
  }
  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- profiles of all players

struct UserProfileBbsData : ResponseData {
  bool IsAllowRead = false;

  void Describe(auto& field) { FIELDS(field, IsAllowRead); }
};
struct UserProfileData : ResponseData {
  std::string Code, Name, Description, ZovivuriId;
  std::shared_ptr<UserStatusData> Point;
  std::shared_ptr<BodyData> Body;
  bool IsSelf = false, IsFavorite = false, IsFriend = false;
  // Whether the player has sent a friend request to this person, and the other way round.
  bool IsFriendRequest = false, IsFriendReceive = false;
  bool IsAllowFavorite = false, IsAllowFriendRequest = false, IsAllowLand = false;
  std::shared_ptr<UserProfileBbsData> Bbs;
  std::shared_ptr<UserReactionData> Word;
  bool IsNewTrophy = false;
  std::string LandName, LandDescription;
  double FriendTime = 0;  // time when both players became friends
  std::shared_ptr<UserTrophyData> Trophy;
  bool IsBlocking = false, IsBlocked = false;  // whether the player blocks this person, and the other way round
  std::vector<std::string> Badges;             // codes; only "official" and "operating" are shown

  void Describe(auto& field) {
    FIELDS(field, Code, Name, Description, ZovivuriId, Point, Body, IsSelf, IsFavorite, IsFriend, IsFriendRequest,
           IsFriendReceive, IsAllowFavorite, IsAllowFriendRequest, IsAllowLand, Bbs, Word, IsNewTrophy, LandName,
           LandDescription, FriendTime, Trophy, IsBlocking, IsBlocked, Badges);
  }
};
struct UserProfileGetCommand : Command<"user.profile.get", UserProfileData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
// Older name of the same command, which no screen sends.
struct UserProfileCommand : Command<"user.profile", UserProfileData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

/// `Success` is true unless the server sends false, also in the answer below.
struct UserNameUpdateData : SuccessData {
  UserNameUpdateData() { Success = true; }
};
struct UserNameUpdateCommand : Command<"user.name.update", UserNameUpdateData> {
  static constexpr bool MUST_ARRIVE = true;

  std::string Name;

  std::string Target() const { return "name"; }
  void Describe(auto& field) { FIELDS(field, Name); }
};

struct UserDescriptionUpdateData : SuccessData {
  UserDescriptionUpdateData() { Success = true; }
};
struct UserDescriptionUpdateCommand : Command<"user.description.update", UserDescriptionUpdateData> {
  static constexpr bool MUST_ARRIVE = true;

  std::string Description;

  std::string Target() const { return "introduction"; }
  void Describe(auto& field) { FIELDS(field, Description); }
};

/// Saves the portraits that other players see in lists, facing front left and front right.
struct UserThumbnailSaveData : ResponseData {
  void Describe(auto&) {}
};
struct UserThumbnailSaveCommand : Command<"user.thumbnail.save", UserThumbnailSaveData> {
  std::optional<Base64Image> ThumbnailL, ThumbnailR;

  void Describe(auto& field) { FIELDS(field, ThumbnailL, ThumbnailR); }
};

// ---- greetings and actions of the avatar

struct UserReactionGetCommand : Command<"user.reaction.get", UserReactionGetData> {};

struct UserReactionSaveData : SuccessData {};
struct UserReactionSaveCommand : Command<"user.reaction.save", UserReactionSaveData> {
  static constexpr bool ONCE = true, MUST_ARRIVE = true;
  UserReactionGetData ReactionData;

  std::string Target() const { return "greetings"; }
  void Describe(auto& field) { ReactionData.Describe(field); }
};

struct UserActionData : ResponseData {
  std::string Code, Name;
  int32_t Order = 0;

  void Describe(auto& field) { FIELDS(field, Code, Name, Order); }
};
struct UserActionListData : ResponseData {
  DataList<UserActionData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct UserActionListCommand : Command<"user.action.list", UserActionListData> {};

// ---- skins

struct UserSkinsetSkinData : ResponseData {
  std::string Code, Type, Category, Name;

  void Describe(auto& field) { FIELDS(field, Code, Type, Category, Name); }
};
struct UserSkinsetData : BaseItemData {
  bool IsSetting = false, IsNew = false;
  DataList<UserSkinsetSkinData> Skins;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, IsSetting, IsNew, Skins);
  }
};
struct UserSkinsetListData : ResponseData {
  DataList<UserSkinsetData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct UserSkinsetListCommand : Command<"user.skinset.list", UserSkinsetListData> {};

struct UserSkinsetSaveData : ResponseData {
  std::string Code;  // empty means "default"
  std::string Frame, Btn;

  void Describe(auto& field) { FIELDS(field, Code, Frame, Btn); }
};
struct UserSkinsetSaveCommand : Command<"user.skinset.save", UserSkinsetSaveData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- blocking

struct UserBlockData : ResponseData {
  bool Block = false;

  void Describe(auto& field) { FIELDS(field, Block); }
};
struct UserBlockCommand : Command<"user.block", UserBlockData> {
  static constexpr bool ONCE = true;
  std::string Code;
  bool Block = false;  // false unblocks the player

  void Describe(auto& field) { FIELDS(field, Code, Block); }
};

struct UserBlockUserData : Record {
  std::string Code, Name, ZovivuriId;

  void Describe(auto& field) { FIELDS(field, Code, Name, ZovivuriId); }
};
struct UserBlockListData : ResponseData {
  DataList<UserBlockUserData> Users;

  void Describe(auto& field) { FIELDS(field, Users); }
};
struct UserBlockListCommand : Command<"user.block.list", UserBlockListData> {};

}  // namespace Halvo
