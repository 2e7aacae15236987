// Commands of gardening and the harvest boost.
#include "game/protocol/commands/Gardening.h"

#include "game/protocol/commands/GardenItems.h"
#include "sandbox/Events.h"
#include "sandbox/Fair.h"
#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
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

/// Returns the cells to which the command can be applied. Throws Refused with the last reason if there are none: others
/// may have been faster with some of the cells.
template <class F> std::vector<GridData> UsableCells(const std::vector<GridData>& grids, F refusal) {
  constexpr size_t MAX = 28 * 28;
  if (grids.empty() || grids.size() > MAX) throw Refused("grids.badInput");
  std::vector<GridData> possible;
  const char* reason = nullptr;
  for (const GridData& grid : grids) {
    if (Has(possible, grid)) continue;
    const char* const fault = refusal(grid);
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

const char* WaterRefusal(const PlantData* plant, int64_t now) {
  if (!plant) return "grids.noPlant";
  if (IsRipe(*plant, now)) return "item.alreadyGrown";
  if (plant->Water.value_or(0) >= FULL_WATER) return "grids.alreadyFullWater";
  const int64_t wait = (plant->Time->Grow - plant->Time->Start) / 3;
  return now - plant->Time->Water.value_or(0) < wait ? "grids.failedWater" : nullptr;
}

// ---- Harvest

/// Crop that the event doubles.
constexpr std::string_view DOUBLED = "material_harvest_turnip";

struct Boost {
  bool IsActive, IsDouble;

  Boost(const Game& game, const Diary& diary, int64_t now)
      : IsActive(now < diary.BoostEnd), IsDouble(now < game.State.DoubleEnd) {}
  int32_t Times(std::string_view code) const { return (IsActive ? 2 : 1) * (IsDouble && code == DOUBLED ? 2 : 1); }
};

/// Returns the number of rare items. Full water adds one. Luck adds one, and one more for each watering.
int32_t RareOf(const PlantRow& row, const PlantData& plant, const Boost& boost) {
  const int32_t water = std::clamp(plant.Water.value_or(0), 0, FULL_WATER);
  return row.RareAlways + boost.IsActive + (plant.IsLuck() ? 1 + water : water / FULL_WATER);
}

/// Gives the harvest of a plant to the player. Returns the number of crops.
int32_t GiveHarvest(Transaction& transaction, const PlantData& plant, const Boost& boost, DataList<DropData>& drops) {
  const PlantRow* const row = Tables::Find(Tables::Get().Plants, plant.Code);
  if (!row) return 0;
  int32_t all = 0;
  for (auto& [code, count] : row->Gives) {
    const int32_t number = count * boost.Times(code) * (plant.IsLuck() ? 2 : 1);
    all += number;
    transaction.Change<Diary>().Harvested[code] += number;
    drops.push_back(Give(transaction, code, number));
  }
  const int32_t rare = RareOf(*row, plant, boost);
  if (rare > 0 && !row->Rare.empty()) drops.push_back(Give(transaction, row->Rare, rare, "rare"));
  if (row->Exp > 0) drops.push_back(Give(transaction, "garden", row->Exp));
  return all;
}

// ---- Gardening

SoilPlantData PlantSeeds(Transaction& transaction, const SoilPlantCommand& command) {
  RequireHome(transaction);
  const PlantRow* const row = Tables::Find(Tables::Get().Plants, command.Code.value_or(""));
  if (!row) throw Refused("soil.plantNotFound");
  if (LockOf(transaction, *row)) throw Refused("shop.locked");
  GardenSoils& field = transaction.Change<GardenSoils>();
  const auto grids = UsableCells(command.Grids, [&](const GridData& grid) {
    const auto* const soil = field.Soils.Find(CellOf(grid));
    return !soil ? "soil.noSoil" : (*soil)->Plant ? "soil.plantFailed" : nullptr;
  });
  Pay(transaction, {{"coin", row->Zoru}}, int32_t(grids.size()));
  SoilPlantData reply;
  reply.Code = transaction.Code;
  for (const GridData& grid : grids) {
    reply.Plants.push_back(At<PlantPlacementData>(grid));
    reply.Plants.back()->Plant = MakePlant(*row, transaction.Now, transaction.World.SpeedFactor);
    (*field.Soils.Find(CellOf(grid)))->Plant = reply.Plants.back()->Plant;
  }
  transaction.PushToOthers(command.CommandName, reply);
  ShowCoin(transaction);
  AddTaskProgress(transaction, "plant", row->Code, int32_t(grids.size()));
  return reply;
}

GridsWaterData WaterPlants(Transaction& transaction, const GridsWaterCommand& command) {
  RequireHome(transaction);
  const GardenSoils& field = transaction.Change<GardenSoils>();
  const auto grids = UsableCells(
      command.Grids, [&](const GridData& grid) { return WaterRefusal(field.PlantAt(CellOf(grid)), transaction.Now); });
  transaction.Change<Purse>().SpendStamina(int32_t(grids.size()), transaction.Now, transaction.World.StaminaInterval());
  GridsWaterData reply;
  reply.Code = transaction.Code;
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    plant.Water = plant.Water.value_or(0) + 1;
    plant.Time->Grow -= (plant.Time->Grow - plant.Time->Start) / 10;
    plant.Time->Water = transaction.Now;
    reply.Plants.push_back(At<GridsWaterPlantData>(grid));
    reply.Plants.back()->Water = *plant.Water;
    reply.Plants.back()->Time = plant.Time;
    AddTaskProgress(transaction, "water", plant.Code);
  }
  transaction.PushToOthers(command.CommandName, reply);
  ShowStamina(transaction, "water");
  return reply;
}

/// Counts towards the player's limit per half day, and adds to the owner's list of helpers.
void CountHelp(Transaction& transaction, const std::string& owner, int32_t count) {
  Diary& diary = transaction.Change<Diary>();
  const int64_t before = std::exchange(diary.HelpHalfDay, HalfDayOf(transaction.Now));
  if (before != diary.HelpHalfDay) diary.Helps = 0;
  if (before / 2 != diary.HelpHalfDay / 2) diary.HelpsIn.clear();
  diary.Helps += count;
  diary.HelpsIn[transaction.Client.Area] += count;
  diary.HasHelped = true;
  Relationships& theirs = transaction.Change<Relationships>(owner);
  Relationships::Help& help = theirs.HelpedBy[transaction.Code];
  help.Count += count;
  help.Time = transaction.Now;
  theirs.Points += count;
  if (theirs.NewHelp++ == 0) PushBadgeCheck(transaction, owner);
  transaction.Change<Relationships>().Points += count;
}

GridsHelpData HelpOwner(Transaction& transaction, const GridsHelpCommand& command) {
  const std::string owner(OwnerOf(transaction.Client.Area));
  if (owner.empty() || owner == transaction.Code) throw Refused("help.unavailable");
  const GardenSoils& field = transaction.Change<GardenSoils>(owner);
  auto grids = UsableCells(command.Grids, [&](const GridData& grid) {
    return HelpRefusal(field.PlantAt(CellOf(grid)), transaction.Code, transaction.Now);
  });
  auto left = HelpLeft(transaction);
  if (std::min(left->Today, left->Area) <= 0) throw Refused("area.help.today");
  grids.resize(std::min(grids.size(), size_t(std::min(left->Today, left->Area))));
  const auto count = int32_t(grids.size());

  GridsHelpData reply;
  reply.Code = transaction.Code;
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    plant.Water = plant.Water.value_or(0) + 1;
    plant.Help[transaction.Code] = transaction.Now;
    reply.Plants.push_back(At<GridsHelpPlantData>(grid));
    reply.Plants.back()->Water = *plant.Water;
    reply.Plants.back()->Code = plant.Code;
    reply.Plants.back()->Help = plant.Help;
  }

  CountHelp(transaction, owner, count);
  transaction.PushToOthers(command.CommandName, reply);
  reply.Drops = Give(transaction, Amounts{{"coin", 2 * count}, {"material_kindness_normal", count}});
  reply.Left = HelpLeft(transaction);
  for (const auto& plant : reply.Plants) AddTaskProgress(transaction, "help", plant->Code);
  return reply;
}

