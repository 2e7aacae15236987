// What players do with plants, and the harvest boost.
#include "game/protocol/commands/Gardening.h"

#include "game/protocol/commands/GardenItems.h"
#include "sandbox/Events.h"
#include "sandbox/Fair.h"
#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

constexpr int64_t BOOST = 3 * MINUTE, BOOST_BY_EVENT = 2 * MINUTE;

bool Has(const std::vector<GridData>& grids, const GridData& one) {
  return std::ranges::any_of(
      grids, [&](const GridData& grid) { return grid.X == one.X && grid.Y == one.Y && grid.Z == one.Z; });
}

/// The cells that it can be done with. Somebody else may have been faster with some of them, so it is refused only if
/// none is left, for the reason of the last one.
template <class F> std::vector<GridData> Possible(const std::vector<GridData>& grids, F why) {
  constexpr size_t MAX = 28 * 28;
  if (grids.empty() || grids.size() > MAX) throw Refused("grids.badInput");
  std::vector<GridData> possible;
  const char* reason = nullptr;
  for (const GridData& grid : grids) {
    if (Has(possible, grid)) continue;
    const char* const fault = why(grid);
    if (fault) reason = fault;
    else possible.push_back(grid);
  }
  if (possible.empty()) throw Refused(reason);
  return possible;
}

std::string CellOf(const GridData& grid) { return Coordinate(grid.X, grid.Y, grid.Z).ToString(); }

template <class T> std::shared_ptr<T> At(const GridData& grid) {
  auto plant = std::make_shared<T>();
  plant->X = grid.X;
  plant->Y = grid.Y;
  plant->Z = grid.Z;
  return plant;
}

bool IsRipe(const PlantData& plant, int64_t now) { return plant.Time->Grow <= now; }

const char* WhyNotWater(const PlantData* plant, int64_t now) {
  if (!plant) return "grids.noPlant";
  if (IsRipe(*plant, now)) return "item.alreadyGrown";
  if (plant->Water.value_or(0) >= FULL_WATER) return "grids.alreadyFullWater";
  const int64_t wait = (plant->Time->Grow - plant->Time->Start) / 3;
  return now - plant->Time->Water.value_or(0) < wait ? "grids.failedWater" : nullptr;
}

// ---- harvest

/// What there is twice as much of for a while.
constexpr std::string_view DOUBLED = "material_harvest_turnip";

struct Boost {
  bool IsActive, IsDouble;

  Boost(const Game& game, const Diary& diary, int64_t now)
      : IsActive(now < diary.BoostEnd), IsDouble(now < game.State.DoubleEnd) {}
  int32_t Times(std::string_view code) const { return (IsActive ? 2 : 1) * (IsDouble && code == DOUBLED ? 2 : 1); }
};

/// Full water brings one rare thing. With luck there is one for certain, and one more for each watering.
int32_t RareOf(const PlantRow& row, const PlantData& plant, const Boost& boost) {
  const int32_t water = std::clamp(plant.Water.value_or(0), 0, FULL_WATER);
  return row.RareAlways + boost.IsActive + (plant.IsLuck() ? 1 + water : water / FULL_WATER);
}

/// How much has grown there.
int32_t Gather(Transaction& deed, const PlantData& plant, const Boost& boost, DataList<DropData>& drops) {
  const PlantRow* const row = Tables::Find(Tables::Get().Plants, plant.Code);
  if (!row) return 0;
  int32_t all = 0;
  for (auto& [code, count] : row->Gives) {
    const int32_t number = count * boost.Times(code) * (plant.IsLuck() ? 2 : 1);
    all += number;
    deed.Change<Diary>().Harvested[code] += number;
    drops.push_back(Give(deed, code, number));
  }
  const int32_t rare = RareOf(*row, plant, boost);
  if (rare > 0 && !row->Rare.empty()) drops.push_back(Give(deed, row->Rare, rare, "rare"));
  if (row->Exp > 0) drops.push_back(Give(deed, "garden", row->Exp));
  return all;
}

