#include "game/area/view/AreaObjectPlacement.h"

#include "engine/ui/HitShape.h"
#include "game/area/model/FrameBudget.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/content/ContentLoader.h"

namespace Halvo {
namespace {

bool IsHidden(std::string_view code) {
  const auto& hidden = AreaObjectPlacement::HIDDEN_CODES;
  return code == PORTAL || code == OTHER_PORTAL || std::ranges::find(hidden, code) != hidden.end();
}

/// Destroys furniture that fails to load or whose loading is cancelled.
class PendingFurniture {
 public:
  explicit PendingFurniture(FurnitureBehaviour& furniture) : _furniture(furniture) {}
  PendingFurniture(const PendingFurniture&) = delete;
  ~PendingFurniture() {
    if (_furniture) _furniture->Destroy();
  }
  void End() { _furniture = nullptr; }

 private:
  WeakRef<FurnitureBehaviour> _furniture;
};

}  // namespace

// ---- Soils and plants

SoilBehaviour& AreaObjectPlacement::CreateSoil(uint64_t id, std::string code) {
  return SoilBehaviour::Create(id, _area.Grid(), _area.ContentLoader(), std::move(code));
}

bool AreaObjectPlacement::PutSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion) {
  auto& soil = CreateSoil(id, std::move(code));
  const bool fits = _area.Garden().Add(coord, soil);
  Start(soil, soil.LoadAndApplyImage(doMotion));
  return fits;
}

Task<> AreaObjectPlacement::LoadSoil(uint64_t id, Vec3 coord, std::string code, bool doMotion) {
  auto& soil = CreateSoil(id, std::move(code));
  _area.Garden().Add(coord, soil);
  co_await soil.LoadAndApplyImage(doMotion);
}

Task<> AreaObjectPlacement::PutPlant(uint64_t id, Vec3 coord, std::string code, int level, bool doMotion) {
  auto& plant = PlantBehaviour::Create(id, std::move(code), level, _area.Grid(), _area.ContentLoader());
  _area.Garden().Add(coord, plant);
  SoilBehaviour* const soil = doMotion ? SoilUnder(plant) : nullptr;
  if (soil) soil->ApplySelectEffect();
  co_await plant.LoadAndApplyImage(doMotion);
}

template <class T> T* AreaObjectPlacement::Find(uint64_t id) const {
  T* const found = _area.Garden().GetObjectById<T>(id);
  return found ? found : _area.SelectionGarden().GetObjectById<T>(id);
}

SoilBehaviour* AreaObjectPlacement::SoilUnder(const PlantBehaviour& plant) const {
  const Vec3 coord = plant.LocalCoord();
  auto* const soil = _area.Garden().GetObjectByCoord<SoilBehaviour>(coord);
  return soil ? soil : _area.SelectionGarden().GetObjectByCoord<SoilBehaviour>(coord);
}

void AreaObjectPlacement::ChangePlantLevel(uint64_t id, int level, bool doMotion) {
  auto* const plant = Find<PlantBehaviour>(id);
  if (!plant || plant->GrowthLevel() == level) return;
  plant->SetGrowthLevel(level);
  if (level < 2) return;
  Start(*plant, plant->LoadAndApplyImage(doMotion));
  SoilBehaviour* const soil = doMotion ? SoilUnder(*plant) : nullptr;
  if (soil) soil->ApplySelectEffect();
}

void AreaObjectPlacement::ApplyPlantBoundEffect(uint64_t id) {
  auto* const plant = Find<PlantBehaviour>(id);
  if (!plant) return;
  plant->ApplySelectEffect();
  if (auto* const soil = SoilUnder(*plant)) soil->ApplySelectEffect();
}

// ---- Furniture

bool AreaObjectPlacement::Add(FurnitureBehaviour& furniture, Vec3 coord) {
  const std::string& code = furniture.Code();
  if (code.starts_with("furniture_admin_gachastand")) furniture.Host().Add<HitShape>().Box({160, 275}, {0, 85});
  if (IsHidden(code)) furniture.Hide();
  return _area.Garden().Add(coord, furniture);
}

Task<bool> AreaObjectPlacement::PutFurniture(uint64_t id, Vec3 coord, std::string code, Direction direction,
                                             bool doMotion) {
  if (code.starts_with("soil_")) co_return PutSoil(id, coord, std::move(code), true);
  auto& furniture = FurnitureBehaviour::Create(id, std::move(code), direction, _area.Grid(), _area.ContentLoader());
  PendingFurniture pending(furniture);
  const bool isKnown = co_await furniture.LoadMetadataAndCreateParts(false);
  if (!isKnown) co_return false;
  pending.End();
  const bool fits = Add(furniture, coord);
  Start(furniture, furniture.LoadAndApplyImage(true, doMotion, false));
  co_return fits;
}