std::shared_ptr<GridsHarvestAbundanceData> FillGauge(Transaction& transaction, int32_t apples) {
  Diary& diary = transaction.Change<Diary>();
  const int32_t before = diary.Apples;
  diary.Apples = std::min(before + apples, Diary::FULL_GAUGE);
  const AbundanceData gauge = GaugeOf(transaction);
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

GridsHarvestData HarvestPlants(Transaction& transaction, const GridsHarvestCommand& command) {
  RequireHome(transaction);
  const GardenSoils& field = transaction.Change<GardenSoils>();
  const auto grids = UsableCells(command.Grids, [&](const GridData& grid) {
    const PlantData* const plant = field.PlantAt(CellOf(grid));
    return !plant ? "grids.noPlant" : !IsRipe(*plant, transaction.Now) ? "grids.notHarvestable" : nullptr;
  });
  transaction.Change<Purse>().SpendStamina(int32_t(grids.size()), transaction.Now, transaction.World.StaminaInterval());
  GridsHarvestData reply;
  reply.Code = transaction.Code;
  const Boost boost(transaction.World, transaction.Read<Diary>(), transaction.Now);
  DataList<DropData> drops;
  int32_t harvested = 0;
  for (const GridData& grid : grids) {
    auto& plant = (*field.Soils.Find(CellOf(grid)))->Plant;
    harvested += GiveHarvest(transaction, *plant, boost, drops);
    AddTaskProgress(transaction, "harvest", plant->Code);
    plant.reset();
    reply.Plants.push_back(At<GridsHarvestPlantData>(grid));
  }
  transaction.PushToOthers(command.CommandName, reply);

  reply.Drops = std::move(drops);
  reply.Abundance = FillGauge(transaction, boost.IsActive ? 0 : harvested);
  ShowStamina(transaction, "harvest");
  return reply;
}

const char* ItemRefusal(std::string_view kind, const PlantData* plant, int64_t now) {
  if (!plant) return "grids.noPlant";
  if (kind == "luck") return plant->IsLuck() ? "item.alreadyLuck" : nullptr;
  if (kind == "shizukusan") return plant->Water.value_or(0) >= FULL_WATER ? "grids.alreadyFullWater" : nullptr;
  return IsRipe(*plant, now) ? "item.alreadyGrown" : nullptr;
}

void Use(const Transaction& transaction, std::string_view kind, const ItemRow& item, PlantData& plant) {
  if (kind == "luck") plant.Luck = std::make_shared<Record>();
  if (kind == "boost")
    plant.Time->Grow =
        std::max(transaction.Now, plant.Time->Grow - transaction.World.ScaledDuration(item.Power * MINUTE));
  if (kind == "shizukusan") {
    plant.Water = FULL_WATER;
    plant.Time->Water = transaction.Now;
  }
}

GridsItemUseData UseItem(Transaction& transaction, const GridsItemUseCommand& command) {
  RequireHome(transaction);
  const std::string code = command.Code.value_or("");
  const ItemRow* const item = Tables::Find(Tables::Get().Items, code);
  const std::string_view kind = CategoryOf(code);
  if (!item || (kind != "boost" && kind != "luck" && kind != "shizukusan")) throw Refused("item.notUsable");
  const GardenSoils& field = transaction.Change<GardenSoils>();
  const auto grids = UsableCells(command.Grids, [&](const GridData& grid) {
    return ItemRefusal(kind, field.PlantAt(CellOf(grid)), transaction.Now);
  });
  Bag& bag = transaction.Change<Bag>();
  bag.Take(code, int32_t(grids.size()), transaction.Now);

  GridsItemUseData reply;
  reply.Code = transaction.Code;
  reply.Item = code;
  reply.Motion = item->Motion;
  reply.Left = bag.Count(code, transaction.Now);
  reply.UsedAmount = int32_t(grids.size());
  const auto show = [&](const GridData& grid, const PlantData& plant, bool isUnused) {
    auto changed = At<SoilItemPlantData>(grid);
    static_cast<PlantData&>(*changed) = plant;
    changed->IsUnused = isUnused;
    reply.Plants.push_back(std::move(changed));
  };
  for (const GridData& grid : grids) {
    PlantData& plant = *field.PlantAt(CellOf(grid));
    Use(transaction, kind, *item, plant);
    show(grid, plant, false);
  }
  // The reply also lists plants that already had enough water.
  for (const GridData& grid : command.Grids) {
    const PlantData* const plant = kind == "shizukusan" ? field.PlantAt(CellOf(grid)) : nullptr;
    if (plant && !Has(grids, grid)) show(grid, *plant, true);
  }
  transaction.PushToOthers(command.CommandName, reply);
  AddTaskProgress(transaction, "use", code, reply.UsedAmount);
  return reply;
}

// ---- Seeds

std::shared_ptr<GardeningItemData> ToItem(Transaction& transaction, const PlantRow& row) {
  auto item = MakeItem<GardeningItemData>(row.Code);
  item->Category = CategoryOf(row.Code);
  item->Price = std::make_shared<GardeningItemPriceData>();
  item->Price->Coin = item->Price->OriginalPrice = row.Zoru;
  item->Plant = std::make_shared<GardeningItemPlantData>();
  item->Plant->Time = std::make_shared<PlantTimeData>();
  item->Plant->Time->Grow = transaction.World.ScaledDuration(row.Minutes * MINUTE) / SECOND;
  ShowLock(transaction, row, *item);
  return item;
}

template <class F>
ItemListGardenItemData ListPlants(Transaction& transaction, std::string type, int32_t page, int32_t size, F matches) {
  DataList<GardeningItemData> items;
  for (const PlantRow& row : Tables::Get().Plants) {
    if (matches(row)) items.push_back(ToItem(transaction, row));
  }
  ItemListGardenItemData reply;
  reply.Type = std::move(type);
  Paginate(reply, std::move(items), page, size);
  reply.Max = reply.Total;
  return reply;
}

}  // namespace

