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
  purse.Stamina = purse.MostStamina();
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

/// One of the two is new and makes room, but for the entrance, without which nobody could come in.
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

/// All that stands in the garden is the player's own.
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

void MoveIn(Transaction& deed, const Player& player, std::string_view garden, int32_t level) {
  const PlaceRow& layout = *Tables::Find(Tables::Get().Gardens, garden);
  deed.Make<Player>(player.Code) = player;
  deed.Make<Purse>(player.Code) = FirstPurse(deed.Now, level);
  const Garden& land = deed.Make<Garden>(player.Code) = Garden(layout);
  const GardenSoils& field = deed.Make<GardenSoils>(player.Code) =
      GardenSoils(layout, deed.Now, deed.World.SpeedFactor);
  Own(deed.Make<Stock>(player.Code), land, field, deed.Now);
}

void ReplaceMissing(Transaction& deed, const Player& player) {
  const std::string& code = player.Code;
  if (!deed.Has<Player>(code)) deed.Make<Player>(code) = player;
  if (!deed.Has<Purse>(code)) deed.Make<Purse>(code) = FirstPurse(deed.Now, 1);
  const bool hasLand = deed.Has<Garden>(code), hasField = deed.Has<GardenSoils>(code);
  if (hasLand && hasField && deed.Has<Stock>(code)) return;
  const PlaceRow& layout = *Tables::Find(Tables::Get().Gardens, Tables::Get().NewPlayer.Garden);
  if (!hasLand) deed.Make<Garden>(code) = Garden(layout);
  if (!hasField) deed.Make<GardenSoils>(code) = GardenSoils(layout, deed.Now, deed.World.SpeedFactor);
  Share(deed.Change<Garden>(code), deed.Change<GardenSoils>(code), !hasField);
  Own(deed.Change<Stock>(code), deed.Read<Garden>(code), deed.Read<GardenSoils>(code), deed.Now);
}

void BringBelongings(Transaction& deed) {
  PcMigrateCompleteData news;
  news.Coin = 500;
  news.Item = std::make_shared<PcMigrateCompleteItemData>();
  for (const auto& drop : Give(deed, Tables::Get().Moved)) {
    news.Item->Total += drop->Value;
    news.Item->List.push_back(std::make_shared<PcMigrateCompleteItemDetailData>());
    news.Item->List.back()->Name = drop->Name;
    news.Item->List.back()->Quantity = drop->Value;
  }
  Give(deed, "coin", int32_t(news.Coin));
  deed.Tell(deed.Code, "pcmigrate.complete", news);
}

void MeetNeighbours(Transaction& deed) {
  for (const BotRow& row : Tables::Get().Players) {
    if (row.BlocksYou) deed.Change<Relationships>(row.Code).Blocked[deed.Code] = deed.Now;
    if (!row.AsksYou) continue;
    deed.Change<Relationships>().AskedBy[row.Code] = deed.Now;
    deed.Change<Relationships>(row.Code).Asked[deed.Code] = deed.Now;
  }
}

GardenSoils Regrown(Transaction& deed, const BotRow& owner) {
  GardenSoils field(*Tables::Find(Tables::Get().Gardens, owner.Garden), deed.Now, deed.World.SpeedFactor);
  const GardenSoils& old = deed.Read<GardenSoils>(owner.Code);
  for (auto& [cell, soil] : field.Soils) {
    const PlantData* const before = old.PlantAt(cell);
    if (soil->Plant && before) soil->Plant->Help = before->Help;
  }
  return field;
}

// ---- how they look

void Portray(Transaction& deed, AvatarData& avatar, std::string_view code) {
  const Player& player = deed.Read<Player>(code);
  avatar.Code = player.Code;
  avatar.Name = player.Name;
  avatar.ZovivuriId = player.ZovivuriId;
  avatar.Body = player.Body;
  avatar.SkinSet = player.Skinset;
  if (code != deed.Code) avatar.Reaction = GreetingsOf(deed, code);  // they are for guests
  avatar.Setting = std::make_shared<AreaOwnerSettingUpdateData>();
  avatar.Setting->Chat = deed.Read<Preferences>(code).Chat.Chat;
}

std::shared_ptr<AreaAvatarData> Portray(Transaction& deed, const ConnectedClient& guest) {
  auto avatar = std::make_shared<AreaAvatarData>();
  Portray(deed, *avatar, guest.Player);
  if (guest.Place) {
    avatar->X = guest.Place->X;
    avatar->Y = guest.Place->Y;
    avatar->Z = guest.Place->Z;
  }
  avatar->Direction = guest.Direction;
  avatar->State = guest.State;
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

// ---- how they stand to each other

std::string Somebody(const std::optional<std::string>& code) {
  if (!code || code->empty()) throw Refused(std::string(Player::MISSING));
  return *code;
}

bool IsIn(Audience audience, bool isFriend) {
  return audience == Audience::Everyone || (audience == Audience::Friends && isFriend);
}

Relation::Relation(Transaction& deed, std::string_view other) {
  const Relationships& mine = deed.Read<Relationships>();
  IsFriend = mine.Friends.Has(other);
  IsFavorite = mine.Favorites.Has(other);
  IsAsked = mine.Asked.Has(other);
  IsAsking = mine.AskedBy.Has(other);
  IsBlocking = mine.Blocked.Has(other);
  IsBlocked = deed.Read<Relationships>(other).Blocked.Has(deed.Code);
  const UserSettingGetData& allowed = deed.Read<Preferences>(other).Garden;
  IsAllowLand = other == deed.Code || IsIn(allowed.Land, IsFriend);
  IsAllowFavorite = allowed.Favorite;
  IsAllowRequest = allowed.FriendRequest;
}

// ---- what they write

bool IsBad(std::string_view text) { return text.find("かぶどろぼう") != text.npos; }

std::string CheckText(std::optional<std::string> asked, size_t most, const char* badWord) {
  const std::string text = asked.value_or("");
  if (Unicode::IsBlank(text)) throw Refused("notEntered");
  constexpr UChar32 JOINER = 0x200D;
  for (size_t at = 0; at < text.size();) {
    const auto sign = UChar32(Utf8::Next(text, at));
    // What turns the direction of writing would also turn the texts around this one.
    if (u_iscntrl(sign) && sign != JOINER) throw Refused("user.rangeInvalid");
  }
  if (Unicode::GraphemeCount(text) > most) throw Refused("user.rangeInvalid");
  if (IsBad(text)) throw Refused(badWord);
  return text;
}

std::string CheckLines(const std::string& text, size_t most, const char* badWord) {
  CheckText(Strings::Replace(text, "\n", " "), most, badWord);
  return text;
}

}  // namespace Sandbox
