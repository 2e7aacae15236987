#pragma once
#include "game/area/model/GrowthModel.h"
#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Snapshot of a plant, taken when the player selects it.
struct PlantStatusData : BaseItemData {
  Coordinate Coord;
  DateTime StartTime, GrowTime, ExpireTime;
  bool IsHarvestable = false, IsWaterable = false;
  double NextWaterableTime = 0;  // milliseconds until the plant can be watered; 0 or less: now
  int32_t WaterLevel = 0, PreciousLevel = 0;
  bool IsLuck = false;
  bool IsHelpable = false;  // whether the player may water the plant as a helper

  PlantStatusData() = default;
  PlantStatusData(Coordinate coord, const PlantModel& plant, std::string_view ownUserCode);
  void UpdateHarvestable(bool harvestable) { IsHarvestable = harvestable; }
};

}  // namespace Halvo
