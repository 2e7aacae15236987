#include "game/area/model/AreaResponse.h"

#include <stdexcept>

#include "game/area/model/AreaUtility.h"

namespace Halvo {
namespace {

template <class T> const T& Need(const std::shared_ptr<T>& part, const char* what) {
  if (!part) throw std::invalid_argument(std::string("an area without ") + what);
  return *part;
}

template <class T> T& NewAt(OrderedMap<T, Coordinate>& map, const std::string& key) {
  const Coordinate coord = Coordinate::From(key);
  if (map.Has(coord)) throw std::invalid_argument("two things are at " + coord.ToString());
  return map[coord];
}

}  // namespace

AreaResponse::PlantData AreaResponse::ReadPlant(const Halvo::PlantData& plant) {
  const PlantTimeData& time = Need(plant.Time, "a plant's times");
  return {.Code = plant.Code,
          .Name = plant.Name,
          .Time = GrowthTimestamps(time),
          .Water = plant.Water,
          .Precious = plant.Precious,
          .Luck = plant.IsLuck(),
          .LastWaterTime = time.Water,
          .Help = plant.Help};
}

AreaResponse::AreaResponse(const AreaEnterAreaData& area)
    : Sky(area.Sky), Background(area.Background), Foreground(area.Foreground), Foundation(area.Foundation) {
  const auto& size = Need(area.Size, "a size");
  Size = {size.Width, size.Depth};
  const AreaPortalData& portal = Need(area.Portal, "a portal");
  Portal.Direction = portal.Direction;
  if (AreaUtility::PlaceAt(portal.X, portal.Y, portal.Z)) {  // otherwise avatars enter at cell 0, 0
    std::tie(Portal.X, Portal.Y, Portal.Z) = std::tie(portal.X, portal.Y, portal.Z);
  }
  for (auto& [key, soil] : area.Soils) {
    if (!soil) continue;
    SoilData& to = NewAt(Soils, key);
    to.Code = soil->Code;
    if (soil->Plant) to.Plant = ReadPlant(*soil->Plant);
  }
  for (auto& [key, furniture] : area.Furnitures) {
    if (furniture) NewAt(Furnitures, key) = {furniture->Code, furniture->Direction, furniture->Sequence};
  }
}

}  // namespace Halvo
