#include "sandbox/Bots.h"

#include <deque>
#include <set>

#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Boards.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/Rewards.h"
#include "sandbox/WalkMap.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Board.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

struct StepRow {
  std::string Do, Message, Action, Cell, Code;
  double Seconds = 0;
  int32_t Count = 0;

  void Describe(auto& field) { FIELDS(field, Do, Message, Action, Cell, Code, Seconds, Count); }
};
struct RoutineRow {
  std::string User, When;  // "home": in a player's garden, "visited": in its own one, "town", or "invited": by Visit()
  std::vector<StepRow> Steps;

  void Describe(auto& field) { FIELDS(field, User, When, Steps); }
};
struct AnswerRow {
  std::string User, Hears, Message;

  void Describe(auto& field) { FIELDS(field, User, Hears, Message); }
};
struct LetterRow {
  std::string User, When, Message;  // "firstDay" of a player, "reply" to a post, or the id of a global topic

  void Describe(auto& field) { FIELDS(field, User, When, Message); }
};
struct BotRows {
  std::vector<RoutineRow> Routines;
  std::vector<AnswerRow> Replies;
  std::vector<LetterRow> Answers;

  void Describe(auto& field) { FIELDS(field, Routines, Replies, Answers); }
};

constexpr std::string_view TOWN = "pinotown";
constexpr double BETWEEN = 4;  // seconds from one invited visitor to the next

// ---- Records

std::shared_ptr<BodyData> BodyOf(const LookRow& look) {
  auto body = Tables::Find(Tables::Get().Looks, look.Preset)->Body->Clone();
  body->Color->Hair = body->Color->Eyebrow = body->Color->Beard = look.Hair;
  body->Color->Skin = look.Skin;
  body->Item = look.Items;
  return body;
}

