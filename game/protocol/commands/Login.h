#pragma once
// Commands for logging in, keeping the login alive and creating a player.
#include "game/core/services/UserSettings.h"
#include "game/protocol/Base64Image.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct UserHeartbeatData : ResponseData {
  int64_t Time = 0;  // server time in milliseconds since 1970

  void Describe(auto& field) { FIELDS(field, Time); }
};
struct UserHeartbeatCommand : Command<"user.heartbeat", UserHeartbeatData> {};

struct UserLoginData : ResponseData {
  std::string Server, ZamuId;

  void Describe(auto& field) { FIELDS(field, Server, ZamuId); }
};
struct UserLoginCommand : Command<"user.login", UserLoginData> {
  std::optional<std::string> UA, ApiVersion, UserToken, Code, SessionID, RegistrationToken, DeviceId, AppId, AppVersion;
  std::string AdId;

  /// Returns a command with the values of the current login. Token and device id come from the account service.
  static UserLoginCommand Current(std::string userToken, std::string deviceId);
  void Describe(auto& field) {
    field("ua", UA);
    FIELDS(field, ApiVersion, UserToken, Code);
    field("sid", SessionID);
    FIELDS(field, RegistrationToken, DeviceId, AppId, AppVersion);
    field("adId", AdId, OmitEmpty);
  }
};

struct UserTobuCheckData : ResponseData {
  bool UsedPc = false;  // whether the player has used the older service for computers
  std::string ZamuId, Name, Code, ZovivuriId, Type;
  std::shared_ptr<BodyData> Body;
  bool IsNew = false;  // whether the player has no avatar yet
  bool IsTutorial = false;
  std::string Skinset;
  std::vector<std::string> Roles;

  void Describe(auto& field) {
    FIELDS(field, UsedPc, ZamuId, Name, Code, ZovivuriId, Type, Body, IsNew, IsTutorial, Skinset, Roles);
  }
  /// Returns whether the player has the owner's rights in every area.
  bool IsGod() const { return std::ranges::find(Roles, "god") != Roles.end(); }
};
struct UserTobuCheckCommand : Command<"user.tobu.check", UserTobuCheckData> {
  bool SystemRequirementsFlag = false;

  void Refresh() { SystemRequirementsFlag = UserSettings::IsEnoughSystemRequirements(); }
  void Describe(auto& field) { FIELDS(field, SystemRequirementsFlag); }
};

/// Avatar that a new player has created.
struct UserStartBody {
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::shared_ptr<PartData> Part;

  void Describe(auto& field) { FIELDS(field, Color, Position, Part); }
};
struct UserStartData : UserTobuCheckData {};
struct UserStartCommand : Command<"user.start", UserStartData> {
  static constexpr int TIMEOUT_SECONDS = 30;

  std::optional<std::string> Name;
  UserStartBody Body;
  std::optional<Base64Image> ThumbnailL, ThumbnailR;

  void Describe(auto& field) { FIELDS(field, Name, Body, ThumbnailL, ThumbnailR); }
};

struct UserTokenUpdateData : SuccessData {};
struct UserTokenUpdateCommand : Command<"user.token.update", UserTokenUpdateData> {
  std::optional<std::string> UserToken;  // token from the account service

  void Describe(auto& field) { FIELDS(field, UserToken); }
};

struct UserTutorialEndData : SuccessData {};
struct UserTutorialEndCommand : Command<"user.tutorial.end", UserTutorialEndData> {
  static constexpr bool MUST_ARRIVE = true;  // the answer to this command unlocks the menu
};
struct TutorialCompleteCommand : Command<"tutorial.complete"> {};

struct UserBirthUpdateData : SuccessData {};
struct UserBirthUpdateCommand : Command<"user.birthdate.update", UserBirthUpdateData> {
  std::optional<std::string> Date;  // for example "1999-1-31"

  void Describe(auto& field) { FIELDS(field, Date); }
};

struct UserAdvertisingData : SuccessData {};
struct UserAdvertisingCommand : Command<"user.advertising", UserAdvertisingData> {
  std::string Idfa, Aaid;

  void Describe(auto& field) { FIELDS(field, Idfa, Aaid); }
};
struct UserAdvertisingResetData : SuccessData {};
struct UserAdvertisingResetCommand : Command<"user.advertising.reset", UserAdvertisingResetData> {};

/// Push: maintenance begins soon.
struct MaintenanceUpdateData : ResponseData {
  std::string Id, Title, Url;
  std::shared_ptr<TermData> Term;
  int64_t Left = 0;

  void Describe(auto& field) {
    field("_id", Id);
    FIELDS(field, Title, Url, Term, Left);
  }
};

}  // namespace Halvo
