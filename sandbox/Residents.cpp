#include "sandbox/Residents.h"

#include <unicode/uchar.h>

#include "engine/base/Breaks.h"
#include "engine/base/Strings.h"
#include "sandbox/Rewards.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Circle.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {

void MoveIn(Deed& deed, const Player& player, std::string_view garden, int32_t level) {
  const Tables& tables = Tables::Get();
  const PlaceRow& layout = *Tables::Find(tables.Gardens, garden);
  deed.Make<Player>(player.Code) = player;

  Purse& purse = deed.Make<Purse>(player.Code);
  purse.Coin = tables.NewPlayer.Zoru;
  purse.Gems.EarnedBalance = tables.NewPlayer.Gems;
  purse.AddRunes(tables.NewPlayer.Runes, deed.Now);
  purse.RuneParts = tables.NewPlayer.RuneParts;
  purse.Exp = Purse::ExpFor(level);
  purse.Stamina = purse.MostStamina();
  purse.StaminaTime = deed.Now;

  Garden& land = deed.Make<Garden>(player.Code) = Garden(layout);
  Field& field = deed.Make<Field>(player.Code) = Field(layout, deed.Now, deed.World.Hurry);
  Stock& stock = deed.Make<Stock>(player.Code);
  for (auto& [cell, piece] : land.Pieces) stock.Add(piece.Code, 1, deed.Now);
  for (auto& [cell, soil] : field.Soils) stock.Add(soil->Code, 1, deed.Now);
  for (const std::string& scenery : {land.Sky, land.Background, land.Foreground, land.Foundation}) {
    stock.Add(scenery, 1, deed.Now);
  }
}

void MeetNeighbours(Deed& deed) {
  for (const NeighbourRow& row : Tables::Get().Players) {
    if (row.BlocksYou) deed.Change<Circle>(row.Code).Blocked[deed.Code] = deed.Now;
    if (!row.AsksYou) continue;
    deed.Change<Circle>().AskedBy[row.Code] = deed.Now;
    deed.Change<Circle>(row.Code).Asked[deed.Code] = deed.Now;
  }
}

Field Regrown(Deed& deed, const NeighbourRow& owner) {
  Field field(*Tables::Find(Tables::Get().Gardens, owner.Garden), deed.Now, deed.World.Hurry);
  const Field& old = deed.Read<Field>(owner.Code);
  for (auto& [cell, soil] : field.Soils) {
    const PlantData* const before = old.PlantAt(cell);
    if (soil->Plant && before) soil->Plant->Help = before->Help;
  }
  return field;
}

// ---- how they look

void Portray(Deed& deed, AvatarData& avatar, std::string_view code) {
  const Player& player = deed.Read<Player>(code);
  avatar.Code = player.Code;
  avatar.Name = player.Name;
  avatar.ZovivuriId = player.ZovivuriId;
  avatar.Body = player.Body;
  avatar.SkinSet = player.Skinset;
  avatar.Reaction = GreetingsOf(deed, code);
  avatar.Setting = std::make_shared<AreaOwnerSettingUpdateData>();
  avatar.Setting->Chat = deed.Read<Preferences>(code).Chat.Chat;
}

std::shared_ptr<AreaAvatarData> Portray(Deed& deed, const Guest& guest) {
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
  constexpr int32_t MOST = 200, FARTHEST = 50;
  if (!body.Part || !body.Color || !body.Position) throw Refused("vesk.user.noBody");
  const auto number = [](std::string_view, int32_t value) {
    if (value < -1 || value > MOST) throw Refused("badRequest");
  };
  const auto distance = [](std::string_view, int32_t value) {
    if (std::abs(int64_t(value)) > FARTHEST) throw Refused("badRequest");
  };
  body.Part->Describe(number);
  body.Color->Describe(number);
  body.Position->Describe(distance);
}

// ---- how they stand to each other

bool IsIn(Audience audience, bool isFriend) {
  return audience == Audience::Everyone || (audience == Audience::Friends && isFriend);
}

Relation::Relation(Deed& deed, std::string_view other) {
  const Circle& mine = deed.Read<Circle>();
  IsFriend = mine.Friends.Has(other);
  IsFavorite = mine.Favorites.Has(other);
  IsAsked = mine.Asked.Has(other);
  IsAsking = mine.AskedBy.Has(other);
  IsBlocking = mine.Blocked.Has(other);
  IsBlocked = deed.Read<Circle>(other).Blocked.Has(deed.Code);
  const UserSettingGetData& allowed = deed.Read<Preferences>(other).Garden;
  IsAllowLand = other == deed.Code || IsIn(allowed.Land, IsFriend);
  IsAllowFavorite = allowed.Favorite;
  IsAllowRequest = allowed.FriendRequest;
}

// ---- what they write

bool IsBad(std::string_view text) { return text.find("かぶどろぼう") != text.npos; }

std::string CheckText(std::optional<std::string> asked, size_t most, const char* badWord) {
  const std::string text = asked.value_or("");
  if (Breaks::Blank(text)) throw Refused("notEntered");
  constexpr UChar32 JOINER = 0x200D;
  for (size_t at = 0; at < text.size();) {
    const auto sign = UChar32(Utf8::Next(text, at));
    // What turns the direction of writing would also turn the texts around this one.
    if (u_iscntrl(sign) && sign != JOINER) throw Refused("user.rangeInvalid");
  }
  if (Breaks::Signs(text) > most) throw Refused("user.rangeInvalid");
  if (IsBad(text)) throw Refused(badWord);
  return text;
}

std::string CheckLines(const std::string& text, size_t most, const char* badWord) {
  CheckText(Strings::Replace(text, "\n", " "), most, badWord);
  return text;
}

}  // namespace Sandbox