void Settle(Transaction& transaction, const BotRow& row) {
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

// ---- Behaviour

/// Simulated player who repeats the steps of a routine.
class Bot final : public Connection {
 public:
  /// With a `host` it visits that player's garden, after `number` other visitors.
  Bot(Game& game, const BotRow& row, const RoutineRow& routine, std::string host = {}, size_t number = 0)
      : _game(game),
        _row(row),
        _routine(routine),
        _host(std::move(host)),
        _isInvited(!_host.empty()),
        _isGuest(routine.When == "home" || routine.When == "invited"),
        _side(number % 4),
        _wait(double(number) * BETWEEN) {
    _me = &game.OnConnect(*this);
    _me->Player = row.Code;
    _me->IsBot = true;
  }
  ~Bot() override { _game.OnDisconnect(*this); }

  void Tick(double seconds) {
    if (_isGuest && !_me->Area.empty() && !IsHome(_host)) GoHome();
    if (_routine.When == "visited") {
      MakeFriends(seconds);
      ReadBoards(seconds);
    }
    _wait -= seconds;
    while (_wait <= 0) {
      if (_soon.empty()) Plan();
      const auto [act, pause] = std::move(_soon.front());
      _soon.pop_front();
      if (act) act();
      _wait += std::max(pause, 0.1);
    }
  }

  // ---- Pushes

  void Send(std::string frame) override {
    const size_t colon = frame.find(':');
    const std::string_view name = std::string_view(frame).substr(0, colon);
    if (name != "area.user.talk" && name != "area.user.action" && name != "area.user.kick") return;
    const JsonRef news = Json::Parse(frame.substr(colon + 1));
    const std::string_view who = (*news)["code"].Text();
    if (name == "area.user.kick") {
      constexpr double OFFENDED = 600;
      if (who != _row.Code) return;
      GoHome();
      _wait = OFFENDED;
      return;
    }
    const ConnectedClient* const other = _game.FindClient(who);
    if (who == _row.Code || !other || other->IsBot) return;
    if (name == "area.user.talk") {
      if (const std::string* const answer = AnswerTo((*news)["message"].Text())) Interrupt(Say(*answer));
    } else if (_isGuest) {
      Interrupt({{[this, action = std::string((*news)["actionCode"].Text())] { Ask(Action(action)); }, 2}});
    }
  }
  void Disconnect() override {}

 private:
  struct Act {
    std::function<void()> Do;
    double Pause = 0;  // seconds until the next action
  };
  using Acts = std::vector<Act>;

  template <class T> void Ask(const T& command) {
    _game.OnFrame(*this, std::string(T::CommandName) + ":" + ToJson(command));
  }
  static AreaUserActionCommand Action(const std::string& code) { return {.ActionCode = code}; }

  /// Inserts these actions before the planned ones.
  void Interrupt(Acts acts) {
    constexpr size_t MAX = 20;  // in case a player never stops talking to it
    if (_soon.size() > MAX) return;
    _soon.push_front({nullptr, std::max(_wait, 0.0)});
    _soon.insert(_soon.begin(), acts.begin(), acts.end());
    _wait = 1;
  }

  const std::string* AnswerTo(std::string_view line) {
    std::vector<const std::string*> others;
    for (const AnswerRow& row : ReadTables<BotRows>().Replies) {
      if (row.User != _row.Code) continue;
      if (row.Hears.empty()) others.push_back(&row.Message);
      else if (line.find(row.Hears) != line.npos) return &row.Message;
    }
    return others.empty() ? nullptr : others[_answers++ % others.size()];
  }

  Acts Say(const std::string& message) {
    return {{[this] { Ask(AreaUserTypingCommand{.IsTyping = true}); }, 2},
            {[this, message] {
               Ask(AreaUserTypingCommand{.IsTyping = false});
               Ask(AreaUserTalkCommand{.Message = message});
             },
             1.5}};
  }

  // ---- Places

  bool IsHome(std::string_view player) {
    const ConnectedClient* const client = _game.FindClient(player);
    return client && client->Area == GardenCodeOf(player);
  }

  std::string FindHost() {
    for (const ConnectedClient* client : _game.Players()) {
      if (client->Area != GardenCodeOf(client->Player)) continue;
      Transaction transaction(_game, *_me);
      if (!transaction.Read<Player>(client->Player).IsTutorial && Relation(transaction, client->Player).CanVisit()) {
        return client->Player;
      }
    }
    return {};
  }

  void GoHome() {
    _game.TakeOut(*_me);
    _soon.clear();
    _step = 0;
  }

  void Enter(const std::string& area) {
    if (_me->Area == area || _game.ClientsIn(area).size() >= Game::MAX_GUESTS) return;
    Ask(AreaEnterCommand{.Code = area});
  }

  /// Returns whether a player is in the same area. Otherwise the routine pauses.
  bool IsSeen() {
    return std::ranges::any_of(_game.ClientsIn(_me->Area),
                               [](const ConnectedClient* client) { return !client->IsBot; });
  }

  /// Sends a friend request to each new player.
  void MakeFriends(double seconds) {
    if ((_untilPost -= seconds) > 0) return;
    _untilPost = 1;
    Transaction transaction(_game, *_me);
    for (const ConnectedClient* client : _game.Players()) {
      const Player& player = transaction.Read<Player>(client->Player);
      const Relation relation(transaction, player.Code);
      const bool isStranger = !relation.IsFriend && !relation.IsAsked && !relation.IsAsking;
      const bool isNew = !player.IsTutorial && transaction.Now - player.FreeSince(transaction.Now) < DAY;
      if (!isStranger || !isNew || !relation.IsAllowRequest || relation.IsBlockedEitherWay()) continue;
      if (_hasAsked.insert(player.Code).second) return Ask(FriendRequestCommand{.Code = player.Code});
    }
  }

  /// Likes a post that one of the players wrote on their own board or on the bot's, and replies to it.
  void ReadBoards(double seconds) {
    constexpr double PAUSE = 3;
    if ((_untilReading -= seconds) > 0) return;
    _untilReading = PAUSE;
    const std::vector<ConnectedClient*> players = _game.Players();
    if (players.empty()) return;
    Transaction transaction(_game, *_me);
    const Player& player = transaction.Read<Player>(players[_readers++ % players.size()]->Player);
    const std::string theirs = GardenCodeOf(player.Code), own = GardenCodeOf(_row.Code);
    if (player.IsTutorial || Relation(transaction, player.Code).IsBlockedEitherWay()) return;
    const bool isWelcome =
        CanRead(transaction, player.Code) && transaction.Read<Board>(theirs).Write == Audience::Everyone;
    const bool isUntouched =
        transaction.Read<Board>(theirs).Last == 0;  // otherwise the player may have deleted the letter
    if (isWelcome && transaction.Now - player.FreeSince(transaction.Now) < DAY && isUntouched)
      return Write(theirs, "firstDay", {});
    for (const std::string& topic : {theirs, own}) {
      if (topic == theirs && !isWelcome) continue;
      const auto& posts = transaction.Read<Board>(topic).Posts;
      for (const Board::Post& post : posts) {
        constexpr int64_t READING = 5 * SECOND;
        if (post.User != player.Code || post.Likes.Has(_row.Code) || std::abs(transaction.Now - post.Time) < READING)
          continue;
        const std::string id = topic + "." + std::to_string(post.Number);
        Ask(BbsLikeCommand{.PostId = id, .Like = true});
        return Write(topic, "reply", id);
      }
    }
  }

  void Write(const std::string& topic, std::string_view occasion, const std::string& replyTo) {
    std::vector<const std::string*> letters;
    for (const LetterRow& row : ReadTables<BotRows>().Answers) {
      if (row.User == _row.Code && row.When == occasion) letters.push_back(&row.Message);
    }
    if (letters.empty()) return;
    BbsPostCreateCommand letter{.TopicId = topic, .Body = *letters[_letters++ % letters.size()]};
    if (!replyTo.empty()) letter.ReplyTo = replyTo;
    Ask(letter);
  }

  // ---- Routine

  void Plan() {
    if (_step == 0) {
      if (_isGuest) {
        if (!_isInvited) _host = FindHost();
        if (_host.empty()) return void(_soon.push_back({nullptr, 1}));
      } else {
        Enter(_routine.When == "town" ? std::string(TOWN) : GardenCodeOf(_row.Code));
        if (!IsSeen()) return void(_soon.push_back({nullptr, 0.5}));
      }
    }
    const StepRow& step = _routine.Steps[_step];
    _step = (_step + 1) % _routine.Steps.size();
    if (step.Do == "wait") _soon.push_back({nullptr, _isInvited && _me->Area.empty() ? 0 : step.Seconds});
    else if (step.Do == "say") std::ranges::copy(Say(step.Message), std::back_inserter(_soon));
    else _soon.push_back({[this, &step] { Do(step); }, 1});
  }

  void Do(const StepRow& step) {
    if (step.Do == "enter") {
      Enter(GardenCodeOf(_host));
      if (_me->Area.empty()) GoHome();
    } else if (step.Do == "leave") {
      _game.TakeOut(*_me);
    } else if (step.Do == "act") {
      Ask(Action(step.Action));
    } else if (step.Do == "join") {
      Join();
    } else if (step.Do == "walk") {
      Walk(Coordinate::From(step.Cell), false);
    } else if (step.Do == "sit") {
      if (!Walk(_me->Cell.value_or(Coordinate()), true)) SkipWords();
    } else if (step.Do == "help" || step.Do == "harvest") {
      if (!Tend(step.Do == "help", size_t(step.Count))) SkipWords();
    } else if (step.Do == "make") {
      if (!Make(step.Code)) SkipWords();
    } else if (step.Do == "wear") {
      Busy("Dressup", [this, &step] { Wear(step.Code); });
    } else if (step.Do == "save") {
      MovePiece(step.Code, Coordinate::From(step.Cell));
    }
  }

  /// Skips the next line of speech, which belongs to an action that wasn't possible.
  void SkipWords() {
    const auto& steps = _routine.Steps;
    const auto words = std::find_if(steps.begin() + ptrdiff_t(_step), steps.end(),
                                    [](const StepRow& step) { return step.Do == "say"; });
    if (words != steps.end()) _step = size_t(words - steps.begin() + 1) % steps.size();
  }

  /// Walks next to the host. Each visitor takes another side, so that nobody is hidden.
  void Join() {
    const ConnectedClient* const host = _game.FindClient(_host);
    if (!host || host->Area != _me->Area) return;
    constexpr Coordinate SIDES[]{{2, -2, 0}, {-2, 2, 0}, {3, 0, 0}, {0, 3, 0}};
    const Coordinate place = host->Cell.value_or(EntryOf(_me->Area)), side = SIDES[_side];
    Walk({place.X + side.X, place.Y + side.Y, place.Z}, false);
  }

  Coordinate EntryOf(const std::string& area) {
    Transaction transaction(_game, *_me);
    const auto entry = DescribeArea(transaction, area)->Position;
    return {entry->X, entry->Y, entry->Z};
  }

  /// Returns false if the cell can't be reached.
  bool Walk(Coordinate wanted, bool toSeat) {
    if (_me->Area.empty()) return false;
    Transaction transaction(_game, *_me);
    const auto area = DescribeArea(transaction, _me->Area);
    WalkMap ground(*area);
    const Coordinate entry(area->Position->X, area->Position->Y, area->Position->Z);
    for (const ConnectedClient* const other : _game.ClientsIn(_me->Area)) {
      if (other != _me) ground.Take(other->Cell.value_or(entry));
    }
    const Coordinate from = _me->Cell.value_or(entry);
    const auto goal = ground.Nearest(from, wanted, toSeat);
    if (!goal) return false;
    constexpr double SECONDS_A_CELL = 0.25;
    const double way = SECONDS_A_CELL * (std::abs(goal->At.X - from.X) + std::abs(goal->At.Y - from.Y));
    Ask(AreaUserMoveCommand{.X = goal->At.X, .Y = goal->At.Y, .Z = goal->At.Z});
    const auto arrive = [this, goal] {
      Ask(AreaUserMoveEndCommand{
          .X = goal->At.X, .Y = goal->At.Y, .Z = goal->At.Z, .Direction = int(goal->Direction), .ActionCode = ""});
    };
    _soon.push_front({arrive, 0.5});
    _soon.push_front({nullptr, way});
    return true;
  }

  /// Waters the driest plants of others, or harvests its own. Returns false if there are none.
  bool Tend(bool isHelp, size_t count) {
    Transaction transaction(_game, *_me);
    const std::string_view owner = OwnerOf(_me->Area);
    if (owner.empty()) return false;
    std::vector<std::pair<int32_t, GridData>> grids;
    for (auto& [cell, soil] : transaction.Read<GardenSoils>(owner).Soils) {
      const PlantData* const plant = soil->Plant.get();
      if (!plant || (plant->Time->Grow <= transaction.Now) == isHelp || plant->Help.Has(_row.Code)) continue;
      const Coordinate at = Coordinate::From(cell);
      grids.emplace_back(plant->Water.value_or(0), GridData(at.X, at.Y, at.Z));
    }
    if (isHelp) {
      const auto left = HelpLeft(transaction);
      count = std::min(count, size_t(std::max(0, std::min(left->Today, left->Area))));
    }
    std::ranges::stable_sort(grids, {}, &std::pair<int32_t, GridData>::first);
    grids.resize(std::min(count, grids.size()));
    std::vector<GridData> chosen;
    for (auto& [water, grid] : grids) chosen.push_back(grid);
    if (chosen.empty()) return false;
    Busy(isHelp ? "Help" : "Harvest", [this, isHelp, chosen] {
      if (isHelp) Ask(GridsHelpCommand{.Grids = chosen});
      else Ask(GridsHarvestCommand{.Grids = chosen});
    });
    return true;
  }

  /// Acts after a pause, as if it had to choose. Meanwhile the icon over its head shows the activity.
  void Busy(const char* with, std::function<void()> act) {
    constexpr double CHOOSING = 3;
    if (_me->Area.empty()) return act();
    Ask(AreaUserStateCommand{.State = with});
    _soon.push_front({[this, act = std::move(act)] {
                        Ask(AreaUserStateCommand{.State = "Normal"});
                        act();
                      },
                      1});
    _soon.push_front({nullptr, CHOOSING});
  }

  /// Cooks in the kitchen of the garden, with ingredients that it is given. Returns false if there is no kitchen.
  bool Make(const std::string& code) {
    constexpr double COOKING = 6;
    const RecipeRow* const dish = Tables::Find(Tables::Get().Recipes, code);
    const std::string owner(OwnerOf(_me->Area));
    if (!dish || owner.empty()) return false;
    Transaction transaction(_game, *_me);
    const auto& pieces = transaction.Read<Garden>(owner).Pieces;
    const auto kitchen = std::ranges::find_if(
        pieces, [](auto& entry) { return entry.second.Code.starts_with("furniture_production_kitchen"); });
    if (kitchen == pieces.end()) return false;
    const Coordinate at = Coordinate::From(kitchen->first);
    for (auto& [thing, count] : dish->Needs) Give(transaction, thing, count);
    transaction.Commit();
    const auto cook = [this, code, at] {
      const Coordinate me = _me->Cell.value_or(at);
      Ask(RecipeMakeCommand{.X = at.X, .Y = at.Y, .Z = at.Z, .UserX = me.X, .UserY = me.Y, .Recipe = code, .Num = 1});
    };
    _soon.push_front({cook, COOKING});
    Walk(at, false);
    return true;
  }

  /// Puts on a piece of clothing in place of those of the same category.
  void Wear(const std::string& code) {
    const auto player = _game.Saved.Find<Player>(_row.Code);
    UserBodySaveCommand look;
    look.Part = player->Body->Part;
    look.Color = player->Body->Color;
    look.Position = player->Body->Position;
    look.Item = player->Body->Item;
    std::erase_if(look.Item, [&](auto& worn) { return CategoryOf(worn) == CategoryOf(code); });
    look.Item.push_back(code);
    Ask(look);
  }

  void MovePiece(const std::string& code, Coordinate to) {
    const auto garden = _game.Saved.Find<Garden>(_row.Code);
    for (auto& [cell, piece] : garden->Pieces) {
      if (piece.Code != code) continue;
      const Coordinate from = Coordinate::From(cell);
      if (from == to) return;
      AreaSaveCommand command;
      AreaSaveCommandMoveData move;
      move.X = to.X, move.Y = to.Y, move.Z = to.Z;
      move.FromX = from.X, move.FromY = from.Y, move.FromZ = from.Z;
      move.Direction = int(piece.Direction);
      move.Sequence = piece.Sequence;
      command.Furniture.Move.push_back(move);
      return Ask(command);
    }
  }

  Game& _game;
  const BotRow& _row;
  const RoutineRow& _routine;
  std::string _host;  // player whom it visits
  const bool _isInvited, _isGuest;
  const size_t _side;  // index of the host's side where it stands
  ConnectedClient* _me;
  size_t _step = 0, _answers = 0;
  std::deque<Act> _soon;
  double _wait = 0, _untilPost = 0, _untilReading = 0;
  size_t _readers = 0, _letters = 0;
  std::set<std::string> _hasAsked;  // players who got a friend request
};

/// Second connection of a simulated player, for a single command. It leaves the area of the first one unchanged.
class Errand final : public Connection {
 public:
  Errand(Game& game, const std::string& code) : _game(game) {
    ConnectedClient& me = game.OnConnect(*this);
    me.Player = code;
    me.IsBot = true;
  }
  ~Errand() override { _game.OnDisconnect(*this); }

  template <class T> void Ask(const T& command) {
    _game.OnFrame(*this, std::string(T::CommandName) + ":" + ToJson(command));
  }
  void Send(std::string) override {}
  void Disconnect() override {}

 private:
  Game& _game;
};

// ---- All bots

Bots::Bots(Game& game) : _game(game) {
  const Tables& tables = Tables::Get();
  ConnectedClient nobody;
  Transaction transaction(game, nobody);
  for (const BotRow& row : tables.Players) Settle(transaction, row);
  FillBoards(transaction);
  transaction.Commit();
  for (const RoutineRow& routine : ReadTables<BotRows>().Routines) {
    if (routine.When == "invited") continue;
    _residents.push_back(std::make_unique<Bot>(game, *Tables::Find(tables.Players, routine.User), routine));
  }
}
Bots::~Bots() = default;

/// Writes posts in the global topics from time to time, and likes those of players.
void Bots::TalkInTopics() {
  constexpr int64_t PAUSE = 20 * MINUTE, READING = 10 * SECOND;
  constexpr size_t MAX_LIKES = 3;
  ConnectedClient nobody;
  Transaction transaction(_game, nobody);
  const auto& people = Tables::Get().Players;
  for (const LetterRow& row : ReadTables<BotRows>().Answers) {
    if (!row.When.starts_with("topic_")) continue;
    const auto& posts = transaction.Read<Board>(row.When).Posts;
    const auto isSame = [&](const Board::Post& post) { return post.Text == row.Message; };
    const bool isTime = posts.empty() || std::abs(transaction.Now - posts.back().Time) > PAUSE;
    if (isTime && std::ranges::none_of(posts, isSame)) {
      return Errand(_game, row.User).Ask(BbsPostCreateCommand{.TopicId = row.When, .Body = row.Message});
    }
    const auto isNeighbour = [&](const std::string& code) { return Tables::Find(people, code) != nullptr; };
    for (const Board::Post& post : posts) {
      if (isNeighbour(post.User) || !post.DeletedBy.empty() || std::abs(transaction.Now - post.Time) < READING)
        continue;
      const auto likes = size_t(std::ranges::count_if(post.Likes, [&](auto& like) { return isNeighbour(like.first); }));
      if (likes >= MAX_LIKES) continue;
      const auto& blocked = transaction.Read<Relationships>(post.User).Blocked;
      const auto fan = std::ranges::find_if(people, [&](const BotRow& one) {
        return !one.BlocksYou && !post.Likes.Has(one.Code) && !blocked.Has(one.Code);
      });
      if (fan == people.end()) continue;
      return Errand(_game, fan->Code)
          .Ask(BbsLikeCommand{.PostId = row.When + "." + std::to_string(post.Number), .Like = true});
    }
  }
}

void Bots::Tick(double seconds) {
  for (auto* const group : {&_residents, &_visitors}) {
    for (const auto& neighbour : *group) Engine::CatchAndLog([&] { neighbour->Tick(seconds); });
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
      const bool isNeighbour = Tables::Find(Tables::Get().Players, code);
      if (!isNeighbour || std::abs(_game.Now() - time) < THINKING) continue;
      Errand(_game, code).Ask(FriendApproveCommand{.Code = client->Player});
    }
  }
}

void Bots::Visit(const std::string& player, size_t count) {
  const Tables& tables = Tables::Get();
  _visitors.clear();
  for (const RoutineRow& routine : ReadTables<BotRows>().Routines) {
    if (_visitors.size() == count) break;
    if (routine.When != "invited" || _game.FindClient(routine.User)) continue;
    const BotRow& row = *Tables::Find(tables.Players, routine.User);
    _visitors.push_back(std::make_unique<Bot>(_game, row, routine, player, _visitors.size()));
  }
}

}  // namespace Sandbox
