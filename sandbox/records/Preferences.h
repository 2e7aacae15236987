#pragma once
#include "game/protocol/commands/UserSetting.h"
#include "game/protocol/records/AvatarData.h"

namespace Sandbox {

using namespace Halvo;

/// A player's settings, and the phrases of their avatar.
struct Preferences {
  static constexpr std::string_view KIND = "settings";
  UserSettingGetData Garden;
  UserSettingChatGetData Chat;
  UserMessageSettingData Messages;
  bool HasMessageToken = false, AgreedToChat = false;
  int32_t BadLines = 0;     // refused chat messages since the last time when chat was blocked
  int64_t SilentUntil = 0;  // end of the time in which the player can't chat, after too many refused messages
  std::shared_ptr<UserReactionGetData> Greetings;  // null: the default phrases

  Preferences() { Garden.FriendRequest = Garden.Favorite = Garden.Recommend = true; }
  void Describe(auto& field) {
    FIELDS(field, Garden, Chat, Messages, HasMessageToken, AgreedToChat, BadLines, SilentUntil, Greetings);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Preferences)
