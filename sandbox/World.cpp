// Changes to the world for trying things out: POST /world and --stage.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "game/protocol/commands/Login.h"
#include "sandbox/Bots.h"
#include "sandbox/Events.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Residents.h"
#include "sandbox/Rewards.h"
#include "sandbox/Shops.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

/// Parses a duration such as "90s", "5m", "2h" or "1d".
int64_t ParseSpan(std::string_view text) {
  constexpr std::pair<char, int64_t> UNITS[] = {{'s', SECOND}, {'m', MINUTE}, {'h', HOUR}, {'d', DAY}};
  const auto unit = std::ranges::find(UNITS, text.empty() ? ' ' : text.back(), &std::pair<char, int64_t>::first);
  const auto number = ParseNumber<int32_t>(text.substr(0, text.size() - !text.empty()));
  if (unit == std::end(UNITS) || !number || *number < 0) throw JsonError("a time to skip is 90s, 5m, 2h or 1d");
  return *number * unit->second;
}

/// Returns the time from now until this time of day in Japan, such as "04:58".
int64_t Until(std::string_view text, int64_t now) {
  const auto parts = Strings::Split(text, ':');
  const auto hour = ParseNumber<int32_t>(parts.front()), minute = ParseNumber<int32_t>(parts.back());
  if (parts.size() != 2 || !hour || !minute || *hour < 0 || *hour > 23 || *minute < 0 || *minute > 59) {
    throw JsonError("a clock says 04:58");
  }
  const int64_t today = (now + 9 * HOUR) % DAY;
  return (*hour * HOUR + *minute * MINUTE - today + DAY) % DAY;
}

/// Gives the player one of everything, a lot of money, and friends.
void GiveAll(Transaction& transaction) {
  constexpr int32_t MONEY = 9999, MANY = 20, LEVEL = 11, MISSING_EXP = 5;
  const Tables& tables = Tables::Get();
  Purse& purse = transaction.Change<Purse>();
  purse.Coin = MONEY;
  purse.Gems = {};
  purse.Gems.EarnedBalance = MONEY;
  purse.RuneLots.clear();
  purse.AddRunes(2, transaction.Now, 0);
  purse.AddRunes(MONEY - 2, transaction.Now);
  purse.Exp = Purse::ExpFor(LEVEL) - MISSING_EXP;
  purse.Stamina = purse.MaxStamina();
  for (const FurnitureRow& row : tables.Furniture) {
    if (!row.Hidden && !row.Name.empty()) Give(transaction, row.Code, 1);
  }
  for (const FurnitureRow& row : tables.Scenery) Give(transaction, row.Code, 1);
  Give(transaction, "furniture_otherportal_garden", 1);
  for (const ThingRow& row : tables.Soils) Give(transaction, row.Code, MANY);
  for (const ThingRow& row : tables.Clothes) Give(transaction, row.Code, 1);
  for (const ItemRow& row : tables.Items) Give(transaction, row.Code, MANY);
  Player& player = transaction.Change<Player>();
  player.HasAnimals = true;
  player.Skinsets.clear();
  for (const ThingRow& row : tables.Frames) player.Skinsets.push_back(row.Code);

  constexpr size_t FRIENDS = 25;
  Relationships& circle = transaction.Change<Relationships>();
  for (const BotRow& row : tables.Players) {
    if (circle.Friends.size() == FRIENDS) break;
    if (row.BlocksYou || row.AsksYou) continue;
    circle.Friends[row.Code] = circle.Favorites[row.Code] = transaction.Now;
    circle.HelpedBy[row.Code] = {3, transaction.Now};
    transaction.Change<Relationships>(row.Code).Friends[transaction.Code] = transaction.Now;
  }
}

void Stage(Transaction& transaction, std::string_view stage) {
  if (stage != "new" && stage != "garden" && stage != "all") throw JsonError("there is no stage " + std::string(stage));
  transaction.Change<Player>().IsTutorial = stage == "new";
  if (stage == "all") GiveAll(transaction);
}

}  // namespace

void Game::CreatePlayer(const Account& account, std::string_view stage) {
  const BodyData& look = *Tables::Get().Looks.front().Body;
  UserStartCommand start;
  start.Name = "かぶこ";
  start.Body = {look.Color, look.Position, look.Part};
  ConnectedClient client;
  client.Account = account.Id;
  JsonWriter reply;
  reply.BeginMap();
  _commands.at(std::string(UserStartCommand::CommandName)).Execute(client, *Json::Parse(ToJson(start)), reply);
  reply.EndMap();
  Transaction transaction(*this, client);
  Stage(transaction, stage);
  const auto allow = [](std::string_view, bool& message) { message = true; };  // clients do this after the tutorial
  transaction.Change<Preferences>().Messages.Describe(allow);
  transaction.Commit();
}

