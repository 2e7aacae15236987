#pragma once
#include <unordered_map>

#include "game/area/model/AreaTypes.h"
#include "game/area/model/GrowthModel.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

struct SoilModel {
  const uint64_t Id;
  std::string Code;
};

struct FurnitureModel {
  const uint64_t Id;
  std::string Code;
  int32_t Sequence = 0;  // number by which the server identifies this piece
  Isometric::DirectionReactiveProperty Direction;

  explicit FurnitureModel(uint64_t id, std::string code = {}) : Id(id), Code(std::move(code)) {}
};

/// Model of the current area: soils, plants and furniture by cell, and the scenery around them.
class AreaModel {
 public:
  template <class T> using Cells = OrderedMap<std::shared_ptr<T>, Coordinate>;
  /// Layer of scenery. `Code` is empty if the area has no such layer.
  struct Scenery {
    std::string Code;
    Event<std::string> Changed;  // emitted when the code is set, even to the same value
  };

  std::optional<DateTime> PlantGrewupNotificationTime;  // time when all crops are ripe
  std::shared_ptr<AvatarData> OwnerData;
  std::string OwnerCode;
  bool IsShowedCookingTutorial = false;

  Event<std::shared_ptr<SoilModel>, Coordinate, bool> OnSoilAdded;    // arguments: soil, cell, whether to animate it
  Event<Coordinate, std::shared_ptr<PlantModel>, bool> OnPlantAdded;  // arguments: cell, plant, whether to animate it
  Event<uint64_t> OnPlantRemoved;
  const Event<std::string>& OnSkyChanged() const { return _sky.Changed; }
  const Event<std::string>& OnBackgroundChanged() const { return _background.Changed; }
  const Event<std::string>& OnForegroundChanged() const { return _foreground.Changed; }
  const Event<std::string>& OnFoundationChanged() const { return _foundation.Changed; }

  /// Returns the ids of all soils, plants and furniture.
  std::vector<uint64_t> Ids() const;
  bool HasId(uint64_t id) const { return _ids.contains(id); }
  const Cells<SoilModel>& Soils() const { return _soils; }
  const Cells<PlantModel>& Plants() const { return _plants; }
  const Cells<FurnitureModel>& Furnitures() const { return _furnitures; }
  /// Returns null if there is no plant at this cell.
  PlantModel* PlantAt(Coordinate coord) const;

  // Add a soil or a plant. Do nothing if the cell is occupied by an object of the same kind.
  void PutSoil(Coordinate coord, std::shared_ptr<SoilModel> soil, bool doMotion, bool notifier);
  void PutPlant(Coordinate coord, std::shared_ptr<PlantModel> plant, bool doMotion, bool notifier);
  void RemovePlant(Coordinate coord);
  /// Adds furniture in this order and stops at the first cell that is occupied already.
  void PutFurnituresData(const std::vector<std::pair<std::shared_ptr<FurnitureModel>, Coordinate>>& furnitures);

  void UpdatePlantGrewupNotification();
  /// Returns whether an item of this category would have an effect on the plant at this cell.
  bool IsItemUsable(Coordinate coord, std::string_view itemCategory) const;

  const std::string& SkyCode() const { return _sky.Code; }
  const std::string& BackgroundCode() const { return _background.Code; }
  const std::string& ForegroundCode() const { return _foreground.Code; }
  const std::string& FoundationCode() const { return _foundation.Code; }
  void PutSky(std::string code) { Put(_sky, std::move(code)); }
  void PutBackground(std::string code) { Put(_background, std::move(code)); }
  void PutForeground(std::string code) { Put(_foreground, std::move(code)); }
  void PutFoundation(std::string code) { Put(_foundation, std::move(code)); }
  // Setting the current code again removes that layer.
  void ChangeSky(std::string code) { Change(_sky, std::move(code)); }
  void ChangeBackground(std::string code) { Change(_background, std::move(code)); }
  void ChangeForeground(std::string code) { Change(_foreground, std::move(code)); }
  void ChangeFoundation(std::string code) { Change(_foundation, std::move(code)); }

  void ResetSoilsAndPlants();
  /// Removes all furniture and scenery.
  void ResetFurnitures();

 private:
  template <class T> bool Enter(Cells<T>& cells, Coordinate coord, const std::shared_ptr<T>& model);
  template <class T> void Forget(Cells<T>& cells);
  static void Put(Scenery& scenery, std::string code);
  static void Change(Scenery& scenery, std::string code);

  std::unordered_map<uint64_t, Coordinate> _ids;
  Cells<SoilModel> _soils;
  Cells<PlantModel> _plants;
  Cells<FurnitureModel> _furnitures;
  Scenery _sky, _background, _foreground, _foundation;
};

}  // namespace Halvo
