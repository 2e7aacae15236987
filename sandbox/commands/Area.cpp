// Commands of areas: entering, saving gardens and the map.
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

constexpr const char* VISITED = "been there";

void CheckEntry(Transaction& transaction, const std::string& area) {
  const std::string_view owner = OwnerOf(area);
  if (owner == transaction.Code) return;
  // Users who are already inside may stay, even if the owner has closed the garden.
  if (transaction.Client.Area == area) {
    if (!owner.empty() && Relation(transaction, owner).IsBlockedEitherWay()) throw Refused("area.banned");
    return;
  }
  if (const PlaceRow* const place = Tables::Find(Tables::Get().Places, area)) {
    if (LockOf(transaction, *place)) throw Refused("area.locked");
  } else {
    if (owner.empty() || !transaction.Has<Player>(owner)) throw Refused("area.noArea");
    const Relation relation(transaction, owner);
    if (relation.IsBlockedEitherWay()) throw Refused("area.banned");
    const Audience allowed = transaction.Read<Preferences>(owner).Garden.Land;
    if (!relation.IsAllowLand) {
      throw Refused(allowed == Audience::Friends ? "area.friendOnly" : "area.privateOnly");
    }
    const BotRow* const bot = Tables::Find(Tables::Get().Players, owner);
    if (bot && bot->Full) throw Refused("area.fullPeople");
    const auto isPlayer = [](const ConnectedClient* client) { return !client->IsBot; };
    if (bot && std::ranges::none_of(transaction.World.ClientsIn(area), isPlayer)) {
      GardenSoils regrown = GenerateSoils(transaction, *bot);
      transaction.Change<GardenSoils>(bot->Code) = std::move(regrown);
    }
  }
  std::vector<ConnectedClient*> there = transaction.World.ClientsIn(area);
  std::erase(there, &transaction.Client);
  if (there.size() < Game::MAX_GUESTS) return;
  // The tutorial leads to such a place, so new players aren't refused there.
  if (owner.empty() && transaction.Read<Player>().IsTutorial) return;
  // Bots make room for players.
  const auto bot = std::ranges::find(there, true, &ConnectedClient::IsBot);
  if (bot == there.end() || transaction.Client.IsBot) throw Refused("area.fullPeople");
  transaction.TakeOut(**bot);
}

// ---- Saving

std::string CellOf(const auto& at) { return Coordinate(at.X, at.Y, at.Z).ToString(); }
std::string OldCellOf(const AreaSaveCommandMoveData& at) { return Coordinate(at.FromX, at.FromY, at.FromZ).ToString(); }

