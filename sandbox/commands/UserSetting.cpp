// Settings of players: privacy, chat and messages.
#include "sandbox/records/Preferences.h"

#include "sandbox/Game.h"

namespace Sandbox {

COMMANDS(AllSettings) {
  game.Add([](const Preferences& mine, const UserSettingGetCommand&) { return mine.Garden; });
  game.Add([](Preferences& mine, const UserSettingSaveCommand& command) {
    mine.Garden.Land = Known<Audience>(command.Land);
    mine.Garden.FriendRequest = command.FriendRequest;
    mine.Garden.Favorite = command.Favorite;
    mine.Garden.Recommend = command.Recommend;
  });

  game.Add([](const Preferences& mine, const UserSettingChatGetCommand&) { return mine.Chat; });
  game.Add([](Transaction& transaction, const UserSettingChatSaveCommand& command) {
    Preferences& mine = transaction.Change<Preferences>();
    mine.Chat.Online = Known<Audience>(command.Online);
    const Audience before = std::exchange(mine.Chat.Chat, Known<Audience>(command.Chat));
    if (mine.Chat.Chat == before) return;  // visitors are notified only of changes
    AreaOwnerSettingUpdateData news;
    news.Chat = mine.Chat.Chat;
    transaction.PushJsonToArea("land-" + transaction.Code, "area.owner.setting.update", ToJson(news));
  });

  game.Add([](const Preferences& mine, const UserSettingMessageGetCommand&) {
    UserSettingMessageGetData reply;
    reply.HasToken = mine.HasMessageToken;
    reply.Allow = std::make_shared<UserMessageSettingData>(mine.Messages);
    return reply;
  });
  game.Add([](Preferences& mine, const UserSettingMessageSaveCommand& command) {
    mine.HasMessageToken = command.RegistrationToken.has_value();
    if (!command.Setting) return;
    mine.Messages.Announce = command.Setting->Announce;
    mine.Messages.Stamina = command.Setting->Stamina;
    mine.Messages.PlantGrowth = command.Setting->PlantGrowth;
    mine.Messages.EventStart = command.Setting->EventStart;
    mine.Messages.FriendRequestApproved = command.Setting->FriendRequestApproved;
    mine.Messages.FriendRequestReceive = command.Setting->FriendRequestReceive;
  });
  game.Add([](Preferences& mine, const UserSettingMessageSaveStatusCommand& command) {
    mine.HasMessageToken = command.RegistrationToken.has_value();
    if (!command.Type) return;
    bool isKnown = false;
    const auto set = [&](std::string_view key, bool& field) {
      if (key != *command.Type) return;
      field = command.Status.value_or(false);
      isKnown = true;
    };
    mine.Messages.Describe(set);
    if (!isKnown) throw Refused("badRequest");
  });
}

}  // namespace Sandbox
