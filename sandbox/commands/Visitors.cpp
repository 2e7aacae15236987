// Those who are in a place together: how they walk, act and talk.
#include "game/protocol/commands/Visitors.h"

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Preferences.h"

namespace Sandbox {
namespace {

constexpr size_t MAX_LINE_LENGTH = 16, MAX_TARGET_LENGTH = 100, MAX_REPORT_LENGTH = 500;

void MustBeSomewhere(const Transaction& deed) {
  if (deed.Me.Area.empty()) throw Refused("area.lostUser");
}

std::string CheckCode(const std::optional<std::string>& code) {
  if (code && code->size() > MAX_TARGET_LENGTH) throw Refused("badRequest");
  return code.value_or("");
}

/// All three ways to move go the same way.
AreaUserMoveData Move(Transaction& deed, std::string_view name, const auto& asked, const std::string& action = {}) {
  MustBeSomewhere(deed);
  constexpr int32_t FARTHEST = 10'000;
  for (const auto& value : {asked.X, asked.Y, asked.Z}) {
    if (value && (*value < -FARTHEST || *value > FARTHEST)) throw Refused("area.outOfRange");
  }
  std::optional<Direction> facing;
  if (asked.Direction) facing = Known<Direction>(*asked.Direction);
  if (asked.X && asked.Y) deed.Me.Place = Coordinate(*asked.X, *asked.Y, asked.Z.value_or(0));
  deed.Me.Direction = facing.value_or(deed.Me.Direction);
  AreaUserMoveData news;
  news.Code = deed.Code;
  news.X = asked.X;
  news.Y = asked.Y;
  news.Z = asked.Z;
  news.Direction = facing;
  news.ActionCode = action;
  deed.TellOthers(name, news);
  return news;
}

bool MayTalkIn(Transaction& deed, std::string_view area) {
  const std::string_view owner = OwnerOf(area);
  if (owner.empty() || owner == deed.Code) return true;
  return IsIn(deed.Read<Preferences>(owner).Chat.Chat, Relation(deed, owner).IsFriend);
}

constexpr int64_t SILENCE = 10 * MINUTE;

/// Until when the player may not talk, or 0.
int64_t SilentUntil(Transaction& deed) {
  const int64_t end = deed.Read<Preferences>().SilentUntil;
  return deed.Now < end && end - deed.Now <= SILENCE ? end : 0;
}

/// A refused line is counted, though nothing else is kept of it.
void RefuseBadLine(const Transaction& deed) {
  constexpr int32_t MAX = 3;
  Transaction count(deed.World, deed.Me);
  Preferences& mine = count.Change<Preferences>();
  if (++mine.BadLines >= MAX) {
    mine.BadLines = 0;
    mine.SilentUntil = deed.Now + SILENCE;
  }
  count.Commit();
  throw Refused("area.badword");
}

/// To all who are there, the player too, but not across a block.
template <class T> void Say(Transaction& deed, std::string_view name, const T& news) {
  for (const ConnectedClient* const guest : deed.World.ClientsIn(deed.Me.Area)) {
    if (!Relation(deed, guest->Player).IsApart()) deed.Tell(guest->Player, name, news);
  }
}

void Describe(Transaction& deed, AreaUserProfileGetData& profile, const std::string& code) {
  profile.Code = code;
  profile.Name = deed.Read<Player>(code).Name;
  profile.IsSelf = code == deed.Code;
  Relation(deed, code).Tell(profile);
}

}  // namespace

COMMANDS(Visitors) {
  game.Add([](Transaction& deed, const AreaUserMoveCommand& asked) { return Move(deed, asked.CommandName, asked); });
  game.Add([](Transaction& deed, const AreaUserWarpCommand& asked) { return Move(deed, asked.CommandName, asked); });
  game.Add([](Transaction& deed, const AreaUserMoveEndCommand& asked) {
    return Move(deed, asked.CommandName, asked, CheckCode(asked.ActionCode));
  });

  game.Add([](Transaction& deed, const AreaUserActionCommand& asked) {
    MustBeSomewhere(deed);
    AreaUserActionData news;
    news.Code = deed.Code;
    news.ActionCode = CheckCode(asked.ActionCode);
    deed.TellOthers(asked.CommandName, news);
    return news;
  });
  game.Add([](Transaction& deed, const AreaUserStateCommand& asked) {
    MustBeSomewhere(deed);
    AreaUserStateData news;
    news.Code = deed.Code;
    news.State = deed.Me.State = CheckCode(asked.State);
    deed.TellOthers(asked.CommandName, news);
    return news;
  });

  game.Add([](Transaction& deed, const AreaUserTypingCommand& asked) {
    MustBeSomewhere(deed);
    AreaUserTypingData news;
    news.Code = deed.Code;
    news.IsTyping = asked.IsTyping;
    if (!asked.IsTyping || (MayTalkIn(deed, deed.Me.Area) && !SilentUntil(deed))) Say(deed, asked.CommandName, news);
    return news;
  });
  game.Add([](Transaction& deed, const AreaUserTalkCommand& asked) {
    MustBeSomewhere(deed);
    if (!deed.Read<Preferences>().AgreedToChat) throw Refused("area.talkNoAgreement");
    if (!MayTalkIn(deed, deed.Me.Area)) throw Refused("area.talkNoOwnerAllow");
    if (SilentUntil(deed)) throw Refused("area.talkSuspended");
    if (std::abs(deed.Now - deed.Me.LastTalk) < SECOND) throw Refused("request.frequency");
    AreaUserTalkData news;
    // Some neighbours say what players may not, so that there is something to report.
    if (deed.Me.IsBot) news.Message = asked.Message.value_or("");
    else if (IsBad(asked.Message.value_or(""))) RefuseBadLine(deed);
    else news.Message = CheckText(asked.Message, MAX_LINE_LENGTH, "area.badword");
    news.Code = deed.Code;
    news.Name = deed.Read<Player>().Name;
    news.TalkId = Secret(6);
    deed.Me.LastTalk = deed.Now;
    deed.Me.BadLine = IsBad(news.Message) ? news.TalkId : "";
    Say(deed, asked.CommandName, news);
    return news;
  });

  game.Add([&](Transaction& deed, const AreaUserKickCommand& asked) {
    if (!IsHome(deed) && !deed.Read<Player>().IsGod()) throw Refused("area.mustInSelfArea");
    ConnectedClient* const guest = game.FindClient(asked.Code.value_or(""));
    if (!guest || deed.Me.Area.empty() || guest->Area != deed.Me.Area) throw Refused("area.lostUser");
    if (guest->Player == OwnerOf(deed.Me.Area) || guest == &deed.Me) throw Refused("area.owner");
    return ShowOut(deed, *guest);
  });

  game.Add([](Transaction& deed, const ChatStatusCommand&) {
    ChatStatusData reply;
    reply.IsAgree = deed.Read<Preferences>().AgreedToChat;
    const int64_t silence = SilentUntil(deed);
    reply.IsAvailable = !silence && MayTalkIn(deed, deed.Me.Area);
    if (reply.IsAvailable) return reply;
    reply.Detail = std::make_shared<ChatStatusDetailData>();
    reply.Detail->Type = silence ? "suspended" : "unavailable";
    reply.Detail->Expired = silence;
    reply.Detail->Reason = "この お庭では おしゃべり できません";
    return reply;
  });
  game.Add([](Preferences& mine, const ChatAgreementAgreeCommand&) {
    mine.AgreedToChat = true;
    ChatAgreementAgreeData reply;
    reply.Agreed = true;
    return reply;
  });

  game.Add([](Transaction& deed, const AreaUserProfileGetCommand& asked) {
    AreaUserProfileGetData reply;
    Describe(deed, reply, Somebody(asked.Code));
    return reply;
  });
  game.Add([&](Transaction& deed, const AreaUserProfileListCommand&) {
    AreaUserProfileListData reply;
    for (const ConnectedClient* guest : game.ClientsIn(deed.Me.Area)) {
      reply.List.push_back(std::make_shared<AreaUserProfileGetData>());
      Describe(deed, *reply.List.back(), guest->Player);
    }
    return reply;
  });

  game.Add([&](Transaction& deed, const AreaUserReportCommand& asked) {
    const std::string code = deed.Read<Player>(Somebody(asked.Code)).Code;
    if (asked.Category.value_or("").empty() || Unicode::IsBlank(asked.Text.value_or(""))) throw Refused("notEntered");
    if (Utf16::Length(*asked.Text) > MAX_REPORT_LENGTH) throw Refused("user.rangeInvalid");
    Engine::Log::Info("a report: " + Strings::OneLine(*asked.Text));
    ConnectedClient* const guest = game.FindClient(code);
    if (!guest || guest->BadLine.empty()) return;
    AreaTalkDeleteData news;
    news.TalkId = std::exchange(guest->BadLine, {});
    deed.TellIn(guest->Area, "area.talk.delete", ToJson(news));
  });
}

}  // namespace Sandbox
