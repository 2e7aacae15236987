// Commands for logging in and for starting a new game.
#include "game/protocol/commands/Login.h"

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "sandbox/News.h"
#include "sandbox/Pictures.h"
#include "sandbox/Residents.h"
#include "sandbox/Rewards.h"
#include "sandbox/Shops.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr size_t MAX_FIRST_NAME_LENGTH = 10, MAX_ID_LENGTH = 100;

void Fill(UserTobuCheckData& reply, const Player& player) {
  reply.Name = player.Name;
  reply.Code = player.Code;
  reply.ZovivuriId = player.ZovivuriId;
  reply.Type = "tessel";
  reply.Body = player.Body;
  reply.IsTutorial = player.IsTutorial;
  reply.Skinset = player.Skinset;
  reply.Roles = player.Roles;
}

Player MakePlayer(const UserStartCommand& command, int64_t now) {
  Player player;
  player.Name = CheckText(command.Name, MAX_FIRST_NAME_LENGTH);
  player.Body = std::make_shared<BodyData>();
  player.Body->Color = command.Body.Color;
  player.Body->Position = command.Body.Position;
  player.Body->Part = command.Body.Part;
  CheckLook(*player.Body);
  // Clothes of the looks that the start screen offers.
  player.Body->Item = {"cloth_other_top-_-1908_standard", "cloth_body_standard-overall_bg_1711",
                       "cloth_foot_standard-boots_kh_1711", "cloth_other_standard-scarf_kh_1711"};
  player.Code = RandomSecret(8);
  player.ZovivuriId = RandomSecret(5);
  player.CreateTime = now;
  player.Animal = Tables::Get().NewPlayer.Animal;
  player.Title = Tables::Get().NewPlayer.Title;
  player.Description = Tables::Get().NewPlayer.Description;
  return player;
}

/// Converts a date such as "1999-1-31" into milliseconds since 1970.
int64_t ParseDate(const std::string& text) {
  const auto pieces = Strings::Split(text, '-');
  std::vector<int> numbers;
  for (const auto piece : pieces) numbers.push_back(ParseNumber<int>(piece).value_or(0));
  numbers.resize(3);
  using namespace std::chrono;
  const year_month_day date{year(numbers[0]), month(unsigned(numbers[1])), day(unsigned(numbers[2]))};
  if (pieces.size() != 3 || numbers[0] < 1900 || !date.ok() || sys_days(date) > floor<days>(system_clock::now())) {
    throw Refused("badRequest");
  }
  return milliseconds(sys_days(date).time_since_epoch()).count();
}

}  // namespace

