#pragma once
// The player's settings that the server keeps.
#include "game/core/services/UserSettings.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- the garden and requests

struct UserSettingGetData : ResponseData {
  Audience Land = Audience::Everyone;
  bool FriendRequest = false, Favorite = false, Recommend = false;

  void Describe(auto& field) { FIELDS(field, Land, FriendRequest, Favorite, Recommend); }
};
struct UserSettingGetCommand : Command<"user.setting.get", UserSettingGetData> {};

struct UserSettingSaveData : SuccessData {};
struct UserSettingSaveCommand : Command<"user.setting.save", UserSettingSaveData> {
  int32_t Land = 0;  // numbers of an Audience, here and in the next
  bool FriendRequest = false, Favorite = false, Recommend = false;

  void Describe(auto& field) { FIELDS(field, Land, FriendRequest, Favorite, Recommend); }
};

// ---- chat

struct UserSettingChatGetData : ResponseData {
  Audience Online = Audience::Everyone, Chat = Audience::Everyone;

  void Describe(auto& field) { FIELDS(field, Online, Chat); }
};
struct UserSettingChatGetCommand : Command<"user.setting.chat.get", UserSettingChatGetData> {};

struct UserSettingChatSaveData : SuccessData {};
struct UserSettingChatSaveCommand : Command<"user.setting.chat.save", UserSettingChatSaveData> {
  int32_t Online = 0, Chat = 0;

  void Describe(auto& field) { FIELDS(field, Online, Chat); }
};

// ---- messages that reach the player outside the game

struct UserMessageSettingData : ResponseData {
  bool Announce = false, Stamina = false, PlantGrowth = false, EventStart = false, Opevent = false,
       FriendRequestApproved = false, FriendRequestReceive = false;

  void Describe(auto& field) {
    FIELDS(field, Announce, Stamina, PlantGrowth, EventStart, Opevent, FriendRequestApproved, FriendRequestReceive);
  }
};

struct UserSettingMessageGetData : ResponseData {
  bool HasToken = false;  // the server can reach the device
  std::shared_ptr<UserMessageSettingData> Allow;

  void Describe(auto& field) { FIELDS(field, HasToken, Allow); }
};
struct UserSettingMessageGetCommand : Command<"user.setting.message.get", UserSettingMessageGetData> {};

/// Tells the server where messages reach this device, in the words of the moment.
struct WithRegistrationToken {
  std::optional<std::string> RegistrationToken;

  void Refresh() {
    RegistrationToken.reset();
    if (!UserSettings::FcmRegistrationToken.empty()) RegistrationToken = UserSettings::FcmRegistrationToken;
  }
};

struct UserSettingMessageSaveData : SuccessData {};
struct UserSettingMessageSaveCommand : Command<"user.setting.message.save", UserSettingMessageSaveData>,
                                       WithRegistrationToken {
  struct Switches {
    bool Announce = false, Stamina = false, PlantGrowth = false, EventStart = false, FriendRequestApproved = false,
         FriendRequestReceive = false;

    bool operator==(const Switches&) const = default;
    void Describe(auto& field) {
      FIELDS(field, Announce, Stamina, PlantGrowth, EventStart, FriendRequestApproved, FriendRequestReceive);
    }
  };
  std::optional<Switches> Setting;  // without them only the token is sent

  void Describe(auto& field) {
    FIELDS(field, RegistrationToken);
    field("setting", Setting, OmitEmpty);
  }
};

struct UserSettingMessageSaveStatusCommand : Command<"user.setting.message.saveStatus", UserSettingMessageSaveData>,
                                             WithRegistrationToken {
  std::optional<std::string> Type;  // the key of one switch; without it only the token is sent
  std::optional<bool> Status;

  void Describe(auto& field) {
    FIELDS(field, RegistrationToken);
    field("type", Type, OmitEmpty);
    field("status", Status, OmitEmpty);
  }
};

// ---- an older form of all this, which nothing sends any more

struct UserLoadSettingAllowData : ResponseData {
  int32_t Garden = 0, ReceiveGift = 0;
  bool Online = false, FriendRequest = false, Recommend = false, HelpReceive = false;

  void Describe(auto& field) { FIELDS(field, Garden, ReceiveGift, Online, FriendRequest, Recommend, HelpReceive); }
};
struct UserLoadSettingData : ResponseData {
  std::string Nickname, Description, LandName, LandDescription;
  std::shared_ptr<UserLoadSettingAllowData> Allow;

  void Describe(auto& field) { FIELDS(field, Nickname, Description, LandName, LandDescription, Allow); }
};
struct UserLoadSettingCommand : Command<"user.loadSetting", UserLoadSettingData> {};

struct UserSaveSettingData : ResponseData {
  std::string Name, Description, GardenName, GardenDescription, BackyardName, BackyardDescription, VillaName,
      VillaDescription, LandName, LandDescription;
  int32_t AllowGarden = 0, ReceiveGift = 0;
  bool AllowOnline = false, FriendRequest = false, AllowRecommend = false, HelpReceive = false;

  void Describe(auto& field) {
    FIELDS(field, Name, Description, GardenName, GardenDescription, BackyardName, BackyardDescription, VillaName,
           VillaDescription, LandName, LandDescription, AllowGarden, ReceiveGift, AllowOnline, FriendRequest,
           AllowRecommend, HelpReceive);
  }
};
struct UserSaveSettingCommand : Command<"user.saveSetting", UserSaveSettingData> {
  std::optional<std::string> Name, Description, LandName, LandDescription;
  int32_t AllowGarden = 0, ReceiveGift = 0;
  bool AllowOnline = false, FriendRequest = false, AllowRecommend = false, HelpReceive = false;

  void Describe(auto& field) {
    FIELDS(field, Name, Description, LandName, LandDescription, AllowGarden, ReceiveGift, AllowOnline, FriendRequest,
           AllowRecommend, HelpReceive);
  }
};

/// The answer to both commands of the older message settings.
struct UserLoadMessageSettingData : ResponseData {
  std::shared_ptr<UserMessageSettingData> Setting;

  void Describe(auto& field) { FIELDS(field, Setting); }
};
struct UserLoadMessageSettingCommand : Command<"user.loadMessageSetting", UserLoadMessageSettingData> {};

struct UserSaveMessageSettingData : UserLoadMessageSettingData {};
struct UserSaveMessageSettingCommand : Command<"user.saveMessageSetting", UserSaveMessageSettingData> {
  struct Switches {
    std::optional<bool> Announce, Stamina, PlantGrowth, Opevent, Friend;

    void Describe(auto& field) {
      field("announce", Announce, OmitEmpty);
      field("stamina", Stamina, OmitEmpty);
      field("plantgrowth", PlantGrowth, OmitEmpty);
      field("opevent", Opevent, OmitEmpty);
      field("friend", Friend, OmitEmpty);
    }
  };
  std::optional<std::string> RegistrationToken;
  Switches Setting;

  void Describe(auto& field) { FIELDS(field, RegistrationToken, Setting); }
};

}  // namespace Halvo
