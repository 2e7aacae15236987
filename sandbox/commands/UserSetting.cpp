// What players allow, and what they want to hear of.
#include "sandbox/records/Preferences.h"

#include "sandbox/Game.h"

namespace Sandbox {

COMMANDS(AllSettings) {
  game.Add([](const Preferences& mine, const UserSettingGetCommand&) { return mine.Garden; });
  game.Add([](Preferences& mine, const UserSettingSaveCommand& asked) {
    mine.Garden.Land = Known<Audience>(asked.Land);
    mine.Garden.FriendRequest = asked.FriendRequest;
    mine.Garden.Favorite = asked.Favorite;
    mine.Garden.Recommend = asked.Recommend;
  });

  game.Add([](const Preferences& mine, const UserSettingChatGetCommand&) { return mine.Chat; });
  game.Add([](Transaction& deed, const UserSettingChatSaveCommand& asked) {
    Preferences& mine = deed.Change<Preferences>();
    mine.Chat.Online = Known<Audience>(asked.Online);
    const Audience before = std::exchange(mine.Chat.Chat, Known<Audience>(asked.Chat));
    if (mine.Chat.Chat == before) return;  // who is there reads of a change
    AreaOwnerSettingUpdateData news;
    news.Chat = mine.Chat.Chat;
    deed.TellIn("land-" + deed.Code, "area.owner.setting.update", ToJson(news));
  });

  game.Add([](const Preferences& mine, const UserSettingMessageGetCommand&) {
    UserSettingMessageGetData reply;
    reply.HasToken = mine.HasMessageToken;
    reply.Allow = std::make_shared<UserMessageSettingData>(mine.Messages);
    return reply;
  });
  game.Add([](Preferences& mine, const UserSettingMessageSaveCommand& asked) {
    mine.HasMessageToken = asked.RegistrationToken.has_value();
    if (!asked.Setting) return;
    mine.Messages.Announce = asked.Setting->Announce;
    mine.Messages.Stamina = asked.Setting->Stamina;
    mine.Messages.PlantGrowth = asked.Setting->PlantGrowth;
    mine.Messages.EventStart = asked.Setting->EventStart;
    mine.Messages.FriendRequestApproved = asked.Setting->FriendRequestApproved;
    mine.Messages.FriendRequestReceive = asked.Setting->FriendRequestReceive;
  });
  game.Add([](Preferences& mine, const UserSettingMessageSaveStatusCommand& asked) {
    mine.HasMessageToken = asked.RegistrationToken.has_value();
    if (!asked.Type) return;
    bool isKnown = false;
    const auto set = [&](std::string_view key, bool& field) {
      if (key != *asked.Type) return;
      field = asked.Status.value_or(false);
      isKnown = true;
    };
    mine.Messages.Describe(set);
    if (!isKnown) throw Refused("badRequest");
  });
}

}  // namespace Sandbox