COMMANDS(Login) {
  game.Add([&](ConnectedClient&, const UserHeartbeatCommand&) {
    UserHeartbeatData reply;
    reply.Time = game.Now();
    return reply;
  });

  game.Add([&](ConnectedClient& client, const UserLoginCommand& command) {
    const auto account = game.FindAccount(command.UserToken.value_or(""));
    const bool isKnown = account && account->Session == Fingerprint(command.SessionID.value_or(""));
    if (!isKnown || command.Code.value_or("") != account->Player) throw Refused("user.mismatch");
    game.LogIn(client, *account);
    if (!client.Player.empty()) {
      Transaction transaction(game, client);
      ReplaceMissing(transaction, transaction.Read<Player>());
      GiveLoginRewards(transaction);
      constexpr const char *OLDER = "zamu", *BELONGINGS = "belongings";
      if (account->IsZamu && !IsBadgeSeen(transaction, OLDER, BELONGINGS)) {
        MarkBadgeSeen(transaction, OLDER, BELONGINGS);
        ImportOldAccount(transaction);
      }
      transaction.Commit();
      PushOpenChoice(transaction);
      game.State.LastPlayer = client.Player;
      game.SaveWorld();
      game.PushMaintenance(client.Player);
    }
    UserLoginData reply;
    reply.Server = "sandbox";
    return reply;
  });

  game.Add([&](ConnectedClient& client, const UserTobuCheckCommand&) {
    if (client.Account.empty()) throw Refused("area.lostUser");
    UserTobuCheckData reply;
    const auto player = game.Saved.Find<Player>(client.Player);
    if (player) Fill(reply, *player);
    else reply.IsNew = reply.IsTutorial = true;
    const auto account = game.Saved.Find<Account>(client.Account);
    reply.UsedPc = account && account->IsZamu;
    if (reply.UsedPc) reply.ZamuId = "zamu-" + client.Account.substr(0, 6);
    return reply;
  });

  game.Add([&](ConnectedClient& client, const UserStartCommand& command) {
    auto account = game.Saved.Find<Account>(client.Account);
    if (!account) throw Refused("area.lostUser");
    if (game.Saved.Has<Player>(account->Player)) throw Refused("request.invalid");  // the player exists already
    Player player = MakePlayer(command, game.Now());
    const bool isBack = !account->Player.empty();  // the account had a player whose record was damaged
    if (isBack) player.Code = account->Player;
    SavePictures(game, player.Code, command.ThumbnailL, command.ThumbnailR);
    ConnectedClient newcomer = client;
    newcomer.Player = player.Code;
    Transaction transaction(game, newcomer);
    if (isBack) {
      ReplaceMissing(transaction, player);
    } else {
      CreateGarden(transaction, player, Tables::Get().NewPlayer.Garden);
      Give(transaction, Tables::Get().NewPlayer.Gives);
      IntroduceBots(transaction);
    }
    GiveLoginRewards(transaction);
    if (!isBack) transaction.Change<Diary>().NewThings.clear();
    transaction.Change<Account>(account->Id).Player = player.Code;
    transaction.Commit();
    client.Player = game.State.LastPlayer = player.Code;
    UserStartData reply;
    Fill(reply, player);
    return reply;
  });

  game.Add([&](ConnectedClient& client, const UserTokenUpdateCommand& command) {
    const auto account = game.FindAccount(command.UserToken.value_or(""));
    if (!account || account->Id != client.Account) throw Refused("user.mismatch");
  });

  game.Add([](Transaction& transaction, const UserTutorialEndCommand&) {
    Player& player = transaction.Change<Player>();
    if (std::exchange(player.IsTutorial, false)) player.TutorialEnd = transaction.Now;
  });
  game.Add([](Player& player, const UserBirthUpdateCommand& command) {
    player.BirthDate = ParseDate(command.Date.value_or(""));
  });
  game.Add([](Player& player, const UserAdvertisingCommand& command) {
    if (command.Aaid.size() > MAX_ID_LENGTH) throw Refused("badRequest");
    player.AdvertisingId = command.Aaid;
  });
  game.Add([](Player& player, const UserAdvertisingResetCommand&) { player.AdvertisingId.clear(); });

  game.Add([](Transaction& transaction, const UserStaminaCheckCommand&) {
    ShowStamina(transaction, "check");
    return *transaction.Lists.UserStaminaUpdate.front();
  });

  game.Add([](Transaction& transaction, const UserInformationGetCommand&) {
    const Player& player = transaction.Read<Player>();
    const Purse& purse = transaction.Read<Purse>();
    UserInformationGetData reply;
    reply.ZovivuriId = player.ZovivuriId;
    reply.BirthDate = double(player.BirthDate);
    reply.CreateTime = double(player.CreateTime);
    reply.Coin = std::make_shared<UserInformationCoinData>();
    reply.Coin->Balance = purse.Coin;
    reply.TesselCoin = std::make_shared<UserInformationTesselCoinData>();
    reply.TesselCoin->Balance = purse.GemBalance();
    reply.TesselCoin->Breakdown = std::make_shared<TesselCoinBreakdownData>(purse.Gems);
    reply.Lune = purse.ShowRunes<UserInformationLuneData>(transaction.Now);
    OrderedMap<int32_t> items{
        {"material_timesand_normal",
         0}};  // must be listed even if the player has none, since clients keep the old count of missing items
    for (const Bag::Stack& stack : transaction.Read<Bag>().Stacks) {
      if (!stack.IsExpired(transaction.Now)) items[stack.Code] += stack.Count;
    }
    for (auto& [code, count] : items) {
      reply.Item.push_back(std::make_shared<UserInformationItemData>());
      reply.Item.back()->Code = code;
      reply.Item.back()->Quantity = count;
    }
    return reply;
  });
}

}  // namespace Sandbox