/// Removes a piece from the garden. It is identified by its number, since it may have been moved since the client has
/// loaded the garden.
Garden::Piece RemovePiece(Garden& garden, std::string cell, std::optional<int64_t> sequence) {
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

/// Refuses objects above the visible height.
void RequireVisibleHeight(const AreaSaveCommandCategoryData& command) {
  constexpr int32_t SKY = 896;
  const auto isAbove = [](auto& piece) { return piece.Z > SKY; };
  if (std::ranges::any_of(command.Place, isAbove) || std::ranges::any_of(command.Move, isAbove)) {
    throw Refused("area.outOfRange");
  }
}

void Furnish(Garden& garden, const AreaSaveCommandCategoryData& command) {
  const Tables& tables = Tables::Get();
  for (const auto& remove : command.Remove) {
    const Garden::Piece piece = RemovePiece(garden, CellOf(remove), remove.Sequence);
    if (piece.Code == Garden::PORTAL) throw Refused("furniture.unavailable");
  }
  std::vector<Garden::Piece> moving;
  for (const auto& move : command.Move) moving.push_back(RemovePiece(garden, OldCellOf(move), move.Sequence));
  for (size_t i = 0; i < moving.size(); ++i) {
    Garden::Piece& place = garden.Pieces[CellOf(command.Move[i])];
    if (!place.Code.empty()) throw Refused("furniture.alreadyPlaced");
    place = moving[i];
    if (const auto facing = command.Move[i].Direction) place.Direction = Known<Direction>(*facing);
  }
  for (const auto& put : command.Place) {
    const FurnitureRow* const row = Tables::Find(tables.Furniture, put.Code);
    if (!row) throw Refused("furniture.unavailable");
    if (!row->PlaceAreas.empty()) throw Refused("furniture.unavailable");  // this furniture belongs to other areas
    if (row->Unique && garden.CountOf(put.Code) > 0) throw Refused("area.alreadyPlaced");
    garden.Put({put.X, put.Y, put.Z}, put.Code, Known<Direction>(put.Direction.value_or(0)));
  }
}

void Till(GardenSoils& field, const AreaSaveCommandCategoryData& command, int32_t level) {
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
  for (const auto& remove : command.Remove) lift(CellOf(remove));
  DataList<AreaEnterSoilData> moving;
  for (const auto& move : command.Move) moving.push_back(lift(OldCellOf(move)));
  for (size_t i = 0; i < moving.size(); ++i) put(CellOf(command.Move[i]), moving[i]);
  for (const auto& place : command.Place) {
    if (!Tables::Find(Tables::Get().Soils, place.Code)) throw Refused("soil.unavailable");
    auto soil = std::make_shared<AreaEnterSoilData>();
    soil->Code = place.Code;
    put(CellOf(place), std::move(soil));
  }
  if (!command.Place.empty() && int32_t(field.Soils.size()) > GardenSoils::MaxSoils(level))
    throw Refused("soil.maxOver");
}

/// Gardens may lack any kind of scenery, so an empty code is valid.
void Replace(Transaction& transaction, std::string& scenery, const char* kind,
             const std::optional<std::string>& command) {
  if (!command) return;
  const bool isOwn = CategoryOf(*command) == kind && transaction.Read<Stock>().AtHand(*command) > 0;
  if (!command->empty() && !isOwn) throw Refused("furniture.noStock");
  scenery = *command;
}

/// Refuses gardens with more pieces than the player owns.
void CheckStock(Transaction& transaction, const AreaSaveCommandCategoryData& furniture,
                const AreaSaveCommandCategoryData& soils) {
  const Stock& stock = transaction.Read<Stock>();
  for (const auto& put : furniture.Place) {
    if (transaction.Read<Garden>().CountOf(put.Code) > stock.AtHand(put.Code)) throw Refused("furniture.noStock");
  }
  for (const auto& put : soils.Place) {
    if (transaction.Read<GardenSoils>().CountOf(put.Code) > stock.AtHand(put.Code)) throw Refused("furniture.noStock");
  }
}

// ---- Map

/// Returns the player's progress in the quests of this place, or in the last ones if there are none now. Null if there
/// were none yet.
std::shared_ptr<AreaMapInfoQuestData> QuestsAt(Transaction& transaction, const PlaceRow& place) {
  const bool isPast = place.Map == "past";
  const QuestRow *now = nullptr, *last = nullptr;
  for (const QuestRow* const row : RunningQuests(transaction)) {
    if (row->Place == place.Code) now = row;
  }
  for (const QuestRow& row : Tables::Get().Quests) {
    if (row.Place == place.Code && (isPast || IsOver(row, StateOf(transaction, row)))) last = &row;
  }
  if (!now && !last) return nullptr;
  auto quest = std::make_shared<AreaMapInfoQuestData>();
  const auto series = SeriesOfQuest(now ? *now : *last);
  quest->Total = int32_t(series.size());
  quest->Step =
      int32_t(std::ranges::count_if(series, [&](auto* step) { return IsOver(*step, StateOf(transaction, *step)); }));
  if (now && isPast) {
    const Progress::PastEvent& past = transaction.Read<Progress>().Past;
    quest->Term = TermFrom(past.Start, past.End);
  } else if (place.Map == "event") {
    quest->Term = TermOf(place, transaction.Now);
  }
  return quest;
}

}  // namespace

std::shared_ptr<AreaMapInfoData> ToMap(Transaction& transaction, const PlaceRow& place) {
  auto info = std::make_shared<AreaMapInfoData>();
  info->Code = place.Code;
  info->Name = place.Name;
  info->Description = place.Description;
  const auto& events = Tables::Get().Events;
  const auto event = std::ranges::find(events, place.Code, &EventRow::Place);
  if (event != events.end()) info->EventId = event->Code;
  info->Term = TermOf(place, transaction.Now);
  ShowLock(transaction, place, *info);
  if (place.IsNew && !info->IsLocked && !IsBadgeSeen(transaction, place.Code.c_str(), VISITED)) {
    info->Notification = std::make_shared<AreaNotificationData>();
    info->Notification->Code = place.Code;
    info->Notification->BadgeType = "new";
  }
  info->Quest = QuestsAt(transaction, place);
  info->IsCleared = info->Quest && info->Quest->Step == info->Quest->Total;
  // Clients show the current chapter beside its steps. Completed chapters have none.
  if (info->IsCleared && (place.Map == "main" || place.Map == "story")) info->Quest->Step = 0;
  if (place.Map != "past") return info;
  // Past events can be reopened for four weeks and then last for up to three days.
  constexpr int32_t SEASON = 28, MAX_LENGTH = 3;
  info->IsArchive = true;
  info->IsCleared |= event->Cleared;
  const Season season = SeasonAt(transaction.Now, SEASON);
  info->OpenTerm = TermOf(season);
  info->AreaTerm = TermFrom(season.Start, season.End + MAX_LENGTH * DAY);
  return info;
}