// ---- what players do in a garden

SoilPlantData PlantSeeds(Transaction& deed, const SoilPlantCommand& asked) {
  MustBeHome(deed);
  const PlantRow* const row = Tables::Find(Tables::Get().Plants, asked.Code.value_or(""));
  if (!row) throw Refused("soil.plantNotFound");
  if (LockOf(deed, *row)) throw Refused("shop.locked");
  GardenSoils& field = deed.Change<GardenSoils>();
  const auto grids = Possible(asked.Grids, [&](const GridData& grid) {
    const auto* const soil = field.Soils.Find(CellOf(grid));
    return !soil ? "soil.noSoil" : (*soil)->Plant ? "soil.plantFailed" : nullptr;
  });
  Pay(deed, {{"coin", row->Zoru}}, int32_t(grids.size()));
  SoilPlantData reply;
  reply.Code = deed.Code;
  for (const GridData& grid : grids) {
    reply.Plants.push_back(At<PlantPlacementData>(grid));
    reply.Plants.back()->Plant = Planted(*row, deed.Now, deed.World.SpeedFactor);
    (*field.Soils.Find(CellOf(grid)))->Plant = reply.Plants.back()->Plant;
  }
  deed.TellOthers(asked.CommandName, reply);
  ShowCoin(deed);
  AddTaskProgress(deed, "plant", row->Code, int32_t(grids.size()));
  return reply;
}

GridsWaterData WaterPlants(Transaction& deed, const GridsWaterCommand& asked) {
  MustBeHome(deed);
  const GardenSoils& field = deed.Change<GardenSoils>();
  const auto grids =
      Possible(asked.Grids, [&](const GridData& grid) { return WhyNotWater(field.PlantAt(CellOf(grid)), deed.Now); });
  deed.Change<Purse>().Tire(int32_t(grids.size()), deed.Now, deed.World.StaminaInterval());
  GridsWaterData reply;
  reply.Code = deed.Code;
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    plant.Water = plant.Water.value_or(0) + 1;
    plant.Time->Grow -= (plant.Time->Grow - plant.Time->Start) / 10;
    plant.Time->Water = deed.Now;
    reply.Plants.push_back(At<GridsWaterPlantData>(grid));
    reply.Plants.back()->Water = *plant.Water;
    reply.Plants.back()->Time = plant.Time;
    AddTaskProgress(deed, "water", plant.Code);
  }
  deed.TellOthers(asked.CommandName, reply);
  ShowStamina(deed, "water");
  return reply;
}

/// For the player, who may help so many plants in half a day, and for the owner, who reads of it.
void CountHelp(Transaction& deed, const std::string& owner, int32_t count) {
  Diary& diary = deed.Change<Diary>();
  const int64_t before = std::exchange(diary.HelpHalfDay, HalfDayOf(deed.Now));
  if (before != diary.HelpHalfDay) diary.Helps = 0;
  if (before / 2 != diary.HelpHalfDay / 2) diary.HelpsIn.clear();
  diary.Helps += count;
  diary.HelpsIn[deed.Me.Area] += count;
  diary.HasHelped = true;
  Relationships& theirs = deed.Change<Relationships>(owner);
  Relationships::Help& help = theirs.HelpedBy[deed.Code];
  help.Count += count;
  help.Time = deed.Now;
  theirs.Points += count;
  theirs.NewHelp += 1;
  deed.Change<Relationships>().Points += count;
}

