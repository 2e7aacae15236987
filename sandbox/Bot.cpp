#include "sandbox/Bot.h"

#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Recipes.h"
#include "sandbox/Boards.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/Rewards.h"
#include "sandbox/WalkMap.h"
#include "sandbox/records/Board.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {
namespace {

struct AnswerRow {
  std::string User, Hears, Message;

  void Describe(auto& field) { FIELDS(field, User, Hears, Message); }
};
struct ReplyRows {
  std::vector<AnswerRow> Replies;

  void Describe(auto& field) { FIELDS(field, Replies); }
};

constexpr std::string_view TOWN = "pinotown";
constexpr double VISITOR_INTERVAL = 4;  // seconds from one invited visitor to the next

AreaUserActionCommand Action(const std::string& code) { return {.ActionCode = code}; }

}  // namespace

Bot::Bot(Game& game, const BotRow& row, const RoutineRow& routine, std::string host, size_t number)
    : BotClient(game, row.Code),
      _row(row),
      _routine(routine),
      _host(std::move(host)),
      _isInvited(!_host.empty()),
      _isVisiting(routine.When == "home" || routine.When == "invited"),
      _side(number % 4),
      _wait(double(number) * VISITOR_INTERVAL) {}

void Bot::Tick(double seconds) {
  if (_isVisiting && !_me.Area.empty() && !IsHome(_host)) GoHome();
  if (_routine.When == "visited") {
    MakeFriends(seconds);
    ReadBoards(seconds);
  }
  _wait -= seconds;
  while (_wait <= 0) {
    if (_plannedActs.empty()) Plan();
    const auto [act, pause] = std::move(_plannedActs.front());
    _plannedActs.pop_front();
    if (act) act();
    _wait += std::max(pause, 0.1);
  }
}

// ---- Pushes

void Bot::Send(std::string frame) {
  const size_t colon = frame.find(':');
  const std::string_view name = std::string_view(frame).substr(0, colon);
  if (name != "area.user.talk" && name != "area.user.action" && name != "area.user.kick") return;
  const JsonRef push = Json::Parse(frame.substr(colon + 1));
  const std::string_view sender = (*push)["code"].Text();
  if (name == "area.user.kick") {
    constexpr double OFFENDED = 600;
    if (sender != _row.Code) return;
    GoHome();
    _wait = OFFENDED;
    return;
  }
  const ConnectedClient* const other = _game.FindClient(sender);
  if (sender == _row.Code || !other || other->IsBot) return;
  if (name == "area.user.talk") {
    if (const std::string* const answer = AnswerTo((*push)["message"].Text())) Interrupt(Say(*answer));
  } else if (_isVisiting) {
    Interrupt({{[this, action = std::string((*push)["actionCode"].Text())] { Ask(Action(action)); }, 2}});
  }
}

void Bot::Interrupt(Acts acts) {
  constexpr size_t MAX = 20;  // limit, in case a player never stops talking to the bot
  if (_plannedActs.size() > MAX) return;
  _plannedActs.push_front({nullptr, std::max(_wait, 0.0)});
  _plannedActs.insert(_plannedActs.begin(), acts.begin(), acts.end());
  _wait = 1;
}

const std::string* Bot::AnswerTo(std::string_view line) {
  std::vector<const std::string*> others;
  for (const AnswerRow& row : ReadTables<ReplyRows>().Replies) {
    if (row.User != _row.Code) continue;
    if (row.Hears.empty()) others.push_back(&row.Message);
    else if (line.find(row.Hears) != line.npos) return &row.Message;
  }
  return others.empty() ? nullptr : others[_answers++ % others.size()];
}

Bot::Acts Bot::Say(const std::string& message) {
  return {{[this] { Ask(AreaUserTypingCommand{.IsTyping = true}); }, 2},
          {[this, message] {
             Ask(AreaUserTypingCommand{.IsTyping = false});
             Ask(AreaUserTalkCommand{.Message = message});
           },
           1.5}};
}

// ---- Places

bool Bot::IsHome(std::string_view player) {
  const ConnectedClient* const client = _game.FindClient(player);
  return client && client->Area == GardenCodeOf(player);
}

std::string Bot::FindHost() {
  for (const ConnectedClient* client : _game.Players()) {
    if (client->Area != GardenCodeOf(client->Player)) continue;
    Transaction transaction(_game, _me);
    if (!transaction.Read<Player>(client->Player).IsTutorial && Relation(transaction, client->Player).CanVisit()) {
      return client->Player;
    }
  }
  return {};
}

void Bot::GoHome() {
  _game.TakeOut(_me);
  _plannedActs.clear();
  _step = 0;
}

