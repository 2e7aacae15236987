#include "sandbox/Bots.h"

#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/Friends.h"
#include "sandbox/Boards.h"
#include "sandbox/Bot.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Board.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

struct RoutineRows {
  std::vector<RoutineRow> Routines;

  void Describe(auto& field) { FIELDS(field, Routines); }
};

std::shared_ptr<BodyData> BodyOf(const LookRow& look) {
  auto body = Tables::Find(Tables::Get().Looks, look.Preset)->Body->Clone();
  body->Color->Hair = body->Color->Eyebrow = body->Color->Beard = look.Hair;
  body->Color->Skin = look.Skin;
  body->Item = look.Items;
  return body;
}

/// Creates the records of a simulated player as its row describes it.
void CreateRecords(Transaction& transaction, const BotRow& row) {
  Player player;
  player.Code = player.ZovivuriId = row.Code;
  player.Name = row.Name;
  player.Body = BodyOf(row.Look);
  player.IsTutorial = false;
  player.Title = row.Title;
  player.Description = row.Description;
  player.Badges = row.Badges;
  if (!row.Skinset.empty()) player.Skinsets = {player.Skinset = row.Skinset};
  CreateGarden(transaction, player, row.Garden, row.Level);
  transaction.Change<Purse>(row.Code).TirelessUntil = INT64_MAX;
  Wardrobe& wardrobe = transaction.Reset<Wardrobe>(row.Code);
  for (const ThingRow& cloth : Tables::Get().Clothes) wardrobe.Add(cloth.Code, 1, transaction.Now);
  Preferences& settings = transaction.Reset<Preferences>(row.Code);
  settings.AgreedToChat = true;
  if (row.Land == "private") settings.Garden.Land = Audience::Nobody;
  if (row.HidesOnline) settings.Chat.Online = Audience::Nobody;
  if (row.NoChat) settings.Chat.Chat = Audience::Nobody;
  if (row.NoRequests) settings.Garden.FriendRequest = false;
}

}  // namespace

Bots::Bots(Game& game) : _game(game) {
  const Tables& tables = Tables::Get();
  ConnectedClient offline;
  Transaction transaction(game, offline);
  for (const BotRow& row : tables.Players) CreateRecords(transaction, row);
  FillBoards(transaction);
  transaction.Commit();
  for (const RoutineRow& routine : ReadTables<RoutineRows>().Routines) {
    if (routine.When == "invited") continue;
    _residents.push_back(std::make_unique<Bot>(game, *Tables::Find(tables.Players, routine.User), routine));
  }
}
Bots::~Bots() = default;

/// Writes posts in the global topics from time to time, and likes those of players.
void Bots::TalkInTopics() {
  constexpr int64_t PAUSE = 20 * MINUTE, READING = 10 * SECOND;
  constexpr size_t MAX_LIKES = 3;
  ConnectedClient offline;
  Transaction transaction(_game, offline);
  const auto& people = Tables::Get().Players;
  for (const LetterRow& row : ReadTables<LetterRows>().Answers) {
    if (!row.When.starts_with("topic_")) continue;
    const auto& posts = transaction.Read<Board>(row.When).Posts;
    const auto isSame = [&](const Board::Post& post) { return post.Text == row.Message; };
    const bool isTime = posts.empty() || std::abs(transaction.Now - posts.back().Time) > PAUSE;
    if (isTime && std::ranges::none_of(posts, isSame)) {
      return BotClient(_game, row.User).Ask(BbsPostCreateCommand{.TopicId = row.When, .Body = row.Message});
    }
    const auto isBot = [&](const std::string& code) { return Tables::Find(people, code) != nullptr; };
    for (const Board::Post& post : posts) {
      if (isBot(post.User) || !post.DeletedBy.empty() || std::abs(transaction.Now - post.Time) < READING) continue;
      const auto likes = size_t(std::ranges::count_if(post.Likes, [&](auto& like) { return isBot(like.first); }));
      if (likes >= MAX_LIKES) continue;
      const auto& blocked = transaction.Read<Relationships>(post.User).Blocked;
      const auto fan = std::ranges::find_if(people, [&](const BotRow& one) {
        return !one.BlocksYou && !post.Likes.Has(one.Code) && !blocked.Has(one.Code);
      });
      if (fan == people.end()) continue;
      return BotClient(_game, fan->Code)
          .Ask(BbsLikeCommand{.PostId = row.When + "." + std::to_string(post.Number), .Like = true});
    }
  }
}

void Bots::Tick(double seconds) {
  for (auto* const group : {&_residents, &_visitors}) {
    for (const auto& bot : *group) Engine::CatchAndLog([&] { bot->Tick(seconds); });
  }
  if ((_untilPost -= seconds) > 0) return;
  _untilPost = 1;
  Engine::CatchAndLog([&] { AnswerPlayers(); });
  if (_game.Players().empty() || (_untilTopics -= 1) > 0) return;
  _untilTopics = 15;
  Engine::CatchAndLog([&] { TalkInTopics(); });
}

/// Accepts the friend requests of players after a while.
void Bots::AnswerPlayers() {
  constexpr int64_t THINKING = 30 * SECOND;
  for (ConnectedClient* const client : _game.Players()) {
    const Relationships::Since asked = Transaction(_game, *client).Read<Relationships>().Asked;
    for (auto& [code, time] : asked) {
      const bool isBot = Tables::Find(Tables::Get().Players, code);
      if (!isBot || std::abs(_game.Now() - time) < THINKING) continue;
      BotClient(_game, code).Ask(FriendApproveCommand{.Code = client->Player});
    }
  }
}

void Bots::Visit(const std::string& player, size_t count) {
  const Tables& tables = Tables::Get();
  _visitors.clear();
  for (const RoutineRow& routine : ReadTables<RoutineRows>().Routines) {
    if (_visitors.size() == count) break;
    if (routine.When != "invited" || _game.FindClient(routine.User)) continue;
    const BotRow& row = *Tables::Find(tables.Players, routine.User);
    _visitors.push_back(std::make_unique<Bot>(_game, row, routine, player, _visitors.size()));
  }
}

}  // namespace Sandbox
