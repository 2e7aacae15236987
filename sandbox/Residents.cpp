#include "sandbox/Residents.h"

#include <unicode/uchar.h>

#include <unordered_map>

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "sandbox/Rewards.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {

namespace {

Purse FirstPurse(int64_t now, int32_t level) {
  const NewPlayerRow& first = Tables::Get().NewPlayer;
  Purse purse;
  purse.Coin = first.Zoru;
  purse.Gems.EarnedBalance = first.Gems;
  purse.AddRunes(first.Runes, now);
  purse.RuneParts = first.RuneParts;
  purse.Exp = Purse::ExpFor(level);
  purse.Stamina = purse.MaxStamina();
  purse.StaminaTime = now;
  return purse;
}

std::vector<Coordinate> CellsOf(const std::string& cell, const Garden::Piece& piece) {
  const Coordinate at = Coordinate::From(cell);
  const FurnitureRow* const row = Tables::Get().FindFurniture(piece.Code);
  if (!row) return {at};
  const auto cells = row->Cells(at, piece.Direction);
  return {cells.begin(), cells.end()};
}

/// Removes overlaps between furniture and soils after one of the two records was recreated: the new one makes room. The
/// entrance always stays, since nobody could enter without it.
void Share(Garden& land, GardenSoils& field, bool isFieldNew) {
  std::unordered_map<Coordinate, std::string> soils;
  for (auto& [cell, soil] : field.Soils) soils[Coordinate::From(cell)] = cell;
  for (auto& [cell, piece] : std::vector(land.Pieces.begin(), land.Pieces.end())) {
    for (const Coordinate& part : CellsOf(cell, piece)) {
      const auto soil = soils.find(part);
      if (soil == soils.end()) continue;
      if (isFieldNew || piece.Code == Garden::PORTAL) field.Soils.Remove(soil->second);
      else land.Pieces.Remove(cell);
    }
  }
}

/// Adds everything that is placed in the garden to the player's belongings.
void Own(Stock& stock, const Garden& land, const GardenSoils& field, int64_t now) {
  OrderedMap<int32_t> needed{{land.Sky, 1}, {land.Background, 1}, {land.Foreground, 1}, {land.Foundation, 1}};
  for (auto& [cell, piece] : land.Pieces) ++needed[piece.Code];
  for (auto& [cell, soil] : field.Soils) ++needed[soil->Code];
  for (auto& [code, count] : needed) {
    const int32_t lacks = count - stock.AtHand(code);
    if (lacks > 0) stock.Add(code, lacks, now);
  }
}

}  // namespace

void CreateGarden(Transaction& transaction, const Player& player, std::string_view garden, int32_t level) {
  const PlaceRow& layout = *Tables::Find(Tables::Get().Gardens, garden);
  transaction.Reset<Player>(player.Code) = player;
  transaction.Reset<Purse>(player.Code) = FirstPurse(transaction.Now, level);
  const Garden& land = transaction.Reset<Garden>(player.Code) = Garden(layout);
  const GardenSoils& field = transaction.Reset<GardenSoils>(player.Code) =
      GardenSoils(layout, transaction.Now, transaction.World.SpeedFactor);
  Own(transaction.Reset<Stock>(player.Code), land, field, transaction.Now);
}

void ReplaceMissing(Transaction& transaction, const Player& player) {
  const std::string& code = player.Code;
  if (!transaction.Has<Player>(code)) transaction.Reset<Player>(code) = player;
  if (!transaction.Has<Purse>(code)) transaction.Reset<Purse>(code) = FirstPurse(transaction.Now, 1);
  const bool hasLand = transaction.Has<Garden>(code), hasField = transaction.Has<GardenSoils>(code);
  if (hasLand && hasField && transaction.Has<Stock>(code)) return;
  const PlaceRow& layout = *Tables::Find(Tables::Get().Gardens, Tables::Get().NewPlayer.Garden);
  if (!hasLand) transaction.Reset<Garden>(code) = Garden(layout);
  if (!hasField)
    transaction.Reset<GardenSoils>(code) = GardenSoils(layout, transaction.Now, transaction.World.SpeedFactor);
  Share(transaction.Change<Garden>(code), transaction.Change<GardenSoils>(code), !hasField);
  Own(transaction.Change<Stock>(code), transaction.Read<Garden>(code), transaction.Read<GardenSoils>(code),
      transaction.Now);
}

void ImportOldAccount(Transaction& transaction) {
  PcMigrateCompleteData news;
  news.Coin = 500;
  news.Item = std::make_shared<PcMigrateCompleteItemData>();
  for (const auto& drop : Give(transaction, Tables::Get().Moved)) {
    news.Item->Total += drop->Value;
    news.Item->List.push_back(std::make_shared<PcMigrateCompleteItemDetailData>());
    news.Item->List.back()->Name = drop->Name;
    news.Item->List.back()->Quantity = drop->Value;
  }
  Give(transaction, "coin", int32_t(news.Coin));
  transaction.PushTo(transaction.Code, "pcmigrate.complete", news);
}