GridsHelpData HelpOwner(Transaction& deed, const GridsHelpCommand& asked) {
  const std::string owner(OwnerOf(deed.Me.Area));
  if (owner.empty() || owner == deed.Code) throw Refused("help.unavailable");
  const GardenSoils& field = deed.Change<GardenSoils>(owner);
  auto grids = Possible(
      asked.Grids, [&](const GridData& grid) { return WhyNotHelp(field.PlantAt(CellOf(grid)), deed.Code, deed.Now); });
  auto left = HelpLeft(deed);
  if (std::min(left->Today, left->Area) <= 0) throw Refused("area.help.today");
  grids.resize(std::min(grids.size(), size_t(std::min(left->Today, left->Area))));
  const auto count = int32_t(grids.size());

  GridsHelpData reply;
  reply.Code = deed.Code;
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    plant.Water = plant.Water.value_or(0) + 1;
    plant.Help[deed.Code] = deed.Now;
    reply.Plants.push_back(At<GridsHelpPlantData>(grid));
    reply.Plants.back()->Water = *plant.Water;
    reply.Plants.back()->Code = plant.Code;
    reply.Plants.back()->Help = plant.Help;
  }

  CountHelp(deed, owner, count);
  deed.TellOthers(asked.CommandName, reply);
  reply.Drops = Give(deed, Amounts{{"coin", 2 * count}, {"material_kindness_normal", count}});
  reply.Left = HelpLeft(deed);
  for (const auto& plant : reply.Plants) AddTaskProgress(deed, "help", plant->Code);
  return reply;
}

std::shared_ptr<GridsHarvestAbundanceData> FillGauge(Transaction& deed, int32_t apples) {
  Diary& diary = deed.Change<Diary>();
  const int32_t before = diary.Apples;
  diary.Apples = std::min(before + apples, Diary::FULL_GAUGE);
  const AbundanceData gauge = GaugeOf(deed);
  auto filled = std::make_shared<GridsHarvestAbundanceData>();
  filled->Add = diary.Apples - before;
  filled->Current = gauge.Current;
  filled->Max = gauge.Max;
  filled->Expire = gauge.Expire;
  filled->IsActive = gauge.IsActive;
  filled->IsEvent = gauge.IsEvent;
  filled->IsEventApplied = gauge.IsEventApplied;
  return filled;
}

GridsHarvestData HarvestPlants(Transaction& deed, const GridsHarvestCommand& asked) {
  MustBeHome(deed);
  const GardenSoils& field = deed.Change<GardenSoils>();
  const auto grids = Possible(asked.Grids, [&](const GridData& grid) {
    const PlantData* const plant = field.PlantAt(CellOf(grid));
    return !plant ? "grids.noPlant" : !IsRipe(*plant, deed.Now) ? "grids.notHarvestable" : nullptr;
  });
  deed.Change<Purse>().Tire(int32_t(grids.size()), deed.Now, deed.World.StaminaInterval());
  GridsHarvestData reply;
  reply.Code = deed.Code;
  const Boost boost(deed.World, deed.Read<Diary>(), deed.Now);
  DataList<DropData> drops;
  int32_t harvested = 0;
  for (const GridData& grid : grids) {
    auto& plant = (*field.Soils.Find(CellOf(grid)))->Plant;
    harvested += Gather(deed, *plant, boost, drops);
    AddTaskProgress(deed, "harvest", plant->Code);
    plant.reset();
    reply.Plants.push_back(At<GridsHarvestPlantData>(grid));
  }
  deed.TellOthers(asked.CommandName, reply);

  reply.Drops = std::move(drops);
  reply.Abundance = FillGauge(deed, boost.IsActive ? 0 : harvested);
  ShowStamina(deed, "harvest");
  return reply;
}

const char* WhyNotUse(std::string_view kind, const PlantData* plant, int64_t now) {
  if (!plant) return "grids.noPlant";
  if (kind == "luck") return plant->IsLuck() ? "item.alreadyLuck" : nullptr;
  if (kind == "shizukusan") return plant->Water.value_or(0) >= FULL_WATER ? "grids.alreadyFullWater" : nullptr;
  return IsRipe(*plant, now) ? "item.alreadyGrown" : nullptr;
}

