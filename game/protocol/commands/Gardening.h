#pragma once
// Commands for gardening. Each acts on several cells at once. The answers are also sent as pushes to the other players
// in the area.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

struct GridData : Record {
  int32_t X = 0, Y = 0, Z = 0;

  GridData() = default;
  GridData(int32_t x, int32_t y, int32_t z) : X(x), Y(y), Z(z) {}
  void Describe(auto& field) { FIELDS(field, X, Y, Z); }
};

// ---- planting

struct PlantPlacementData : Record {
  int32_t X = 0, Y = 0, Z = 0;
  std::shared_ptr<PlantData> Plant;

  void Describe(auto& field) { FIELDS(field, X, Y, Z, Plant); }
};
struct SoilPlantData : ResponseData {
  std::string Code;  // code of the player, as in all answers of this file
  DataList<PlantPlacementData> Plants;

  void Describe(auto& field) { FIELDS(field, Code, Plants); }
};
struct SoilPlantCommand : Command<"soil.plant", SoilPlantData> {
  std::optional<std::string> Code;  // code of the seed
  std::vector<GridData> Grids;

  void Describe(auto& field) { FIELDS(field, Code, Grids); }
};

// ---- watering

struct GridsWaterPlantData : Record {
  int32_t X = 0, Y = 0, Z = 0, Water = 0;
  std::shared_ptr<PlantTimeData> Time;

  void Describe(auto& field) { FIELDS(field, X, Y, Z, Water, Time); }
};
struct GridsWaterData : ResponseData, WithDrops {
  std::string Code;
  DataList<GridsWaterPlantData> Plants;

  void Describe(auto& field) { FIELDS(field, Code, Plants, Drops); }
};
/// Costs one stamina point per plant, as harvesting does. The client doesn't let players choose more plants than they
/// have points.
struct GridsWaterCommand : Command<"grids.water", GridsWaterData> {
  std::vector<GridData> Grids;

  void Describe(auto& field) { FIELDS(field, Grids); }
};

// ---- helping in another player's garden

struct GridsHelpPlantData : Record {
  int32_t X = 0, Y = 0, Z = 0, Water = 0;
  std::string Code;
  OrderedMap<int64_t> Help;  // when each player last helped, by player code

  void Describe(auto& field) { FIELDS(field, X, Y, Z, Water, Code, Help); }
};
struct GridsHelpData : ResponseData, WithDrops {
  std::string Code;
  DataList<GridsHelpPlantData> Plants;
  std::shared_ptr<HelpLeftData> Left;

  void Describe(auto& field) { FIELDS(field, Code, Plants, Drops, Left); }
};
struct GridsHelpCommand : Command<"grids.help", GridsHelpData> {
  std::vector<GridData> Grids;

  void Describe(auto& field) { FIELDS(field, Grids); }
};

// ---- harvesting

struct GridsHarvestPlantData : Record {
  int32_t X = 0, Y = 0, Z = 0;

  void Describe(auto& field) { FIELDS(field, X, Y, Z); }
};
/// Harvest boost gauge after the harvest.
struct GridsHarvestAbundanceData : Record {
  int32_t Add = 0, Current = 0, Max = 0;
  double Expire = 0;
  bool IsActive = false, IsEvent = false, IsEventApplied = false;

  void Describe(auto& field) { FIELDS(field, Add, Current, Max, Expire, IsActive, IsEvent, IsEventApplied); }
};
struct GridsHarvestData : ResponseData, WithDrops {
  std::string Code;
  DataList<GridsHarvestPlantData> Plants;
  std::shared_ptr<GridsHarvestAbundanceData> Abundance;

  void Describe(auto& field) { FIELDS(field, Code, Plants, Drops, Abundance); }
};
struct GridsHarvestCommand : Command<"grids.harvest", GridsHarvestData> {
  std::vector<GridData> Grids;

  void Describe(auto& field) { FIELDS(field, Grids); }
};

// ---- using items on plants

struct SoilItemPlantData : PlantData {
  int32_t X = 0, Y = 0, Z = 0;
  bool IsUnused = false;  // the item had no effect on this plant

  void Describe(auto& field) {
    PlantData::Describe(field);
    FIELDS(field, X, Y, Z, IsUnused);
  }
};
struct GridsItemUseData : ResponseData {
  std::string Code, Item, Motion;
  int32_t Left = 0;  // remaining items of this kind
  DataList<SoilItemPlantData> Plants;
  int32_t UsedAmount = 0;

  void Describe(auto& field) { FIELDS(field, Code, Item, Motion, Left, Plants, UsedAmount); }
};
struct GridsItemUseCommand : Command<"grids.item.use", GridsItemUseData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;
  std::vector<GridData> Grids;
  int32_t UserX = 0, UserY = 0, UserZ = 0;

  void Describe(auto& field) { FIELDS(field, Code, Grids, UserX, UserY, UserZ); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::SoilPlantData)
COMPILED_RECORD(Halvo::GridsWaterData)
COMPILED_RECORD(Halvo::GridsHelpData)
COMPILED_RECORD(Halvo::GridsHarvestData)
COMPILED_RECORD(Halvo::GridsItemUseData)
