// Places: who may come in, what stands there, and how owners change it.
#include "game/protocol/commands/Area.h"

#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Fair.h"
#include "sandbox/Fishing.h"
#include "sandbox/News.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr const char* BEEN_THERE = "been there";

void CheckEntry(Transaction& deed, const std::string& area) {
  const std::string_view owner = OwnerOf(area);
  if (owner == deed.Code) return;
  if (deed.Me.Area == area) {  // who is there may stay, though the owner lets nobody else in by now
    if (!owner.empty() && Relation(deed, owner).IsApart()) throw Refused("area.banned");
    return;
  }
  if (const PlaceRow* const place = Tables::Find(Tables::Get().Places, area)) {
    if (LockOf(deed, *place)) throw Refused("area.locked");
  } else {
    if (owner.empty() || !deed.Has<Player>(owner)) throw Refused("area.noArea");
    const Relation relation(deed, owner);
    if (relation.IsApart()) throw Refused("area.banned");
    const Audience allowed = deed.Read<Preferences>(owner).Garden.Land;
    if (!relation.IsAllowLand) {
      throw Refused(allowed == Audience::Friends ? "area.friendOnly" : "area.privateOnly");
    }
    const BotRow* const neighbour = Tables::Find(Tables::Get().Players, owner);
    if (neighbour && neighbour->Full) throw Refused("area.fullPeople");
    const auto isPlayer = [](const ConnectedClient* guest) { return !guest->IsBot; };
    if (neighbour && std::ranges::none_of(deed.World.ClientsIn(area), isPlayer)) {
      GardenSoils regrown = Regrown(deed, *neighbour);
      deed.Change<GardenSoils>(neighbour->Code) = std::move(regrown);
    }
  }
  std::vector<ConnectedClient*> there = deed.World.ClientsIn(area);
  std::erase(there, &deed.Me);
  if (there.size() < Game::MAX_GUESTS) return;
  // Neighbours make room for players.
  const auto polite = std::ranges::find(there, true, &ConnectedClient::IsBot);
  if (polite == there.end() || deed.Me.IsBot) throw Refused("area.fullPeople");
  deed.World.TakeOut(**polite);
}

// ---- saving

std::string CellOf(const auto& at) { return Coordinate(at.X, at.Y, at.Z).ToString(); }
std::string OldCellOf(const AreaSaveCommandMoveData& at) { return Coordinate(at.FromX, at.FromY, at.FromZ).ToString(); }

/// The piece as the player has seen it. By now it may stand elsewhere, so its number counts.
Garden::Piece Lift(Garden& garden, std::string cell, std::optional<int64_t> sequence) {
  if (sequence) {
    const auto same = std::ranges::find(garden.Pieces, *sequence, [](auto& entry) { return entry.second.Sequence; });
    if (same != garden.Pieces.end()) cell = same->first;
  }
  const Garden::Piece* const found = garden.Pieces.Find(cell);
  if (!found) throw Refused("furniture.noFurniture");
  Garden::Piece piece = *found;
  garden.Pieces.Remove(cell);
  return piece;
}

/// Higher up nobody would see it again.
void MustBeInSight(const AreaSaveCommandCategoryData& asked) {
  constexpr int32_t SKY = 896;
  const auto isAbove = [](auto& piece) { return piece.Z > SKY; };
  if (std::ranges::any_of(asked.Place, isAbove) || std::ranges::any_of(asked.Move, isAbove)) {
    throw Refused("area.outOfRange");
  }
}

void Furnish(Garden& garden, const AreaSaveCommandCategoryData& asked) {
  const Tables& tables = Tables::Get();
  for (const auto& remove : asked.Remove) {
    const Garden::Piece piece = Lift(garden, CellOf(remove), remove.Sequence);
    if (piece.Code == Garden::PORTAL) throw Refused("furniture.unavailable");
  }
  std::vector<Garden::Piece> moving;
  for (const auto& move : asked.Move) moving.push_back(Lift(garden, OldCellOf(move), move.Sequence));
  for (size_t i = 0; i < moving.size(); ++i) {
    Garden::Piece& place = garden.Pieces[CellOf(asked.Move[i])];
    if (!place.Code.empty()) throw Refused("furniture.alreadyPlaced");
    place = moving[i];
    if (const auto facing = asked.Move[i].Direction) place.Direction = Known<Direction>(*facing);
  }
  for (const auto& put : asked.Place) {
    const FurnitureRow* const row = Tables::Find(tables.Furniture, put.Code);
    if (!row) throw Refused("furniture.unavailable");
    if (!row->PlaceAreas.empty()) throw Refused("furniture.unavailable");  // none of them is at home
    if (row->Unique && garden.CountOf(put.Code) > 0) throw Refused("area.alreadyPlaced");
    garden.Put({put.X, put.Y, put.Z}, put.Code, Known<Direction>(put.Direction.value_or(0)));
  }
}

