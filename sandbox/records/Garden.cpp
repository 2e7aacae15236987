#include "sandbox/records/Garden.h"

#include <stdexcept>
#include <unordered_set>

#include "sandbox/Clock.h"
#include "sandbox/Refused.h"

namespace Sandbox {
namespace {

std::string Or(const std::string& code, const char* other) { return code.empty() ? other : code; }

template <class T> std::shared_ptr<T> Scenery(const std::string& code) {
  auto scenery = std::make_shared<T>();
  scenery->Code = code;
  return scenery;
}

}  // namespace

Garden::Garden(const PlaceRow& row)
    : Width(row.Width),
      Depth(row.Depth),
      Sky(Or(row.Landsky, "furniture_landsky_1908_standard")),
      Background(Or(row.Background, "furniture_background_1908_standard")),
      Foreground(Or(row.Foreground, "furniture_foreground_1908_standard")),
      Foundation(Or(row.Foundation, "furniture_foundation_1908_standard")) {
  for (const StandRow& stand : row.Pieces) {
    for (const std::string& cell : stand.Cells) {
      Put(Coordinate::From(cell), stand.Code, stand.Code == PORTAL ? row.Entry.Direction : stand.Direction);
    }
  }
}

void Garden::Put(Coordinate at, std::string code, Direction direction) {
  Piece& piece = Pieces[at.ToString()];
  if (!piece.Code.empty()) throw Refused("furniture.alreadyPlaced");
  piece = {std::move(code), direction, ++LastSequence};
}

void Garden::Check(const OrderedMap<std::shared_ptr<AreaEnterSoilData>>& soils) const {
  constexpr int32_t HEADROOM = 96;  // height that avatars need to pass below a piece
  if (Pieces.size() > MAX_PIECES + 1) throw Refused("furniture.maxOver");
  std::unordered_set<Coordinate> taken;
  const auto read = [](const std::string& cell) {
    try {
      return Coordinate::From(cell);
    } catch (const std::invalid_argument&) {
      throw Refused("area.outOfRange");
    }
  };
  const auto mustBeIn = [&](Coordinate cell) {
    if (cell.X < 0 || cell.Y < 0 || cell.Z < 0 || cell.X >= Width || cell.Y >= Depth) throw Refused("area.outOfRange");
  };
  const auto take = [&](Coordinate cell) {
    mustBeIn(cell);
    if (!taken.insert(cell).second) throw Refused("furniture.alreadyPlaced");
  };
  for (auto& [cell, soil] : soils) take(read(cell));
  for (auto& [cell, piece] : Pieces)
    mustBeIn(read(cell));  // checks first that the cell exists, since the other checks use it as an index
  const AreaPortalData entry = Entry();
  for (auto& [cell, piece] : Pieces) {
    const FurnitureRow* const row = Tables::Get().FindFurniture(piece.Code);
    if (!row) throw Refused("furniture.unavailable");
    for (const auto& part : row->Cells(read(cell), piece.Direction)) {
      take(part);
      const int32_t above = part.Z - entry.Z;
      const bool isInTheWay = !part.Walk && part.X == entry.X && part.Y == entry.Y && above >= 0 && above <= HEADROOM;
      if (isInTheWay) throw Refused("area.noEntrance");
    }
  }
}

int32_t Garden::CountOf(std::string_view code) const {
  return int32_t(std::ranges::count_if(Pieces, [&](auto& entry) { return entry.second.Code == code; }));
}

AreaPortalData Garden::Entry() const {
  AreaPortalData entry;
  for (auto& [cell, piece] : Pieces) {
    if (piece.Code != PORTAL) continue;
    const Coordinate at = Coordinate::From(cell);
    entry.X = at.X;
    entry.Y = at.Y;
    entry.Z = at.Z;
    entry.Direction = piece.Direction;
  }
  return entry;
}

GardenSoils::GardenSoils(const PlaceRow& row, int64_t now, double hurry) {
  for (const StandRow& stand : row.Soils) {
    const PlantRow* const plant = Tables::Find(Tables::Get().Plants, stand.Plant);
    for (const std::string& cell : stand.Cells) {
      auto& soil = Soils[cell] = std::make_shared<AreaEnterSoilData>();
      soil->Code = stand.Code;
      if (!plant) continue;
      const auto whole = int64_t(double(plant->Minutes * MINUTE) / hurry);
      soil->Plant = MakePlant(*plant, now - whole * stand.Grown / 100, hurry);
      if (stand.Grown == 0 || stand.Thirsty) continue;
      soil->Plant->Water = 1;
      soil->Plant->Time->Water = now;
    }
  }
}

bool GardenSoils::SetBack(int64_t now) {
  bool isChanged = false;
  for (auto& [cell, soil] : Soils) {
    if (!soil->Plant) continue;
    PlantTimeData& time = *soil->Plant->Time;
    isChanged |= Sandbox::ShiftToNow(time.Start, now, {&time.Grow});
    if (time.Water) isChanged |= Sandbox::ShiftToNow(*time.Water, now);
    for (auto& [helper, last] : soil->Plant->Help) isChanged |= Sandbox::ShiftToNow(last, now);
  }
  return isChanged;
}

PlantData* GardenSoils::PlantAt(std::string_view cell) const {
  const auto* const soil = Soils.Find(cell);
  return soil ? (*soil)->Plant.get() : nullptr;
}

int32_t GardenSoils::CountOf(std::string_view code) const {
  return int32_t(std::ranges::count_if(Soils, [&](auto& entry) { return entry.second->Code == code; }));
}

std::shared_ptr<PlantData> MakePlant(const PlantRow& row, int64_t now, double hurry) {
  constexpr int64_t NEVER = 253'402'214'400'000;  // time of withering; plants don't wither
  auto plant = std::make_shared<PlantData>();
  plant->Code = row.Code;
  plant->Name = row.Name;
  plant->Time = std::make_shared<PlantTimeData>();
  plant->Time->Start = now;
  plant->Time->Grow = now + int64_t(double(row.Minutes * MINUTE) / hurry);
  plant->Time->Expire = NEVER;
  plant->Water = 0;
  plant->Precious = row.Precious;
  if (row.Luck) plant->Luck = std::make_shared<Record>();
  return plant;
}

/// Players can help each plant once a day, which begins at 5:00 in Japan.
const char* HelpRefusal(const PlantData* plant, const std::string& helper, int64_t now) {
  if (!plant) return "grids.noPlant";
  if (plant->Water.value_or(0) >= FULL_WATER) return "grids.alreadyFullWater";
  const int64_t* const last = plant->Help.Find(helper);
  const int64_t morning = (now + 9 * HOUR) / DAY * DAY - 4 * HOUR;
  return last && *last >= morning ? "grids.alreadyHelped" : nullptr;
}

std::shared_ptr<AreaEnterAreaData> ToRecord(const Garden& garden, const GardenSoils& field) {
  auto area = std::make_shared<AreaEnterAreaData>();
  area->Size = std::make_shared<AreaSizeData>();
  area->Size->Width = garden.Width;
  area->Size->Depth = garden.Depth;
  area->Portal = area->Position = std::make_shared<AreaPortalData>(garden.Entry());
  area->Soils = field.Soils;
  for (auto& [cell, piece] : garden.Pieces) {
    auto& furniture = area->Furnitures[cell] = MakeItem<FurnitureData>(piece.Code);
    furniture->Category = CategoryOf(piece.Code);
    furniture->Direction = piece.Direction;
    furniture->Sequence = piece.Sequence;
  }
  area->Sky = Scenery<SkyData>(garden.Sky);
  area->Background = Scenery<BackgroundData>(garden.Background);
  area->Foreground = Scenery<ForegroundData>(garden.Foreground);
  area->Foundation = Scenery<FoundationData>(garden.Foundation);
  return area;
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Garden)
COMPILE_JSON(Sandbox::GardenSoils)