void FillGauge(Transaction& transaction, AbundanceData& gauge) {
  const WorldState& world = transaction.World.State;
  const Diary& diary = transaction.Read<Diary>();
  const Boost boost(transaction.World, diary, transaction.Now);
  gauge.IsAvailable = true;
  gauge.Current = diary.Apples;
  gauge.Max = Diary::FULL_GAUGE;
  gauge.IsActive = boost.IsActive;
  gauge.Expire = boost.IsActive ? double(diary.BoostEnd) : 0;
  gauge.IsEvent = transaction.Now < world.BoostEventEnd;
  gauge.IsEventApplied = boost.IsActive && diary.IsLongBoost;
  gauge.IsMagnification = boost.IsDouble;
  if (boost.IsDouble) gauge.EventMagnification = DoubleHarvest(transaction.World);
}

std::shared_ptr<AbundanceEventMagnificationData> DoubleHarvest(const Game& game) {
  auto push = std::make_shared<AbundanceEventMagnificationData>();
  push->Effect = 2;
  push->Code = DOUBLED;
  push->Name = MakeItem(DOUBLED)->Name;
  push->Term = TermFrom(game.State.DoubleStart, game.State.DoubleEnd);
  return push;
}

std::shared_ptr<AbundanceDetailEventData> LongerBoosts(const Game& game) {
  auto push = std::make_shared<AbundanceDetailEventData>();
  push->EffectTime = double(game.ScaledDuration(BOOST_BY_EVENT));
  push->Term = TermFrom(0, game.State.BoostEventEnd);
  return push;
}