void Till(GardenSoils& field, const AreaSaveCommandCategoryData& asked, int32_t level) {
  const auto lift = [&](const std::string& cell) {
    const auto* const found = field.Soils.Find(cell);
    if (!found) throw Refused("soil.noSoil");
    auto soil = *found;
    field.Soils.Remove(cell);
    return soil;
  };
  const auto put = [&](const std::string& cell, std::shared_ptr<AreaEnterSoilData> soil) {
    if (!field.Soils.Find(cell)) field.Soils[cell] = std::move(soil);
    else throw Refused("furniture.alreadyPlaced");
  };
  for (const auto& remove : asked.Remove) lift(CellOf(remove));
  DataList<AreaEnterSoilData> moving;
  for (const auto& move : asked.Move) moving.push_back(lift(OldCellOf(move)));
  for (size_t i = 0; i < moving.size(); ++i) put(CellOf(asked.Move[i]), moving[i]);
  for (const auto& place : asked.Place) {
    if (!Tables::Find(Tables::Get().Soils, place.Code)) throw Refused("soil.unavailable");
    auto soil = std::make_shared<AreaEnterSoilData>();
    soil->Code = place.Code;
    put(CellOf(place), std::move(soil));
  }
  if (!asked.Place.empty() && int32_t(field.Soils.size()) > GardenSoils::MostSoils(level))
    throw Refused("soil.maxOver");
}

/// Gardens can also do without one.
void Replace(Transaction& deed, std::string& scenery, const char* kind, const std::optional<std::string>& asked) {
  if (!asked) return;
  const bool isOwn = CategoryOf(*asked) == kind && deed.Read<Stock>().AtHand(*asked) > 0;
  if (!asked->empty() && !isOwn) throw Refused("furniture.noStock");
  scenery = *asked;
}

/// Nobody puts down more than he has.
void CheckStock(Transaction& deed, const AreaSaveCommandCategoryData& furniture,
                const AreaSaveCommandCategoryData& soils) {
  const Stock& stock = deed.Read<Stock>();
  for (const auto& put : furniture.Place) {
    if (deed.Read<Garden>().CountOf(put.Code) > stock.AtHand(put.Code)) throw Refused("furniture.noStock");
  }
  for (const auto& put : soils.Place) {
    if (deed.Read<GardenSoils>().CountOf(put.Code) > stock.AtHand(put.Code)) throw Refused("furniture.noStock");
  }
}

// ---- the map

/// How far the player is with the quests that lead there, or was with the last ones. Null if there were none yet.
std::shared_ptr<AreaMapInfoQuestData> QuestsAt(Transaction& deed, const PlaceRow& place) {
  const bool isPast = place.Map == "past";
  const QuestRow *now = nullptr, *last = nullptr;
  for (const QuestRow* const row : RunningQuests(deed)) {
    if (row->Place == place.Code) now = row;
  }
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Place == place.Code && (isPast || IsOver(row, StateOf(deed, row)))) last = &row;
  }
  if (!now && !last) return nullptr;
  auto quest = std::make_shared<AreaMapInfoQuestData>();
  const auto series = SeriesOf(now ? *now : *last);
  quest->Total = int32_t(series.size());
  quest->Step = int32_t(std::ranges::count_if(series, [&](auto* step) { return IsOver(*step, StateOf(deed, *step)); }));
  if (now && isPast) {
    const Progress::PastEvent& past = deed.Read<Progress>().Past;
    quest->Term = TermFrom(past.Start, past.End);
  } else if (place.Map == "event") {
    quest->Term = TermOf(place, deed.Now);
  }
  return quest;
}

}  // namespace

std::shared_ptr<AreaMapInfoData> ToMap(Transaction& deed, const PlaceRow& place) {
  auto info = std::make_shared<AreaMapInfoData>();
  info->Code = place.Code;
  info->Name = place.Name;
  info->Description = place.Description;
  const auto& events = Tables::Get().Events;
  const auto event = std::ranges::find(events, place.Code, &EventRow::Place);
  if (event != events.end()) info->EventId = event->Code;
  info->Term = TermOf(place, deed.Now);
  ShowLock(deed, place, *info);
  if (place.IsNew && !info->IsLocked && !IsSeen(deed, place.Code.c_str(), BEEN_THERE)) {
    info->Notification = std::make_shared<AreaNotificationData>();
    info->Notification->Code = place.Code;
    info->Notification->BadgeType = "new";
  }
  info->Quest = QuestsAt(deed, place);
  info->IsCleared = info->Quest && info->Quest->Step == info->Quest->Total;
  // Clients write the name of the chapter that runs beside its steps: one that is over has none.
  if (info->IsCleared && (place.Map == "main" || place.Map == "story")) info->Quest->Step = 0;
  if (place.Map != "past") return info;
  // Past events can be opened again for a season, and then played for the longest time that one can have.
  constexpr int32_t SEASON = 28, MAX_LENGTH = 3;
  info->IsArchive = true;
  info->IsCleared |= event->Cleared;
  const Season season = SeasonAt(deed.Now, SEASON);
  info->OpenTerm = TermOf(season);
  info->AreaTerm = TermFrom(season.Start, season.End + MAX_LENGTH * DAY);
  return info;
}