COMMANDS(Area) {
  game.Add([&](Transaction& transaction, const AreaEnterCommand& command) {
    const std::string code = command.Code.value_or("");
    AreaEnterData reply;
    reply.Time = double(transaction.Now);
    reply.Server = "sandbox";
    const auto arrive = [&] {  // comes last, so that the totals include rewards for entering
      AddTaskProgress(transaction, "areaEnter", code);
      reply.Point = transaction.Read<Purse>().Status(transaction.Read<Player>().IsTutorial, transaction.Now,
                                                     game.StaminaInterval());
      return reply;
    };
    if (IsFishingSpot(code)) {
      EnterFishingSpot(transaction, code, reply);
      return arrive();
    }
    CheckEntry(transaction, code);
    if (const PlaceRow* const place = Tables::Find(Tables::Get().Places, code); place && place->IsNew) {
      MarkBadgeSeen(transaction, code, VISITED);
    }
    reply.Area = DescribeArea(transaction, code);
    if (const std::string_view owner = OwnerOf(code); !owner.empty()) {
      reply.Owner = std::make_shared<AvatarData>();
      DescribeAvatar(transaction, *reply.Owner, owner);
      reply.Skinset = reply.Owner->SkinSet;
      reply.PcFarmAnimal = AnimalOf(transaction, owner);
    }

    const bool isThere = transaction.Client.Area == code;  // true: the client only refreshes the area
    ConnectedClient& me = transaction.ChangeClient();
    if (!isThere) transaction.TakeOut(me);
    me.Area = code;
    reply.Help = std::make_shared<AreaEnterHelpData>();
    reply.Help->Left = HelpLeft(transaction);
    for (const ConnectedClient* client : game.ClientsIn(code)) reply.Users.push_back(Portray(transaction, *client));
    AreaUserJoinData push;
    push.User = Portray(transaction, transaction.Client);
    if (!isThere) transaction.PushToOthers("area.user.join", push);
    ResendUnseenResults(transaction, !isThere);
    return arrive();
  });

  game.Add([](Transaction& transaction, const AreaHelpCheckCommand&) {
    AreaHelpCheckData reply;
    reply.Left = HelpLeft(transaction);
    return reply;
  });

  game.Add([](Transaction& transaction, const AreaSaveCommand& command) {
    RequireHome(transaction);
    Garden& garden = transaction.Change<Garden>();
    GardenSoils& field = transaction.Change<GardenSoils>();
    for (const auto* const kind : {&command.Furniture, &command.Soil}) RequireVisibleHeight(*kind);
    Furnish(garden, command.Furniture);
    Till(field, command.Soil, transaction.Read<Purse>().Level());
    CheckStock(transaction, command.Furniture, command.Soil);
    Replace(transaction, garden.Sky, "landsky", command.Sky);
    Replace(transaction, garden.Background, "background", command.Background);
    Replace(transaction, garden.Foreground, "foreground", command.Foreground);
    Replace(transaction, garden.Foundation, "foundation", command.Foundation);
    garden.Check(field.Soils);
    for (const auto& put : command.Furniture.Place) AddTaskProgress(transaction, "place", put.Code);
    AddTaskProgress(transaction, "till", {}, int32_t(command.Soil.Place.size()));
    AddTaskProgress(transaction, "areaSave");
    return PushAreaUpdate(transaction);
  });

  game.Add([](Transaction& transaction, const AreaSoilMixCheckCommand&) {
    AreaSoilMixCheckData reply;
    reply.Max = GardenSoils::MaxSoils(transaction.Read<Purse>().Level());
    reply.Value = std::max(0, reply.Max - int32_t(transaction.Read<GardenSoils>().Soils.size()));
    return reply;
  });

  game.Add([&](Transaction& transaction, const AreaMapCommand&) {
    AreaMapData reply;
    reply.Base = std::make_shared<AreaMapBaseData>();
    reply.Event = std::make_shared<AreaMapEventData>();
    for (const PlaceRow& place : Tables::Get().Places) {
      if (place.Map == "event" && !IsFairOpen(game)) continue;
      auto info = ToMap(transaction, place);
      if (place.Map == "main") reply.Base->Main = std::move(info);
      else if (place.Map == "story") reply.Base->List.push_back(std::move(info));
      else if (place.Map == "event") reply.Event->Current = std::move(info);
      else reply.Event->List.push_back(std::move(info));
    }
    return reply;
  });
}

}  // namespace Sandbox