void Use(const Transaction& deed, std::string_view kind, const ItemRow& item, PlantData& plant) {
  if (kind == "luck") plant.Luck = std::make_shared<Record>();
  if (kind == "boost") plant.Time->Grow = std::max(deed.Now, plant.Time->Grow - deed.World.Span(item.Power * MINUTE));
  if (kind == "shizukusan") {
    plant.Water = FULL_WATER;
    plant.Time->Water = deed.Now;
  }
}

GridsItemUseData UseItem(Transaction& deed, const GridsItemUseCommand& asked) {
  MustBeHome(deed);
  const std::string code = asked.Code.value_or("");
  const ItemRow* const item = Tables::Find(Tables::Get().Items, code);
  const std::string_view kind = CategoryOf(code);
  if (!item || (kind != "boost" && kind != "luck" && kind != "shizukusan")) throw Refused("item.notUsable");
  const GardenSoils& field = deed.Change<GardenSoils>();
  const auto grids = Possible(
      asked.Grids, [&](const GridData& grid) { return WhyNotUse(kind, field.PlantAt(CellOf(grid)), deed.Now); });
  Bag& bag = deed.Change<Bag>();
  bag.Take(code, int32_t(grids.size()), deed.Now);

  GridsItemUseData reply;
  reply.Code = deed.Code;
  reply.Item = code;
  reply.Motion = item->Motion;
  reply.Left = bag.Count(code, deed.Now);
  reply.UsedAmount = int32_t(grids.size());
  const auto show = [&](const GridData& grid, const PlantData& plant, bool isUnused) {
    auto changed = At<SoilItemPlantData>(grid);
    static_cast<PlantData&>(*changed) = plant;
    changed->IsUnused = isUnused;
    reply.Plants.push_back(std::move(changed));
  };
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    Use(deed, kind, *item, plant);
    show(grid, plant, false);
  }
  // The player hears that some had enough water.
  for (const GridData& grid : asked.Grids) {
    const PlantData* const plant = kind == "shizukusan" ? field.PlantAt(CellOf(grid)) : nullptr;
    if (plant && !Has(grids, grid)) show(grid, *plant, true);
  }
  deed.TellOthers(asked.CommandName, reply);
  AddTaskProgress(deed, "use", code, reply.UsedAmount);
  return reply;
}

// ---- what can be planted

std::shared_ptr<GardeningItemData> ToItem(Transaction& deed, const PlantRow& row) {
  auto item = MakeItem<GardeningItemData>(row.Code);
  item->Category = CategoryOf(row.Code);
  item->Price = std::make_shared<GardeningItemPriceData>();
  item->Price->Coin = item->Price->OriginalPrice = row.Zoru;
  item->Plant = std::make_shared<GardeningItemPlantData>();
  item->Plant->Time = std::make_shared<PlantTimeData>();
  item->Plant->Time->Grow = deed.World.Span(row.Minutes * MINUTE) / SECOND;
  ShowLock(deed, row, *item);
  return item;
}

template <class F>
ItemListGardenItemData ListPlants(Transaction& deed, std::string type, int32_t page, int32_t size, F fits) {
  DataList<GardeningItemData> items;
  for (const PlantRow& row : Tables::Get().Plants) {
    if (fits(row)) items.push_back(ToItem(deed, row));
  }
  ItemListGardenItemData reply;
  reply.Type = std::move(type);
  Paginate(reply, std::move(items), page, size);
  reply.Max = reply.Total;
  return reply;
}

}  // namespace

void ReadGauge(Transaction& deed, AbundanceData& gauge) {
  const WorldState& world = deed.World.State;
  const Diary& diary = deed.Read<Diary>();
  const Boost boost(deed.World, diary, deed.Now);
  gauge.IsAvailable = true;
  gauge.Current = diary.Apples;
  gauge.Max = Diary::FULL_GAUGE;
  gauge.IsActive = boost.IsActive;
  gauge.Expire = boost.IsActive ? double(diary.BoostEnd) : 0;
  gauge.IsEvent = deed.Now < world.BoostEventEnd;
  gauge.IsEventApplied = boost.IsActive && diary.IsLongBoost;
  gauge.IsMagnification = boost.IsDouble;
  if (boost.IsDouble) gauge.EventMagnification = DoubleHarvest(deed.World);
}

