// Commands of users in the same place: moving, actions and chat.
#include "game/protocol/commands/Visitors.h"

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Preferences.h"

namespace Sandbox {
namespace {

constexpr size_t MAX_LINE_LENGTH = 16, MAX_TARGET_LENGTH = 100, MAX_REPORT_LENGTH = 500;

void RequireArea(const Transaction& transaction) {
  if (transaction.Client.Area.empty()) throw Refused("area.lostUser");
}

std::string CheckCode(const std::optional<std::string>& code) {
  if (code && code->size() > MAX_TARGET_LENGTH) throw Refused("badRequest");
  return code.value_or("");
}

/// Handles walking, stopping and warping.
AreaUserMoveData Move(Transaction& transaction, std::string_view name, const auto& command,
                      const std::string& action = {}) {
  RequireArea(transaction);
  constexpr int32_t FARTHEST = 10'000;
  for (const auto& value : {command.X, command.Y, command.Z}) {
    if (value && (*value < -FARTHEST || *value > FARTHEST)) throw Refused("area.outOfRange");
  }
  std::optional<Direction> facing;
  if (command.Direction) facing = Known<Direction>(*command.Direction);
  ConnectedClient& me = transaction.ChangeClient();
  if (command.X && command.Y) me.Cell = Coordinate(*command.X, *command.Y, command.Z.value_or(0));
  me.Direction = facing.value_or(me.Direction);
  AreaUserMoveData push;
  push.Code = transaction.Code;
  push.X = command.X;
  push.Y = command.Y;
  push.Z = command.Z;
  push.Direction = facing;
  push.ActionCode = action;
  transaction.PushToOthers(name, push);
  return push;
}

bool MayTalkIn(Transaction& transaction, std::string_view area) {
  const std::string_view owner = OwnerOf(area);
  if (owner.empty() || owner == transaction.Code) return true;
  return IsInAudience(transaction.Read<Preferences>(owner).Chat.Chat, Relation(transaction, owner).IsFriend);
}

constexpr int64_t SILENCE = 10 * MINUTE;

/// Returns until when the player is muted, or 0.
int64_t SilentUntil(Transaction& transaction) {
  const int64_t end = transaction.Read<Preferences>().SilentUntil;
  return transaction.Now < end && end - transaction.Now <= SILENCE ? end : 0;
}

/// Counts a refused chat message and mutes the player after the third one. Uses its own transaction, since the refused
/// one is discarded.
void RefuseBadLine(Transaction& transaction) {
  constexpr int32_t MAX = 3;
  Transaction count(transaction.World, transaction.ChangeClient());
  Preferences& mine = count.Change<Preferences>();
  if (++mine.BadLines >= MAX) {
    mine.BadLines = 0;
    mine.SilentUntil = transaction.Now + SILENCE;
  }
  count.Commit();
  throw Refused("area.badword");
}

/// Sends a push to all users in the place, including the player. Users who block the player or are blocked don't get
/// it.
template <class T> void PushToListeners(Transaction& transaction, std::string_view name, const T& push) {
  for (const ConnectedClient* const client : transaction.World.ClientsIn(transaction.Client.Area)) {
    if (!Relation(transaction, client->Player).IsBlockedEitherWay()) transaction.PushTo(client->Player, name, push);
  }
}

void Describe(Transaction& transaction, AreaUserProfileGetData& profile, const std::string& code) {
  profile.Code = code;
  profile.Name = transaction.Read<Player>(code).Name;
  profile.IsSelf = code == transaction.Code;
  Relation(transaction, code).Tell(profile);
}

}  // namespace

COMMANDS(Visitors) {
  game.Add([](Transaction& transaction, const AreaUserMoveCommand& command) {
    return Move(transaction, command.CommandName, command);
  });
  game.Add([](Transaction& transaction, const AreaUserWarpCommand& command) {
    return Move(transaction, command.CommandName, command);
  });
  game.Add([](Transaction& transaction, const AreaUserMoveEndCommand& command) {
    return Move(transaction, command.CommandName, command, CheckCode(command.ActionCode));
  });

  game.Add([](Transaction& transaction, const AreaUserActionCommand& command) {
    RequireArea(transaction);
    AreaUserActionData push;
    push.Code = transaction.Code;
    push.ActionCode = CheckCode(command.ActionCode);
    transaction.PushToOthers(command.CommandName, push);
    return push;
  });
  game.Add([](Transaction& transaction, const AreaUserStateCommand& command) {
    RequireArea(transaction);
    AreaUserStateData push;
    push.Code = transaction.Code;
    push.State = transaction.ChangeClient().State = CheckCode(command.State);
    transaction.PushToOthers(command.CommandName, push);
    return push;
  });

  game.Add([](Transaction& transaction, const AreaUserTypingCommand& command) {
    RequireArea(transaction);
    AreaUserTypingData push;
    push.Code = transaction.Code;
    push.IsTyping = command.IsTyping;
    // Everybody gets the end of typing: users who have blocked the player meanwhile may still see the indicator.
    if (!command.IsTyping) transaction.PushToArea(command.CommandName, push);
    else if (MayTalkIn(transaction, transaction.Client.Area) && !SilentUntil(transaction))
      PushToListeners(transaction, command.CommandName, push);
    return push;
  });
  game.Add([](Transaction& transaction, const AreaUserTalkCommand& command) {
    RequireArea(transaction);
    if (!transaction.Read<Preferences>().AgreedToChat) throw Refused("area.talkNoAgreement");
    if (!MayTalkIn(transaction, transaction.Client.Area)) throw Refused("area.talkNoOwnerAllow");
    if (SilentUntil(transaction)) throw Refused("area.talkSuspended");
    if (std::abs(transaction.Now - transaction.Client.LastTalk) < SECOND) throw Refused("request.frequency");
    AreaUserTalkData push;
    // Some bots use words that players may not use, so that there is something to report.
    if (transaction.Client.IsBot) push.Message = command.Message.value_or("");
    else if (HasBadWord(command.Message.value_or(""))) RefuseBadLine(transaction);
    else push.Message = CheckText(command.Message, MAX_LINE_LENGTH, "area.badword");
    push.Code = transaction.Code;
    push.Name = transaction.Read<Player>().Name;
    push.TalkId = RandomSecret(6);
    ConnectedClient& me = transaction.ChangeClient();
    me.LastTalk = transaction.Now;
    me.HiddenMessageId = HasBadWord(push.Message) ? push.TalkId : "";
    PushToListeners(transaction, command.CommandName, push);
    return push;
  });

  game.Add([&](Transaction& transaction, const AreaUserKickCommand& command) {
    if (!IsHome(transaction) && !transaction.Read<Player>().IsGod()) throw Refused("area.mustInSelfArea");
    ConnectedClient* const client = game.FindClient(command.Code.value_or(""));
    if (!client || transaction.Client.Area.empty() || client->Area != transaction.Client.Area)
      throw Refused("area.lostUser");
    if (client->Player == OwnerOf(transaction.Client.Area) || client == &transaction.Client)
      throw Refused("area.owner");
    return LeaveArea(transaction, *client);
  });

  game.Add([](Transaction& transaction, const ChatStatusCommand&) {
    if (!MayTalkIn(transaction, transaction.Client.Area)) throw Refused("area.talkNoOwnerAllow");
    ChatStatusData reply;
    reply.IsAgree = transaction.Read<Preferences>().AgreedToChat;
    const int64_t silence = SilentUntil(transaction);
    reply.IsAvailable = !silence;
    if (reply.IsAvailable) return reply;
    reply.Detail = std::make_shared<ChatStatusDetailData>();
    reply.Detail->Type = "suspended";
    reply.Detail->Expired = silence;
    return reply;
  });
  game.Add([](Preferences& mine, const ChatAgreementAgreeCommand&) {
    mine.AgreedToChat = true;
    ChatAgreementAgreeData reply;
    reply.Agreed = true;
    return reply;
  });

  game.Add([](Transaction& transaction, const AreaUserProfileGetCommand& command) {
    AreaUserProfileGetData reply;
    Describe(transaction, reply, RequirePlayerCode(command.Code));
    return reply;
  });
  game.Add([&](Transaction& transaction, const AreaUserProfileListCommand&) {
    AreaUserProfileListData reply;
    for (const ConnectedClient* client : game.ClientsIn(transaction.Client.Area)) {
      reply.List.push_back(std::make_shared<AreaUserProfileGetData>());
      Describe(transaction, *reply.List.back(), client->Player);
    }
    return reply;
  });

  game.Add([&](Transaction& transaction, const AreaUserReportCommand& command) {
    const std::string code = transaction.Read<Player>(RequirePlayerCode(command.Code)).Code;
    if (command.Category.value_or("").empty() || Unicode::IsBlank(command.Text.value_or("")))
      throw Refused("notEntered");
    if (Utf16::Length(*command.Text) > MAX_REPORT_LENGTH) throw Refused("user.rangeInvalid");
    Engine::Log::Info("a report: " + Strings::OneLine(*command.Text));
    ConnectedClient* const client = game.FindClient(code);
    if (!client || client->HiddenMessageId.empty()) return;
    AreaTalkDeleteData push;
    push.TalkId = std::exchange(transaction.ChangeClient(*client).HiddenMessageId, {});
    transaction.PushJsonToArea(client->Area, "area.talk.delete", ToJson(push));
  });
}

}  // namespace Sandbox