COMMANDS(Area) {
  game.Add([&](Transaction& deed, const AreaEnterCommand& asked) {
    const std::string code = asked.Code.value_or("");
    AreaEnterData reply;
    reply.Time = double(deed.Now);
    reply.Server = "sandbox";
    const auto arrive = [&] {  // what coming here brings is in the totals
      AddTaskProgress(deed, "areaEnter", code);
      reply.Point = deed.Read<Purse>().Status(deed.Read<Player>().IsTutorial, deed.Now, game.StaminaInterval());
      return reply;
    };
    if (IsSpot(code)) {
      EnterSpot(deed, code, reply);
      return arrive();
    }
    CheckEntry(deed, code);
    if (const PlaceRow* const place = Tables::Find(Tables::Get().Places, code); place && place->IsNew) {
      See(deed, code, BEEN_THERE);
    }
    reply.Area = Show(deed, code);
    if (const std::string_view owner = OwnerOf(code); !owner.empty()) {
      reply.Owner = std::make_shared<AvatarData>();
      Portray(deed, *reply.Owner, owner);
      reply.Skinset = reply.Owner->SkinSet;
      reply.PcFarmAnimal = AnimalOf(deed, owner);
    }

    const bool isThere = deed.Me.Area == code;  // and only asks how things are
    if (!isThere) game.TakeOut(deed.Me);
    deed.Me.Area = code;
    reply.Help = std::make_shared<AreaEnterHelpData>();
    reply.Help->Left = HelpLeft(deed);
    for (const ConnectedClient* guest : game.ClientsIn(code)) reply.Users.push_back(Portray(deed, *guest));
    AreaUserJoinData news;
    news.User = Portray(deed, deed.Me);
    if (!isThere) deed.TellOthers("area.user.join", news);
    TellOfLost(deed, !isThere);
    return arrive();
  });

  game.Add([](Transaction& deed, const AreaHelpCheckCommand&) {
    AreaHelpCheckData reply;
    reply.Left = HelpLeft(deed);
    return reply;
  });

  game.Add([](Transaction& deed, const AreaSaveCommand& asked) {
    MustBeHome(deed);
    Garden& garden = deed.Change<Garden>();
    GardenSoils& field = deed.Change<GardenSoils>();
    for (const auto* const kind : {&asked.Furniture, &asked.Soil}) MustBeInSight(*kind);
    Furnish(garden, asked.Furniture);
    Till(field, asked.Soil, deed.Read<Purse>().Level());
    CheckStock(deed, asked.Furniture, asked.Soil);
    Replace(deed, garden.Sky, "landsky", asked.Sky);
    Replace(deed, garden.Background, "background", asked.Background);
    Replace(deed, garden.Foreground, "foreground", asked.Foreground);
    Replace(deed, garden.Foundation, "foundation", asked.Foundation);
    garden.Check(field.Soils);
    for (const auto& put : asked.Furniture.Place) AddTaskProgress(deed, "place", put.Code);
    AddTaskProgress(deed, "till", {}, int32_t(asked.Soil.Place.size()));
    AddTaskProgress(deed, "areaSave");
    return TellOfChange(deed);
  });

  game.Add([](Transaction& deed, const AreaSoilMixCheckCommand&) {
    AreaSoilMixCheckData reply;
    reply.Max = GardenSoils::MostSoils(deed.Read<Purse>().Level());
    reply.Value = std::max(0, reply.Max - int32_t(deed.Read<GardenSoils>().Soils.size()));
    return reply;
  });

  game.Add([&](Transaction& deed, const AreaMapCommand&) {
    AreaMapData reply;
    reply.Base = std::make_shared<AreaMapBaseData>();
    reply.Event = std::make_shared<AreaMapEventData>();
    for (const PlaceRow& place : Tables::Get().Places) {
      if (place.Map == "event" && !IsFairOpen(game)) continue;
      auto info = ToMap(deed, place);
      if (place.Map == "main") reply.Base->Main = std::move(info);
      else if (place.Map == "story") reply.Base->List.push_back(std::move(info));
      else if (place.Map == "event") reply.Event->Current = std::move(info);
      else reply.Event->List.push_back(std::move(info));
    }
    return reply;
  });
}

}  // namespace Sandbox
