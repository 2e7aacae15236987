#include "game/gallery/GardenShow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/area/objects/EditHandles.h"
#include "game/area/objects/GridLineRendererBehaviour.h"
#include "game/area/objects/LightWallBehaviour.h"
#include "game/area/objects/ObjectSelectedIndicator.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"
#include "game/content/ContentLoader.h"

namespace Gallery {

void GardenShow::OnStart() {
  _loader = std::make_unique<ContentLoader>();
  _garden = std::make_unique<AreaGardenView>(_world, *_ground, *_things);
  auto& sky = SkyBehaviour::Create(*_loader);
  auto& foundation = FoundationBehaviour::Create(*_loader);
  for (Node* const node : {&sky.Host(), &foundation.Host()}) {
    node->SetParent(&Host());
    node->ToBack();
  }
  _behind->SetLoader(*_loader);
  _before->SetLoader(*_loader);
  sky.OnSetupComplete = [this, &sky] {
    sky.OnSetupComplete = nullptr;
    if (_isNight) sky.UpdateTimeSlot(TimeSlot::Pm);
  };
  Engine::Start(*this, sky.UpdateSky("furniture_landsky_" + _scenery, false));
  Engine::Start(*this, foundation.UpdateFoundationTexture("furniture_foundation_" + _scenery, false));
  Engine::Start(*this, _behind->UpdateOuterAreaTexture("furniture_background_" + _scenery, false));
  Engine::Start(*this, _before->UpdateForeground("furniture_foreground_" + _scenery, false));

  if (!_marked.empty()) {
    std::vector<Vec2> ground;
    for (int i = 0; i < 28 * 28; ++i) ground.push_back({float(i % 28), float(i / 28)});
    _world.UpdateArea(ground);
    auto& lines = GridLineRendererBehaviour::Create();
    lines.Host().SetParent(&Host());
    lines.Draw(_world);
  }

  for (const Piece& piece : _pieces) {
    const Vec2 to{std::max(piece.To.x, piece.At.x), std::max(piece.To.y, piece.At.y)};
    for (float x = piece.At.x; x <= to.x; ++x) {
      for (float y = piece.At.y; y <= to.y; ++y) Put(piece, {x, y, piece.At.z});
    }
  }
}

void GardenShow::Put(const Piece& piece, Vec3 cell) {
  const uint64_t id = UniqueId::Next();
  const auto& grid = _world.Grid();
  if (piece.Code.starts_with("soil_")) {
    auto& soil = SoilBehaviour::Create(id, grid, *_loader, piece.Code);
    _garden->Add(cell, soil);
    Engine::Start(soil, soil.LoadAndApplyImage(false));
    if (!_marked.empty()) soil.SetDisplayState(cell.x < 11 ? DisplayState::Selected : DisplayState::Selectable);
  } else if (piece.Code.starts_with("plant_")) {
    auto& plant = PlantBehaviour::Create(id, piece.Code, piece.Level, grid, *_loader);
    _garden->Add(cell, plant);
    Engine::Start(plant, plant.LoadAndApplyImage(false));
  } else {
    auto& furniture = FurnitureBehaviour::Create(id, piece.Code, Direction(piece.Facing), grid, *_loader);
    Engine::Start(furniture, PutFurniture(furniture, cell));
  }
}

Task<> GardenShow::PutFurniture(FurnitureBehaviour& furniture, Vec3 cell) {
  const bool isKnown = co_await furniture.LoadMetadataAndCreateParts(false);
  if (!isKnown) co_return;
  _garden->Add(cell, furniture);
  co_await furniture.LoadAndApplyImage(true, false, false);
  const auto isMarked = [&](size_t place) { return place < _marked.size() && _marked[place] == furniture.Code(); };
  if (isMarked(0)) Mark(furniture, AreaConstant::ColorType::Normal);
  if (isMarked(1)) Mark(furniture, AreaConstant::ColorType::Error);
  if (isMarked(2)) furniture.ShowProductionFurnitureOption("simmer");
}

void GardenShow::Mark(FurnitureBehaviour& furniture, AreaConstant::ColorType color) {
  const bool isError = color == AreaConstant::ColorType::Error;
  furniture.SetDisplayState(isError ? DisplayState::CanNotPut : DisplayState::Selected);
  auto& tiles = ObjectSelectedIndicator::Create(_world.Grid().CellSize * AreaConstant::PixelRatio);
  auto& wall = LightWallBehaviour::Create("lightWall", _world.Grid(), SortingLayerDefine::Info, 0);
  for (Component* const mark : std::initializer_list<Component*>{&tiles, &wall}) mark->Host().SetParent(&Host());
  std::vector<Vec3> footprint;
  for (auto& cell : furniture.Cells()) {
    footprint.push_back(furniture.DisplayCoord(*cell));
    tiles.Select(footprint.back(), color);
    tiles.ShowObjectTopCell(footprint.back(), cell->Height, color);
  }
  if (isError) wall.UpdateColors(AreaConstant::LightWallErrorColors);
  wall.SetHeight(200);
  wall.UpdateMesh(footprint);
  if (isError) return;

  auto& handle = MoveHandleBehaviour::Create();
  auto& height = ZTextBehaviour::Create();
  for (Component* const mark : std::initializer_list<Component*>{&handle, &height}) {
    mark->Host().SetParent(&furniture.Host());
  }
  handle.ShowHandle(furniture.GetHandlePosition(), 2);
  height.SetBasePosition(furniture.GetHandlePosition(), 2);
  height.UpdateCoordZ(28);
}

REGISTER_COMPONENT(GardenShow);

}  // namespace Gallery