Task<> AreaObjectPlacement::PutFurnitures(std::vector<Furniture> furnitures, Callback<void()> onSetupComplete,
                                          bool useUpdateAddByte) {
  std::vector<Task<>> all;
  for (Furniture& furniture : furnitures) all.push_back(Show(std::move(furniture), onSetupComplete, useUpdateAddByte));
  co_await FrameBudget::Run(std::move(all));
}

Task<> AreaObjectPlacement::Show(Furniture furniture, Callback<void()> onSetupComplete, bool useUpdateAddByte) {
  const auto& [id, coord, code, direction] = furniture;
  if (code.starts_with("tf_")) {
    _area.Garden().Add(coord, FurnitureBehaviour::CreateTransparent(id, code, direction, _area.Grid()));
    onSetupComplete();
    co_return;
  }
  auto& piece =
      FurnitureBehaviour::Create(id, code, direction, _area.Grid(), _area.ContentLoader(), std::move(onSetupComplete));
  PendingFurniture pending(piece);
  const bool isKnown = co_await piece.LoadMetadataAndCreateParts(useUpdateAddByte);
  if (!isKnown) co_return;
  pending.End();
  Add(piece, coord);
  co_await piece.LoadAndApplyImage(false, false, useUpdateAddByte);
}

// ---- Furniture to place with the next touch

IFurniture* AreaObjectPlacement::CreatePrepared() {
  if (!_preparedFurnitureData) return nullptr;
  const FurniturePrepareData data = *_preparedFurnitureData;
  _preparedFurnitureData->Id = UniqueId::Next();
  if (data.Code.starts_with("soil_")) return &CreateSoil(data.Id, data.Code);
  return data.Description.Meta ? &FurnitureBehaviour::Prepare(data, _area.Grid(), _area.ContentLoader()) : nullptr;
}

IFurniture& AreaObjectPlacement::CreateCopy(const IFurniture& original) {
  const uint64_t id = UniqueId::Next();
  const auto* const piece = dynamic_cast<const FurnitureBehaviour*>(&original);
  if (!piece) return CreateSoil(id, original.Code());
  return FurnitureBehaviour::Prepare({id, original.Code(), original.Direction(), piece->Description()}, _area.Grid(),
                                     _area.ContentLoader());
}

void AreaObjectPlacement::LoadPrepared(IFurniture& furniture) {
  if (auto* const soil = dynamic_cast<SoilBehaviour*>(&furniture)) Start(*soil, soil->LoadAndApplyImage(false));
  else if (auto* const piece = dynamic_cast<FurnitureBehaviour*>(&furniture)) {
    Start(*piece, piece->LoadAndApplyImage(true, false, false));
  }
}

// ---- Changing and removing

void AreaObjectPlacement::Remove(uint64_t id) {
  auto& garden = _area.Garden();
  IPlaceChangableObject* const object = garden.GetObjectById(id);
  if (!object) return;
  garden.RemoveObjectById(id);
  object->Destroy();
}

void AreaObjectPlacement::BatchMoveObjects(const std::vector<std::pair<uint64_t, AreaObjectPosture>>& query) {
  auto& garden = _area.Garden();
  std::vector<std::pair<IPlaceChangableObject*, AreaObjectPosture>> changed;
  for (auto& [id, posture] : query) {
    auto* const object = garden.GetObjectById(id);
    const bool isSame = !object || (object->LogicalCoord == posture.Coord && object->Direction() == posture.Direction);
    if (!isSame) changed.emplace_back(object, posture);
  }
  for (auto& [object, posture] : changed) garden.RemoveObjectById(object->Id());
  for (auto& [object, posture] : changed) {
    if (object->Kind() == CellType::FurniturePart) object->SetDirection(posture.Direction);
    garden.Add(posture.Coord, *object);
  }
  if (!changed.empty()) _area.ConnectWorld();
}

bool AreaObjectPlacement::IsBulkRemovableAreaObject(Vec3 coord) const {
  const auto* const object = _area.Garden().GetObjectByCoord(coord);
  return object && object->Code() != PORTAL && _area.Garden().IsInAvailableArea(coord);
}

int AreaObjectPlacement::GetAllBulkRemovableAreaObjectNum() const {
  return int(
      std::ranges::count_if(_area.Garden().All(), [&](auto& one) { return IsBulkRemovableAreaObject(one.first); }));
}

void AreaObjectPlacement::AllSelectRemovableAreaObject() {
  for (auto& [coord, object] : _area.Garden().All()) {
    if (IsBulkRemovableAreaObject(coord)) _area.MultiSelect.Objects.Add(coord);
  }
}

void AreaObjectPlacement::ShowHiddenFurniture(bool on) {
  for (auto& [coord, object] : _area.Garden().All()) {
    if (IsHidden(object->Code())) object->Host().SetActive(on);
  }
}

}  // namespace Halvo
