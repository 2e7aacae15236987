// Who comes, and how a new player starts.
#include "game/protocol/commands/Login.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "sandbox/Game.h"

namespace Sandbox {
namespace {

constexpr size_t LONGEST_NAME = 10, LONGEST_ID = 100;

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

Player MakePlayer(const UserStartCommand& asked) {
  Player player;
  player.Name = asked.Name.value_or("");
  if (player.Name.empty()) throw Refused("user.empty");
  const auto isControl = [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; };
  if (Utf16::Length(player.Name) > LONGEST_NAME || std::ranges::any_of(player.Name, isControl)) {
    throw Refused("user.rangeInvalid");
  }
  player.Body = std::make_shared<BodyData>();
  player.Body->Color = asked.Body.Color;
  player.Body->Position = asked.Body.Position;
  player.Body->Part = asked.Body.Part;
  if (!player.Body->Color || !player.Body->Position || !player.Body->Part) throw Refused("vesk.user.noBody");
  player.Code = Secret(8);
  player.ZovivuriId = Secret(5);
  player.CreateTime = player.Stamina.Time = Now();
  return player;
}

/// The avatar as others see it in lists: one picture for each side that it can face.
void SaveThumbnail(const Game& game, const std::string& code, const std::string& side,
                   const std::optional<ImageText>& image) {
  if (!image) return;
  if (!image->Png.starts_with("\x89PNG")) throw Refused("badRequest");
  const std::string folder = game.DataFolder + "/upcontent/thumb/body/" + side;
  Files::Write(folder + "/" + code.substr(0, 2) + "/" + code.substr(2, 2) + "/" + code + ".png", image->Png);
}

/// "1999-1-31" in milliseconds since 1970.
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
  game.Add([](Guest&, const UserHeartbeatCommand&) {
    UserHeartbeatData reply;
    reply.Time = Now();
    return reply;
  });

  game.Add([&](Guest& guest, const UserLoginCommand& asked) {
    const auto account = game.FindAccount(asked.UserToken.value_or(""));
    const bool isKnown = account && account->Session == Fingerprint(asked.SessionID.value_or(""));
    if (!isKnown || asked.Code.value_or("") != account->Player) throw Refused("user.mismatch");
    game.LogIn(guest, *account);
    UserLoginData reply;
    reply.Server = "sandbox";
    return reply;
  });

  game.Add([&](Guest& guest, const UserTobuCheckCommand&) {
    if (guest.Account.empty()) throw Refused("area.lostUser");
    UserTobuCheckData reply;
    const auto player = game.Saved.Find<Player>(guest.Player);
    if (player) Fill(reply, *player);
    else reply.IsNew = reply.IsTutorial = true;
    return reply;
  });

  game.Add([&](Guest& guest, const UserStartCommand& asked) {
    Store::Change change(game.Saved);
    auto account = game.Saved.Find<Account>(guest.Account);
    if (!account) throw Refused("area.lostUser");
    if (!account->Player.empty()) throw Refused("request.invalid");  // has started before
    const Player player = MakePlayer(asked);
    SaveThumbnail(game, player.Code, "left", asked.ThumbnailL);
    SaveThumbnail(game, player.Code, "right", asked.ThumbnailR);
    account->Player = player.Code;
    game.Saved.Put(player.Code, player);
    const Garden garden = Garden::Of(player);
    game.Saved.Put(garden.AreaId, garden);
    game.Saved.Put(account->Id, *account);
    change.Keep();
    guest.Player = player.Code;
    UserStartData reply;
    Fill(reply, player);
    return reply;
  });

  game.Add([&](Guest& guest, const UserTokenUpdateCommand& asked) {
    const auto account = game.FindAccount(asked.UserToken.value_or(""));
    if (!account || account->Id != guest.Account) throw Refused("user.mismatch");
  });

  game.Add([](Player& player, const UserTutorialEndCommand&) { player.IsTutorial = false; });
  game.Add([](Player& player, const UserBirthUpdateCommand& asked) {
    player.BirthDate = ParseDate(asked.Date.value_or(""));
  });
  game.Add([](Player& player, const UserAdvertisingCommand& asked) {
    if (asked.Aaid.size() > LONGEST_ID) throw Refused("badRequest");
    player.AdvertisingId = asked.Aaid;
  });
  game.Add([](Player& player, const UserAdvertisingResetCommand&) { player.AdvertisingId.clear(); });

  game.Add([](const Player& player, const UserStaminaCheckCommand&) {
    UserStaminaUpdateData reply;
    reply.Stamina = std::make_shared<StaminaValueData>(player.StaminaNow());
    reply.StaminaInterval = Player::STAMINA_INTERVAL;
    return reply;
  });

  game.Add([](const Player& player, const UserInformationGetCommand&) {
    UserInformationGetData reply;
    reply.ZovivuriId = player.ZovivuriId;
    reply.BirthDate = double(player.BirthDate);
    reply.CreateTime = double(player.CreateTime);
    reply.Coin = std::make_shared<UserInformationCoinData>();
    reply.Coin->Balance = player.Coin;
    reply.TesselCoin = std::make_shared<UserInformationTesselCoinData>();
    reply.TesselCoin->Balance = player.Gems.PaidBalance + player.Gems.EarnedBalance + player.Gems.AdditionalBalance;
    reply.TesselCoin->Breakdown = std::make_shared<TesselCoinBreakdownData>(player.Gems);
    reply.Lune = std::make_shared<UserInformationLuneData>();
    for (auto& [code, quantity] : player.Items) {
      auto item = std::make_shared<UserInformationItemData>();
      item->Code = code;
      item->Quantity = quantity;
      reply.Item.push_back(std::move(item));
    }
    return reply;
  });
}

}  // namespace Sandbox
