#pragma once
#include "game/area/model/GrowthModel.h"
#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"

namespace Halvo {

/// A plant as it was when the player chose it.
struct PlantStatusData : BaseItemData {
  Coordinate Coord;
  DateTime StartTime, GrowTime, ExpireTime;
  bool IsHarvestable = false, IsWaterable = false;
  double NextWaterableTime = 0;  // milliseconds
  int32_t WaterLevel = 0, PreciousLevel = 0;
  bool IsLuck = false;
  bool IsHelpable = false;  // by the player

  PlantStatusData() = default;
  PlantStatusData(Coordinate coord, const PlantModel& plant, std::string_view ownUserCode);
  void UpdateHarvestable(bool harvestable) { IsHarvestable = harvestable; }
};

}  // namespace Halvo