void Bot::Enter(const std::string& area) {
  if (_me.Area == area || _game.ClientsIn(area).size() >= Game::MAX_GUESTS) return;
  Ask(AreaEnterCommand{.Code = area});
}

bool Bot::IsPlayerNearby() {
  return std::ranges::any_of(_game.ClientsIn(_me.Area), [](const ConnectedClient* client) { return !client->IsBot; });
}

void Bot::MakeFriends(double seconds) {
  constexpr int64_t FIRST_STEPS = 10 * MINUTE;  // older players may have refused a request already
  if ((_untilRequest -= seconds) > 0) return;
  _untilRequest = 1;
  Transaction transaction(_game, _me);
  for (const ConnectedClient* client : _game.Players()) {
    const Player& player = transaction.Read<Player>(client->Player);
    const Relation relation(transaction, player.Code);
    const bool isStranger = !relation.IsFriend && !relation.IsAsked && !relation.IsAsking;
    const bool isNew = !player.IsTutorial && transaction.Now - player.FreeSince(transaction.Now) < FIRST_STEPS;
    if (!isStranger || !isNew || !relation.IsAllowRequest || relation.IsBlockedEitherWay()) continue;
    if (_requestedFriends.insert(player.Code).second) return Ask(FriendRequestCommand{.Code = player.Code});
  }
}

