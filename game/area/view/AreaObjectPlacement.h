#pragma once
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Adds soils, plants and furniture to the area and removes them. Ids come from AreaModel. Call
/// AreaBehaviour::ConnectWorld() after changes that affect where avatars can walk.
class AreaObjectPlacement {
 public:
  struct Furniture {
    uint64_t Id;
    Vec3 Coord;
    std::string Code;
    Halvo::Direction Direction;
  };
  /// Invisible helper objects that are shown only in edit mode.
  static constexpr std::array HIDDEN_CODES{
      "furniture_admin_16px-_-1908_area",     "furniture_admin_16px-put-_-1908_area",
      "furniture_admin_16px-sit-_-1908_area", "furniture_admin_16px-stand-_-1908_area",
      "furniture_admin_32px-_-1908_area",     "furniture_admin_32px-put-_-1908_area",
      "furniture_admin_32px-sit-_-1908_area", "furniture_admin_32px-stand-_-1908_area"};

  explicit AreaObjectPlacement(AreaBehaviour& area) : _area(area) {}

  // ---- Soils and plants. Tasks return when the pictures are shown.
  SoilBehaviour& CreateSoil(uint64_t id, std::string code);
  /// Returns false if the cell is occupied.
  bool PutSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion);
  Task<> LoadSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion);
  Task<> PutPlant(uint64_t id, Vec3 coord, std::string code, int level, bool doMotion);
  void ChangePlantLevel(uint64_t id, int level, bool doMotion);
  void ApplyPlantWaterEffect(uint64_t id) { ApplyPlantBoundEffect(id); }
  void ApplyPlantBoundEffect(uint64_t id);

  // ---- Furniture
  /// Returns when the furniture is in the area; its pictures may still be loading. False if it overlaps something or
  /// can't be loaded.
  Task<bool> PutFurniture(uint64_t id, Vec3 coord, std::string code, Direction direction, bool doMotion);
  /// Adds many pieces, spread over several frames, and returns when all are shown or have failed. `onSetupComplete` is
  /// called for each one that is shown.
  Task<> PutFurnitures(std::vector<Furniture> furnitures, Callback<void()> onSetupComplete, bool useUpdateAddByte);

  // ---- Furniture to place with the next touch
  void PrepareFurniture(FurniturePrepareData data) { _preparedFurnitureData = std::move(data); }
  void RemovePreparedFurniture() { _preparedFurnitureData = {}; }
  /// Returns null if nothing is prepared. Each call creates another object.
  IFurniture* CreatePrepared();
  /// Creates another piece or soil like `original`, facing the same direction. It isn't part of the area yet.
  IFurniture& CreateCopy(const IFurniture& original);
  /// Loads the pictures of furniture or soil that one of the two functions above has created.
  void LoadPrepared(IFurniture& furniture);

  // ---- Changing and removing
  /// Removes the object with this id from the area.
  void Remove(uint64_t id);
  /// Moves several objects at once, so that they can swap places.
  void BatchMoveObjects(const std::vector<std::pair<uint64_t, AreaObjectPosture>>& query);
  bool IsBulkRemovableAreaObject(Vec3 coord) const;
  int GetAllBulkRemovableAreaObjectNum() const;
  void AllSelectRemovableAreaObject();
  void ShowHiddenFurniture(bool on);

 private:
  Task<> Show(Furniture furniture, Callback<void()> onSetupComplete, bool useUpdateAddByte);
  bool Add(FurnitureBehaviour& furniture, Vec3 coord);
  template <class T> T* Find(uint64_t id) const;
  SoilBehaviour* SoilUnder(const PlantBehaviour& plant) const;

  AreaBehaviour& _area;
  std::optional<FurniturePrepareData> _preparedFurnitureData;
};

}  // namespace Halvo
