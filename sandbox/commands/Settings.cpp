// What players allow, and what they want to hear of.
#include "sandbox/Game.h"

namespace Sandbox {
namespace {

int32_t ToAudience(int32_t value) {
  if (value < int32_t(Audience::Everyone) || value > int32_t(Audience::Nobody)) throw Refused("badRequest");
  return value;
}

}  // namespace

COMMANDS(Settings) {
  game.Add([](const Player& player, const UserSettingGetCommand&) { return player.Setting; });
  game.Add([](Player& player, const UserSettingSaveCommand& asked) {
    player.Setting.Land = ToAudience(asked.Land);
    player.Setting.FriendRequest = asked.FriendRequest;
    player.Setting.Favorite = asked.Favorite;
    player.Setting.Recommend = asked.Recommend;
  });

  game.Add([](const Player& player, const UserSettingChatGetCommand&) { return player.Chat; });
  game.Add([](Player& player, const UserSettingChatSaveCommand& asked) {
    player.Chat.Online = ToAudience(asked.Online);
    player.Chat.Chat = ToAudience(asked.Chat);
  });

  game.Add([](const Player& player, const UserSettingMessageGetCommand&) {
    UserSettingMessageGetData reply;
    reply.HasToken = player.HasMessageToken;
    reply.Allow = std::make_shared<UserMessageSettingData>(player.Messages);
    return reply;
  });
  game.Add([](Player& player, const UserSettingMessageSaveCommand& asked) {
    player.HasMessageToken = asked.RegistrationToken.has_value();
    if (!asked.Setting) return;
    player.Messages.Announce = asked.Setting->Announce;
    player.Messages.Stamina = asked.Setting->Stamina;
    player.Messages.PlantGrowth = asked.Setting->PlantGrowth;
    player.Messages.EventStart = asked.Setting->EventStart;
    player.Messages.FriendRequestApproved = asked.Setting->FriendRequestApproved;
    player.Messages.FriendRequestReceive = asked.Setting->FriendRequestReceive;
  });
  game.Add([](Player& player, const UserSettingMessageSaveStatusCommand& asked) {
    player.HasMessageToken = asked.RegistrationToken.has_value();
    if (!asked.Type) return;
    bool isKnown = false;
    const auto set = [&](std::string_view key, bool& field) {
      if (key != *asked.Type) return;
      field = asked.Status.value_or(false);
      isKnown = true;
    };
    player.Messages.Describe(set);
    if (!isKnown) throw Refused("badRequest");
  });
}

}  // namespace Sandbox
