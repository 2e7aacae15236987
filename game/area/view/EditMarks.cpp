#include "game/area/view/EditMarks.h"

#include "game/area/model/AreaUtility.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

void EditMarks::Create() {
  Node& background = _area.Background();
  _gridLine = GridLineRendererBehaviour::Create();
  const auto wall = [&](const char* name) -> LightWallBehaviour& {
    return LightWallBehaviour::Create(name, _area.Grid(), SortingLayerDefine::Info, 0);
  };
  _lightWall = wall("lightWall");
  _objectErrorlightWall = wall("objectErrorlightWall");
  _objectSelectedIndicator = ObjectSelectedIndicator::Create(_area.Grid().CellSize * AreaConstant::PixelRatio);
  _furnitureHandle = MoveHandleBehaviour::Create();
  _zText = ZTextBehaviour::Create();
  for (Component* const mark : std::initializer_list<Component*>{
           _gridLine.Get(), _lightWall.Get(), _objectErrorlightWall.Get(), _objectSelectedIndicator.Get()}) {
    mark->Host().SetParent(&background);
  }
  _lightWall->Host().SetActive(false);
  _objectErrorlightWall->Host().SetActive(false);
  HideFurnitureHandle();
}

void EditMarks::ShowGround(const AreaObjectGroup& target, AreaConstant::ColorType color) {
  if (target.Members().empty()) return Clear();
  _objectSelectedIndicator->Clear();
  const bool isError = color == AreaConstant::ColorType::Error;
  const IPlaceChangableObject& first = *target.Members().front();
  float height = 0, top = 0;
  for (const auto& cell : first.Cells()) height = std::max(height, cell->Height);
  std::vector<Vec3> footprint;
  for (const auto& cell : first.Cells()) {
    const Vec3 coord = first.DisplayCoord(*cell);
    _objectSelectedIndicator->Select(coord, color);
    _objectSelectedIndicator->ShowObjectTopCell(coord, height, color);
    top = std::max(top, coord.z);
    footprint.push_back(coord);
  }
  if (LocalDebugPreferences::EditGridMode.Get()) ShowGuides(footprint, top);

  const auto up = [&](float z) { return _area.Grid().CoordToPositionOfTopVertex(0, 0, z).y; };
  _lightWall->SetHeight(int(up(top)));
  _lightWall->UpdateColors(isError ? AreaConstant::LightWallErrorColors : AreaConstant::LightWallNormalColors);
  _lightWall->UpdateMesh(footprint);
  _lightWall->Host().SetActive(true);
  _objectErrorlightWall->Host().SetActive(isError);
  if (!isError) return;
  _objectErrorlightWall->SetHeight(int(up(height)));
  _objectErrorlightWall->UpdateColors(AreaConstant::LightWallErrorHardColors);
  _objectErrorlightWall->UpdateMesh(footprint, up(top));
}

/// Marks all cells in the same rows and columns.
void EditMarks::ShowGuides(const std::vector<Vec3>& footprint, float top) {
  const auto [minX, maxX] = std::ranges::minmax(footprint, {}, &Vec3::x);
  const auto [minY, maxY] = std::ranges::minmax(footprint, {}, &Vec3::y);
  for (int i = 0; i < int(AreaConstant::MaxAreaDepth); ++i) {
    for (int j = 0; j < int(AreaConstant::MaxAreaDepth); ++j) {
      const bool inRow = i >= minX.x && i <= maxX.x, inColumn = j >= minY.y && j <= maxY.y;
      if (inRow != inColumn) _objectSelectedIndicator->Select(Vec3(i, j, top), AreaConstant::ColorType::Info);
    }
  }
}

void EditMarks::Clear() {
  _objectSelectedIndicator->Clear();
  _lightWall->Clear();
  _objectErrorlightWall->Clear();
}

void EditMarks::IsGridLinesActive(bool on) {
  _gridLine->Host().SetActive(on || LocalDebugPreferences::AlwaysRenderGridLines.Get());
}

void EditMarks::ShowFurnitureHandle(IFurniture& furniture) {
  const float zoom = AreaUtility::GetCameraZoomRatio(_area.MainCamera());
  const Vec3 place = furniture.GetHandlePosition();
  _furnitureHandle->Host().SetParent(&furniture.Host());
  _furnitureHandle->ShowHandle(place, zoom);
  _zText->InitCoordZ(int(furniture.LocalCoord().z));
  _zText->Host().SetParent(&furniture.Host());
  _zText->SetBasePosition(place, zoom);
}

void EditMarks::ShowFurnitureZText(IFurniture& furniture) { _zText->UpdateCoordZ(int(furniture.LocalCoord().z)); }

void EditMarks::HideFurnitureHandle() {
  _furnitureHandle->Host().SetParent(&_area.Background());
  _furnitureHandle->HideHandle();
  _zText->Host().SetParent(&_area.Background());
  _zText->HideText();
}

void EditMarks::UpdateFurnitureHandleSize() {
  const float zoom = AreaUtility::GetCameraZoomRatio(_area.MainCamera());
  _furnitureHandle->UpdateHandleSize(zoom);
  _zText->UpdateSize(zoom);
}

}  // namespace Halvo