COMMANDS(Gardening) {
  game.Add(PlantSeeds);
  game.Add(WaterPlants);
  game.Add(HelpOwner);
  game.Add(HarvestPlants);
  game.Add(UseItem);

  // ---- Harvest boost

  game.Add([](Transaction& transaction, const AbundanceStatusCommand&) {
    return GaugeOf<AbundanceStatusData>(transaction);
  });
  game.Add([&](Transaction& transaction, const AbundanceDetailCommand&) {
    auto reply = GaugeOf<AbundanceDetailData>(transaction);
    reply.BaseTime = double(game.ScaledDuration(BOOST));
    if (reply.IsEvent) reply.Event = LongerBoosts(game);
    return reply;
  });
  game.Add([&](Transaction& transaction, const AbundanceStartCommand&) {
    Diary& diary = transaction.Change<Diary>();
    if (transaction.Now < diary.BoostEnd) throw Refused("abundance.alreadyActive");
    if (diary.Apples < Diary::FULL_GAUGE) throw Refused("request.invalid");
    diary.Apples = 0;
    diary.BoostFrom = transaction.Now;
    diary.IsLongBoost = transaction.Now < game.State.BoostEventEnd;
    diary.BoostEnd = transaction.Now + game.ScaledDuration(BOOST + (diary.IsLongBoost ? BOOST_BY_EVENT : 0));
    AddTaskProgress(transaction, "abundance");
    return GaugeOf<AbundanceStartData>(transaction);
  });

  // ---- Seeds

  game.Add([](Transaction& transaction, const ItemListGardenItemCommand& command) {
    const std::string type = command.Type.value_or("");
    return ListPlants(transaction, type, command.Page, command.Size,
                      [&](const PlantRow& row) { return CategoryOf(row.Code) == type; });
  });
  game.Add([](Transaction& transaction, const ItemGardenRecommendListCommand& command) {
    constexpr int32_t BEGINNER = 5;
    const bool isBeginner = transaction.Read<Purse>().Level() < BEGINNER;
    const bool isFair = IsFairOpen(transaction.World) && !transaction.Read<Player>().IsTutorial;
    const QuestDemand planted(transaction, "plant"), harvested(transaction, "harvest");
    const QuestDemand found(transaction, "get");  // includes rare items of the harvest
    return ListPlants(transaction, command.Type.value_or(""), command.Page, command.Size, [&](const PlantRow& row) {
      const bool isFound = !row.Rare.empty() && found.For(row.Rare) > 0;
      return planted.IsNamed(row.Code) || harvested.IsNamed(row.Code) || (row.Fair && isFair) ||
             (isBeginner && (row.Recommended || isFound));
    });
  });
  game.Add([](Transaction& transaction, const ItemGardenTargetListCommand& command) {
    const auto& [codes, word] = command.Narrow;
    ItemListGardenItemData reply = ListPlants(transaction, "", command.Page, command.Size, [&](const PlantRow& row) {
      const bool isListed = codes.empty() || std::ranges::find(codes, row.Code) != codes.end();
      return isListed && row.Name.find(word) != row.Name.npos;
    });
    // Keeps the order of `codes`, in which the plant that was sown last comes first.
    std::ranges::stable_sort(reply.List, {}, [&](auto& item) { return std::ranges::find(codes, item->Code); });
    return reply;
  });
}

}  // namespace Sandbox
