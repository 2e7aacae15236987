#pragma once
#include "game/protocol/commands/UserSetting.h"
#include "game/protocol/records/AvatarData.h"

namespace Sandbox {

using namespace Halvo;

/// What a player allows others and wants to hear of, and how the avatar greets.
struct Preferences {
  static constexpr std::string_view KIND = "settings";
  UserSettingGetData Garden;
  UserSettingChatGetData Chat;
  UserMessageSettingData Messages;
  bool HasMessageToken = false, AgreedToChat = false;
  int32_t BadLines = 0;                            // that were refused since the last silence
  int64_t SilentUntil = 0;                         // for having tried too many of them
  std::shared_ptr<UserReactionGetData> Greetings;  // the world's own until they are set

  Preferences() { Garden.FriendRequest = Garden.Favorite = Garden.Recommend = true; }
  void Describe(auto& field) {
    FIELDS(field, Garden, Chat, Messages, HasMessageToken, AgreedToChat, BadLines, SilentUntil, Greetings);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Preferences)
