#pragma once
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Puts plots, plants and furniture into the area, and takes them away again. Ids come from who knows the things: the
/// model of the area. Whatever changes where avatars can walk needs AreaBehaviour::ConnectWorld afterwards.
class AreaObjectPlacement {
 public:
  struct Furniture {
    uint64_t Id;
    Vec3 Coord;
    std::string Code;
    Halvo::Direction Direction;
  };
  /// They mark something and are seen only while the player furnishes.
  static constexpr std::array HIDDEN_CODES{
      "furniture_admin_16px-_-1908_area",     "furniture_admin_16px-put-_-1908_area",
      "furniture_admin_16px-sit-_-1908_area", "furniture_admin_16px-stand-_-1908_area",
      "furniture_admin_32px-_-1908_area",     "furniture_admin_32px-put-_-1908_area",
      "furniture_admin_32px-sit-_-1908_area", "furniture_admin_32px-stand-_-1908_area"};

  explicit AreaObjectPlacement(AreaBehaviour& area) : _area(area) {}

  // ---- plots and plants. The tasks end when their pictures are shown.
  SoilBehaviour& CreateSoil(uint64_t id, std::string code);
  /// False if there is one already.
  bool PutSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion);
  Task<> LoadSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion);
  Task<> PutPlant(uint64_t id, Vec3 coord, std::string code, int level, bool doMotion);
  void ChangePlantLevel(uint64_t id, int level, bool doMotion);
  void ApplyPlantWaterEffect(uint64_t id) { ApplyPlantBoundEffect(id); }
  void ApplyPlantBoundEffect(uint64_t id);

  // ---- furniture
  /// Ends when it stands there; its pictures may come later. False if it doesn't fit or can't be had.
  Task<bool> PutFurniture(uint64_t id, Vec3 coord, std::string code, Direction direction, bool doMotion);
  /// Many at once, a few in each frame. Ends when all are shown that can be. The callback comes for each of them.
  Task<> PutFurnitures(std::vector<Furniture> furnitures, Callback<void()> onSetupComplete, bool useUpdateAddByte);

  // ---- a piece that the next touch puts
  void PrepareFurniture(FurniturePrepareData data) { _preparedFurnitureData = std::move(data); }
  void RemovePreparedFurniture() { _preparedFurnitureData = {}; }
  /// Null if nothing is prepared. The next one will be another piece of the same.
  IFurniture* CreatePrepared();
  void LoadPrepared(IFurniture& furniture);

  // ---- what changes and goes
  /// Whatever has this id.
  void Remove(uint64_t id);
  /// Things may change places with each other.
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
