#include "game/area/model/AreaModel.h"

#include <stdexcept>

#include "game/core/services/Logger.h"

namespace Halvo {

std::vector<uint64_t> AreaModel::Ids() const {
  std::vector<uint64_t> ids;
  ids.reserve(_ids.size());
  for (auto& [id, coord] : _ids) ids.push_back(id);
  return ids;
}

PlantModel* AreaModel::PlantAt(Coordinate coord) const {
  const auto* const plant = _plants.Find(coord);
  return plant ? plant->get() : nullptr;
}

template <class T> bool AreaModel::Enter(Cells<T>& cells, Coordinate coord, const std::shared_ptr<T>& model) {
  if (cells.Has(coord)) {
    Log::Info("Already exists. coord:", coord.ToString());
    return false;
  }
  if (!_ids.emplace(model->Id, coord).second) throw std::logic_error("the same object at two cells");
  cells[coord] = model;
  return true;
}

template <class T> void AreaModel::Forget(Cells<T>& cells) {
  for (auto& [coord, model] : cells) _ids.erase(model->Id);
  cells.clear();
}

void AreaModel::PutSoil(Coordinate coord, std::shared_ptr<SoilModel> soil, bool doMotion, bool notifier) {
  if (Enter(_soils, coord, soil) && notifier) OnSoilAdded(soil, coord, doMotion);
}

void AreaModel::PutPlant(Coordinate coord, std::shared_ptr<PlantModel> plant, bool doMotion, bool notifier) {
  if (Enter(_plants, coord, plant) && notifier) OnPlantAdded(coord, plant, doMotion);
}

void AreaModel::RemovePlant(Coordinate coord) {
  const auto* const found = _plants.Find(coord);
  if (!found) return Log::Info("Plant doesn't exist. coord:", coord.ToString());
  const auto plant = *found;
  plant->DisposeGrowthTimers();
  _ids.erase(plant->Id);
  _plants.Remove(coord);
  OnPlantRemoved(plant->Id);
}

void AreaModel::PutFurnituresData(
    const std::vector<std::pair<std::shared_ptr<FurnitureModel>, Coordinate>>& furnitures) {
  for (auto& [furniture, coord] : furnitures) {
    if (!Enter(_furnitures, coord, furniture)) return;
  }
}

void AreaModel::UpdatePlantGrewupNotification() {
  PlantGrewupNotificationTime.reset();
  for (auto& [coord, plant] : _plants) {
    if (const auto& time = plant->Time()) {
      PlantGrewupNotificationTime = std::max(PlantGrewupNotificationTime.value_or(time->Grow()), time->Grow());
    }
  }
}

bool AreaModel::IsItemUsable(Coordinate coord, std::string_view itemCategory) const {
  const PlantModel* const plant = PlantAt(coord);
  if (!plant) return false;
  if (itemCategory == "boost") return !plant->IsHarvestable();
  if (itemCategory == "luck") return plant->IsLuckItemUsable();
  return itemCategory != "shizukusan" || !plant->IsFullWater();
}

void AreaModel::Put(Scenery& scenery, std::string code) {
  scenery.Code = code;
  scenery.Changed(code);
}

void AreaModel::Change(Scenery& scenery, std::string code) {
  Put(scenery, code == scenery.Code ? std::string() : std::move(code));
}

void AreaModel::ResetSoilsAndPlants() {
  for (auto& [coord, plant] : _plants) plant->DisposeGrowthTimers();
  Forget(_soils);
  Forget(_plants);
}

void AreaModel::ResetFurnitures() {
  Forget(_furnitures);
  for (Scenery* scenery : {&_sky, &_background, &_foreground, &_foundation}) scenery->Code.clear();
}

}  // namespace Halvo