void IntroduceBots(Transaction& transaction) {
  for (const BotRow& row : Tables::Get().Players) {
    if (row.BlocksYou) transaction.Change<Relationships>(row.Code).Blocked[transaction.Code] = transaction.Now;
    if (!row.AsksYou) continue;
    transaction.Change<Relationships>().AskedBy[row.Code] = transaction.Now;
    transaction.Change<Relationships>(row.Code).Asked[transaction.Code] = transaction.Now;
  }
}

GardenSoils GenerateSoils(Transaction& transaction, const BotRow& owner) {
  GardenSoils field(*Tables::Find(Tables::Get().Gardens, owner.Garden), transaction.Now, transaction.World.SpeedFactor);
  const GardenSoils& old = transaction.Read<GardenSoils>(owner.Code);
  for (auto& [cell, soil] : field.Soils) {
    const PlantData* const before = old.PlantAt(cell);
    if (soil->Plant && before) soil->Plant->Help = before->Help;
  }
  return field;
}

// ---- avatars

void DescribeAvatar(Transaction& transaction, AvatarData& avatar, std::string_view code) {
  const Player& player = transaction.Read<Player>(code);
  avatar.Code = player.Code;
  avatar.Name = player.Name;
  avatar.ZovivuriId = player.ZovivuriId;
  avatar.Body = player.Body;
  avatar.SkinSet = player.Skinset;
  if (code != transaction.Code) avatar.Reaction = GreetingsOf(transaction, code);  // only others see these phrases
  avatar.Setting = std::make_shared<AreaOwnerSettingUpdateData>();
  avatar.Setting->Chat = transaction.Read<Preferences>(code).Chat.Chat;
}

std::shared_ptr<AreaAvatarData> Portray(Transaction& transaction, const ConnectedClient& client) {
  auto avatar = std::make_shared<AreaAvatarData>();
  DescribeAvatar(transaction, *avatar, client.Player);
  if (client.Cell) {
    avatar->X = client.Cell->X;
    avatar->Y = client.Cell->Y;
    avatar->Z = client.Cell->Z;
  }
  avatar->Direction = client.Direction;
  avatar->State = client.State;
  return avatar;
}

void CheckLook(const BodyData& body) {
  constexpr int32_t MAX = 200, FARTHEST = 50;
  if (!body.Part || !body.Color || !body.Position) throw Refused("vesk.user.noBody");
  const auto number = [](std::string_view, int32_t value) {
    if (value < -1 || value > MAX) throw Refused("badRequest");
  };
  const auto distance = [](std::string_view, int32_t value) {
    if (std::abs(int64_t(value)) > FARTHEST) throw Refused("badRequest");
  };
  body.Part->Describe(number);
  body.Color->Describe(number);
  body.Position->Describe(distance);
}

// ---- relations

std::string RequirePlayerCode(const std::optional<std::string>& code) {
  if (!code || code->empty()) throw Refused(std::string(Player::MISSING));
  return *code;
}

bool IsInAudience(Audience audience, bool isFriend) {
  return audience == Audience::Everyone || (audience == Audience::Friends && isFriend);
}

Relation::Relation(Transaction& transaction, std::string_view other) {
  const Relationships& mine = transaction.Read<Relationships>();
  IsFriend = mine.Friends.Has(other);
  IsFavorite = mine.Favorites.Has(other);
  IsAsked = mine.Asked.Has(other);
  IsAsking = mine.AskedBy.Has(other);
  IsBlocking = mine.Blocked.Has(other);
  IsBlocked = transaction.Read<Relationships>(other).Blocked.Has(transaction.Code);
  const UserSettingGetData& allowed = transaction.Read<Preferences>(other).Garden;
  IsAllowLand = other == transaction.Code || IsInAudience(allowed.Land, IsFriend);
  IsAllowFavorite = allowed.Favorite;
  IsAllowRequest = allowed.FriendRequest;
}

void PushBadgeCheck(Transaction& transaction, std::string_view player) {
  transaction.PushJsonTo(player, "fishing.abundance.event", "{}");
}

// ---- texts

bool HasBadWord(std::string_view text) { return text.find("かぶどろぼう") != text.npos; }

std::string CheckText(std::optional<std::string> asked, size_t most, const char* badWord) {
  const std::string text = asked.value_or("");
  if (Unicode::IsBlank(text)) throw Refused("notEntered");
  constexpr UChar32 JOINER = 0x200D;
  for (size_t at = 0; at < text.size();) {
    const auto sign = UChar32(Utf8::Next(text, at));
    // Characters that change the writing direction would also affect the texts around this one.
    if (u_iscntrl(sign) && sign != JOINER) throw Refused("user.rangeInvalid");
  }
  if (Unicode::GraphemeCount(text) > most) throw Refused("user.rangeInvalid");
  if (HasBadWord(text)) throw Refused(badWord);
  return text;
}

std::string CheckLines(const std::string& text, size_t most, const char* badWord) {
  CheckText(Strings::Replace(text, "\n", " "), most, badWord);
  return text;
}

}  // namespace Sandbox
