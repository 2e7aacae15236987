#include "game/area/objects/CellRendererBehaviour.h"

#include "game/area/objects/AreaObjectSorting.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace Halvo {

CellRendererBehaviour& CellRendererBehaviour::Create(const std::string& name, const LayerName& sortingLayerName,
                                                     int sortingOrder, bool isSort) {
  Node& node = Node::Create(name);
  auto& cell = node.Add<CellRendererBehaviour>();
  cell._isSort = isSort;
  cell._renderer = &node.Add<MeshRenderer>();
  cell._renderer->SortingLayer = sortingLayerName;
  cell._renderer->Order = sortingOrder;
  return cell;
}

void CellRendererBehaviour::UpdateParam(Vec2 cellSize, Vec3 coord, Colour color) {
  static const Isometric::Grid GRID(AreaConstant::IsometricGridSize, AreaConstant::PixelRatio);
  Host().SetActive(true);
  Host().SetPosition({GRID.CoordToPosition(coord).Flat(), AreaObjectSorting::CalcPositionZ(coord.z)});
  if (_isSort) _renderer->Order = AreaObjectSorting::SortingOrder(coord, InnerOrder::Back);
  if (cellSize == std::exchange(_cellSize, cellSize) && color == _color) return;
  _color = color;
  const Vec2 half = cellSize / 2;
  _renderer->Set({.Points = {Vec3(0, half.y), Vec3(half.x, 0), Vec3(0, -half.y), Vec3(-half.x, 0)},
                  .Triangles = {0, 1, 2, 2, 3, 0},
                  .Colours = std::vector<Colour>(4, color),
                  .TexCoords = {}});
}

}  // namespace Halvo
