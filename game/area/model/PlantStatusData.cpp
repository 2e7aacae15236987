#include "game/area/model/PlantStatusData.h"

namespace Halvo {

PlantStatusData::PlantStatusData(Coordinate coord, const PlantModel& plant, std::string_view ownUserCode)
    : Coord(coord),
      IsHarvestable(plant.IsHarvestable()),
      IsWaterable(plant.IsWaterable()),
      NextWaterableTime(plant.GetNextWaterableTime()),
      WaterLevel(plant.WaterLevel()),
      PreciousLevel(plant.PreciousLevel()),
      IsLuck(plant.IsLuck()),
      IsHelpable(plant.IsHelpable(ownUserCode)) {
  Type = "plant";
  Code = plant.Code;
  Name = plant.Name;
  if (const auto& time = plant.Time()) {
    StartTime = time->Start();
    GrowTime = time->Grow();
    ExpireTime = time->Expire();
  }
}

}  // namespace Halvo
