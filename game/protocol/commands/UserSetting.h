#pragma once
// Commands for the player's settings on the server.
#include "game/core/services/UserSettings.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- garden and friend requests

struct UserSettingGetData : ResponseData {
  Audience Land = Audience::Everyone;
  bool FriendRequest = false, Favorite = false, Recommend = false;

  void Describe(auto& field) { FIELDS(field, Land, FriendRequest, Favorite, Recommend); }
};
struct UserSettingGetCommand : Command<"user.setting.get", UserSettingGetData> {};

struct UserSettingSaveData : SuccessData {};
struct UserSettingSaveCommand : Command<"user.setting.save", UserSettingSaveData> {
  int32_t Land = 0;  // `Land`, and the fields of the chat command below, are numbers of an Audience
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

// ---- push messages

struct UserMessageSettingData : ResponseData {
  bool Announce = false, Stamina = false, PlantGrowth = false, EventStart = false, Opevent = false,
       FriendRequestApproved = false, FriendRequestReceive = false;

  void Describe(auto& field) {
    FIELDS(field, Announce, Stamina, PlantGrowth, EventStart, Opevent, FriendRequestApproved, FriendRequestReceive);
  }
};

struct UserSettingMessageGetData : ResponseData {
  bool HasToken = false;  // whether the server has a token for push messages to the device
  std::shared_ptr<UserMessageSettingData> Allow;

  void Describe(auto& field) { FIELDS(field, HasToken, Allow); }
};
struct UserSettingMessageGetCommand : Command<"user.setting.message.get", UserSettingMessageGetData> {};

/// Argument with the device's current token for push messages. Unset if the device has none.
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
  std::optional<Switches> Setting;  // if unset, only the token is sent

  void Describe(auto& field) {
    FIELDS(field, RegistrationToken);
    field("setting", Setting, OmitEmpty);
  }
};

struct UserSettingMessageSaveStatusCommand : Command<"user.setting.message.saveStatus", UserSettingMessageSaveData>,
                                             WithRegistrationToken {
  std::optional<std::string> Type;  // key of the switch to change; if unset, only the token is sent
  std::optional<bool> Status;

  void Describe(auto& field) {
    FIELDS(field, RegistrationToken);
    field("type", Type, OmitEmpty);
    field("status", Status, OmitEmpty);
  }
};

// ---- older commands, which no screen sends any more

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

/// Answer to both older commands for message settings.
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