void Bot::ReadBoards(double seconds) {
  constexpr double PAUSE = 3;
  if ((_untilReading -= seconds) > 0) return;
  _untilReading = PAUSE;
  const std::vector<ConnectedClient*> players = _game.Players();
  if (players.empty()) return;
  Transaction transaction(_game, _me);
  const Player& player = transaction.Read<Player>(players[_readers++ % players.size()]->Player);
  const std::string theirs = GardenCodeOf(player.Code), own = GardenCodeOf(_row.Code);
  if (player.IsTutorial || Relation(transaction, player.Code).IsBlockedEitherWay()) return;
  const bool isWelcome =
      CanRead(transaction, player.Code) && transaction.Read<Board>(theirs).Write == Audience::Everyone;
  // On a used board, the player may have deleted the bot's first letter, so it isn't written again.
  const bool isUntouched = transaction.Read<Board>(theirs).Last == 0;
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

void Bot::Write(const std::string& topic, std::string_view occasion, const std::string& replyTo) {
  std::vector<const std::string*> letters;
  for (const LetterRow& row : ReadTables<LetterRows>().Answers) {
    if (row.User == _row.Code && row.When == occasion) letters.push_back(&row.Message);
  }
  if (letters.empty()) return;
  BbsPostCreateCommand letter{.TopicId = topic, .Body = *letters[_letters++ % letters.size()]};
  if (!replyTo.empty()) letter.ReplyTo = replyTo;
  Ask(letter);
}

// ---- Routine

void Bot::Plan() {
  if (_step == 0) {
    if (_isVisiting) {
      if (!_isInvited) _host = FindHost();
      if (_host.empty()) return void(_plannedActs.push_back({nullptr, 1}));
    } else {
      Enter(_routine.When == "town" ? std::string(TOWN) : GardenCodeOf(_row.Code));
      if (!IsPlayerNearby()) return void(_plannedActs.push_back({nullptr, 0.5}));
    }
  }
  const StepRow& step = _routine.Steps[_step];
  _step = (_step + 1) % _routine.Steps.size();
  if (step.Do == "wait") _plannedActs.push_back({nullptr, _isInvited && _me.Area.empty() ? 0 : step.Seconds});
  else if (step.Do == "say") std::ranges::copy(Say(step.Message), std::back_inserter(_plannedActs));
  else _plannedActs.push_back({[this, &step] { Do(step); }, 1});
}

void Bot::Do(const StepRow& step) {
  if (step.Do == "enter") {
    Enter(GardenCodeOf(_host));
    if (_me.Area.empty()) GoHome();
  } else if (step.Do == "leave") {
    _game.TakeOut(_me);
  } else if (step.Do == "act") {
    Ask(Action(step.Action));
  } else if (step.Do == "join") {
    Join();
  } else if (step.Do == "walk") {
    Walk(Coordinate::From(step.Cell), false);
  } else if (step.Do == "sit") {
    if (!Walk(_me.Cell.value_or(Coordinate()), true)) SkipNextLine();
  } else if (step.Do == "help" || step.Do == "harvest") {
    if (!Tend(step.Do == "help", size_t(step.Count))) SkipNextLine();
  } else if (step.Do == "make") {
    if (!Make(step.Code)) SkipNextLine();
  } else if (step.Do == "wear") {
    Busy("Dressup", [this, &step] { Wear(step.Code); });
  } else if (step.Do == "save") {
    MovePiece(step.Code, Coordinate::From(step.Cell));
  }
}

void Bot::SkipNextLine() {
  const auto& steps = _routine.Steps;
  const auto line =
      std::find_if(steps.begin() + ptrdiff_t(_step), steps.end(), [](const StepRow& step) { return step.Do == "say"; });
  if (line != steps.end()) _step = size_t(line - steps.begin() + 1) % steps.size();
}

void Bot::Join() {
  const ConnectedClient* const host = _game.FindClient(_host);
  if (!host || host->Area != _me.Area) return;
  constexpr Coordinate SIDES[]{{2, -2, 0}, {-2, 2, 0}, {3, 0, 0}, {0, 3, 0}};
  const Coordinate place = host->Cell.value_or(EntryOf(_me.Area)), side = SIDES[_side];
  Walk({place.X + side.X, place.Y + side.Y, place.Z}, false);
}

Coordinate Bot::EntryOf(const std::string& area) {
  Transaction transaction(_game, _me);
  const auto entry = DescribeArea(transaction, area)->Position;
  return {entry->X, entry->Y, entry->Z};
}

bool Bot::Walk(Coordinate wanted, bool toSeat) {
  if (_me.Area.empty()) return false;
  Transaction transaction(_game, _me);
  const auto area = DescribeArea(transaction, _me.Area);
  WalkMap ground(*area);
  const Coordinate entry(area->Position->X, area->Position->Y, area->Position->Z);
  for (const ConnectedClient* const other : _game.ClientsIn(_me.Area)) {
    if (other != &_me) ground.Take(other->Cell.value_or(entry));
  }
  const Coordinate from = _me.Cell.value_or(entry);
  const auto goal = ground.Nearest(from, wanted, toSeat);
  if (!goal) return false;
  constexpr double SECONDS_A_CELL = 0.25;
  const double walkTime = SECONDS_A_CELL * (std::abs(goal->At.X - from.X) + std::abs(goal->At.Y - from.Y));
  Ask(AreaUserMoveCommand{.X = goal->At.X, .Y = goal->At.Y, .Z = goal->At.Z});
  const auto arrive = [this, goal] {
    Ask(AreaUserMoveEndCommand{
        .X = goal->At.X, .Y = goal->At.Y, .Z = goal->At.Z, .Direction = int(goal->Direction), .ActionCode = ""});
  };
  _plannedActs.push_front({arrive, 0.5});
  _plannedActs.push_front({nullptr, walkTime});
  return true;
}

bool Bot::Tend(bool isHelp, size_t count) {
  Transaction transaction(_game, _me);
  const std::string_view owner = OwnerOf(_me.Area);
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

void Bot::Busy(const char* state, std::function<void()> act) {
  constexpr double CHOOSING = 3;
  if (_me.Area.empty()) return act();
  Ask(AreaUserStateCommand{.State = state});
  _plannedActs.push_front({[this, act = std::move(act)] {
                             Ask(AreaUserStateCommand{.State = "Normal"});
                             act();
                           },
                           1});
  _plannedActs.push_front({nullptr, CHOOSING});
}

bool Bot::Make(const std::string& code) {
  constexpr double COOKING = 6;
  const RecipeRow* const dish = Tables::Find(Tables::Get().Recipes, code);
  const std::string owner(OwnerOf(_me.Area));
  if (!dish || owner.empty()) return false;
  Transaction transaction(_game, _me);
  const auto& pieces = transaction.Read<Garden>(owner).Pieces;
  const auto kitchen = std::ranges::find_if(
      pieces, [](auto& entry) { return entry.second.Code.starts_with("furniture_production_kitchen"); });
  if (kitchen == pieces.end()) return false;
  const Coordinate at = Coordinate::From(kitchen->first);
  for (auto& [thing, count] : dish->Needs) Give(transaction, thing, count);
  transaction.Commit();
  const auto cook = [this, code, at] {
    const Coordinate me = _me.Cell.value_or(at);
    Ask(RecipeMakeCommand{.X = at.X, .Y = at.Y, .Z = at.Z, .UserX = me.X, .UserY = me.Y, .Recipe = code, .Num = 1});
  };
  _plannedActs.push_front({cook, COOKING});
  Walk(at, false);
  return true;
}

void Bot::Wear(const std::string& code) {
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

void Bot::MovePiece(const std::string& code, Coordinate to) {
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

}  // namespace Sandbox