std::shared_ptr<AbundanceEventMagnificationData> DoubleHarvest(const Game& game) {
  auto news = std::make_shared<AbundanceEventMagnificationData>();
  news->Effect = 2;
  news->Code = DOUBLED;
  news->Name = MakeItem(DOUBLED)->Name;
  news->Term = TermFrom(game.State.DoubleStart, game.State.DoubleEnd);
  return news;
}

std::shared_ptr<AbundanceDetailEventData> LongerBoosts(const Game& game) {
  auto news = std::make_shared<AbundanceDetailEventData>();
  news->EffectTime = double(game.Span(BOOST_BY_EVENT));
  news->Term = TermFrom(0, game.State.BoostEventEnd);
  return news;
}

COMMANDS(Gardening) {
  game.Add(PlantSeeds);
  game.Add(WaterPlants);
  game.Add(HelpOwner);
  game.Add(HarvestPlants);
  game.Add(UseItem);

  // ---- the harvest boost

  game.Add([](Transaction& deed, const AbundanceStatusCommand&) { return GaugeOf<AbundanceStatusData>(deed); });
  game.Add([&](Transaction& deed, const AbundanceDetailCommand&) {
    auto reply = GaugeOf<AbundanceDetailData>(deed);
    reply.BaseTime = double(game.Span(BOOST));
    if (reply.IsEvent) reply.Event = LongerBoosts(game);
    return reply;
  });
  game.Add([&](Transaction& deed, const AbundanceStartCommand&) {
    Diary& diary = deed.Change<Diary>();
    if (deed.Now < diary.BoostEnd) throw Refused("abundance.alreadyActive");
    if (diary.Apples < Diary::FULL_GAUGE) throw Refused("request.invalid");
    diary.Apples = 0;
    diary.BoostFrom = deed.Now;
    diary.IsLongBoost = deed.Now < game.State.BoostEventEnd;
    diary.BoostEnd = deed.Now + game.Span(BOOST + (diary.IsLongBoost ? BOOST_BY_EVENT : 0));
    AddTaskProgress(deed, "abundance");
    return GaugeOf<AbundanceStartData>(deed);
  });

  // ---- what can be planted

  game.Add([](Transaction& deed, const ItemListGardenItemCommand& asked) {
    const std::string type = asked.Type.value_or("");
    return ListPlants(deed, type, asked.Page, asked.Size,
                      [&](const PlantRow& row) { return CategoryOf(row.Code) == type; });
  });
  game.Add([](Transaction& deed, const ItemGardenRecommendListCommand& asked) {
    constexpr int32_t BEGINNER = 5;
    const bool isBeginner = deed.Read<Purse>().Level() < BEGINNER;
    const Wishes found(deed, "get");  // also for the crystal that comes beside the harvest
    return ListPlants(deed, asked.Type.value_or(""), asked.Page, asked.Size, [&](const PlantRow& row) {
      const bool isFound = !row.Rare.empty() && found.For(row.Rare) > 0;
      return (row.Fair && IsFairOpen(deed.World)) || (isBeginner && (row.Recommended || isFound));
    });
  });
  game.Add([](Transaction& deed, const ItemGardenTargetListCommand& asked) {
    const auto& [codes, word] = asked.Narrow;
    ItemListGardenItemData reply = ListPlants(deed, "", asked.Page, asked.Size, [&](const PlantRow& row) {
      const bool isListed = codes.empty() || std::ranges::find(codes, row.Code) != codes.end();
      return isListed && row.Name.find(word) != row.Name.npos;
    });
    // As they were asked for: the latest first.
    std::ranges::stable_sort(reply.List, {}, [&](auto& item) { return std::ranges::find(codes, item->Code); });
    return reply;
  });
}

}  // namespace Sandbox