/// Completes the requested quest, so that the reply to the player's next command reports it.
bool Game::ClearOnDemand(Transaction& transaction) {
  if (transaction.Code != State.LastPlayer || !transaction.Client.ExpectsReply) return false;
  const QuestRow& quest = *Tables::Find(Tables::Get().Quests, State.QuestToClear);
  for (const QuestRow* const step : SeriesOfQuest(quest)) {
    if (step == &quest) break;
    Progress::Quest state = StateOf(transaction, *step);
    state.Runs = 1;
    state.Cleared = transaction.Now;
    transaction.Change<Progress>().Quests[step->Code] = state;
  }
  ClearQuest(transaction, quest);
  return true;
}

void Game::PushMaintenance(std::string_view player) {
  const int64_t left = State.MaintenanceStart - Now();
  if (left <= 0) return;
  MaintenanceUpdateData news;
  news.Id = "maintenance";
  news.Title = "メンテナンスの おしらせ";
  news.Left = left;
  news.Term = TermFrom(State.MaintenanceStart, 0);
  Push("maintenance.update", ToJson(news), player);
}

bool Game::ChangeWorld(const Json& changes) {
  bool isNewWorld = false;
  const auto changeLastPlayer = [&](auto act) {
    if (!Saved.Has<Player>(State.LastPlayer)) throw JsonError("nobody has logged in yet");
    ConnectedClient offline;
    ConnectedClient* const client = FindClient(State.LastPlayer);
    offline.Player = State.LastPlayer;
    Transaction transaction(*this, client ? *client : offline);
    act(transaction);
    transaction.Commit();
  };
  constexpr double MAX_LENGTH = 100'000;
  constexpr int64_t MAX = 9999;
  const auto length = int64_t(std::clamp(changes["minutes"].Number(2), 0., MAX_LENGTH) * double(MINUTE));
  const int64_t count = changes["count"].Integer(1);
  if (count < 1 || count > MAX) throw JsonError("a count goes from 1 to " + std::to_string(MAX));

  for (auto& [key, value] : changes.Map()) {
    if (key == "skip" || key == "clock") {
      State.Skipped += key == "skip" ? ParseSpan(value.Text()) : Until(value.Text(), Now());
      isNewWorld = true;
    } else if (key == "stage") {
      changeLastPlayer([&](Transaction& transaction) { Stage(transaction, value.Text()); });
      isNewWorld = true;
    } else if (key == "give") {
      if (!Tables::Get().Find(value.Text())) throw JsonError("there is no " + std::string(value.Text()));
      changeLastPlayer([&](Transaction& transaction) { Give(transaction, value.Text(), int32_t(count)); });
    } else if (key == "event") {
      const std::string_view event = value.Text();
      if (event == "boost") {
        State.BoostEventEnd = Now() + length;
        Push("abundance.event", ToJson(LongerBoosts(*this)));
      } else if (event == "double") {
        State.DoubleStart = Now();
        State.DoubleEnd = State.DoubleStart + length;
        Push("abundance.eventMagnification", ToJson(DoubleHarvest(*this)));
      } else if (event == "gift") {
        changeLastPlayer([](Transaction& transaction) {
          transaction.Change<Diary>().Presents.push_back(transaction.Now);
          transaction.PushTo(transaction.Code, "information.news", *BuildNewsPush(transaction));
        });
      } else if (event == "moved") {
        changeLastPlayer(ImportOldAccount);
      } else if (event == "wagon") {
        ++State.Visits;
        State.WagonStart = Now();
        State.WagonEnd = Now() + length;
        SpotShopActivateData news;
        news.Shop = WAGON;
        Push("shop.spot.activate", ToJson(news));
      } else if (event == "sale") {
        ++State.Sales;
        State.SaleStart = Now();
        State.SaleEnd = Now() + length;
      } else if (event == "offer") {
        State.OfferEnd = Now() + length;
        PushGachaOffer(*this, "gacha_hello");
      } else if (event == "fishing") {
        State.BumperStart = Now();
        State.BumperEnd = Now() + length;
        Push("fishing.abundance.event", "{}");
        PushAt(State.BumperEnd, "fishing.abundance.event", "{}", {});
      } else if (event == "board") {
        State.BoardEnd = Now() + length;
      } else if (event == "maintenance") {
        State.MaintenanceStart = Now() + length;
        PushMaintenance();
      } else {
        throw JsonError("there is no event " + std::string(event));
      }
    } else if (key == "clear") {
      if (!Tables::Find(Tables::Get().Quests, value.Text())) throw JsonError("there is no such quest");
      State.QuestToClear = value.Text();
    } else if (key == "fair" || key == "ranking") {
      const auto known = key == "fair" ? std::vector{"", "notice", "start", "join", "end"}
                                       : std::vector{"", "running", "aggregate", "result", "expired", "calendar"};
      if (std::ranges::find(known, value.Text()) == known.end()) throw JsonError("it is never in that state");
      (key == "fair" ? State.Fair : State.Ranking) = value.Text();
      Push("call.request", R"({"command":"information.get"})");
    } else if (key == "visitors") {
      _bots->Visit(State.LastPlayer, size_t(std::clamp<int64_t>(value.Integer(), 0, MAX_GUESTS - 1)));
    } else if (key != "count" && key != "minutes") {
      throw JsonError("the world has no " + std::string(key));
    }
  }
  SaveWorld();
  return isNewWorld;
}

}  // namespace Sandbox
