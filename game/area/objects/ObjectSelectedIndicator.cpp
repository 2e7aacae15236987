#include "game/area/objects/ObjectSelectedIndicator.h"

#include "game/core/names/Constant.h"

namespace Halvo {

using Color = AreaConstant::ColorType;

static std::pair<int, int> ColumnOf(Vec3 coord) { return {int(coord.x), int(coord.y)}; }

ObjectSelectedIndicator& ObjectSelectedIndicator::Create(Vec2 cellSize) {
  auto& indicator = Node::Create("objectSelectedIndicator").Add<ObjectSelectedIndicator>();
  indicator._cellSize = cellSize;
  return indicator;
}

CellRendererBehaviour& ObjectSelectedIndicator::Tile(WeakRef<CellRendererBehaviour>& tile, const char* name,
                                                     const char* layer, int order, bool isSort) {
  if (!tile) {
    tile = CellRendererBehaviour::Create(name, layer, order, isSort);
    tile->Host().SetParent(&Host());
  }
  return *tile;
}

ObjectSelectedIndicator::Tiles& ObjectSelectedIndicator::Show(Vec3 coord) {
  Tiles& tiles = _tiles[ColumnOf(coord)];
  if (_shown.empty() || _shown.back() != &tiles) _shown.push_back(&tiles);
  return tiles;
}

void ObjectSelectedIndicator::Select(Vec3 coord, Color color) {
  const bool isInfo = color == Color::Info;
  Colour light =
      color == Color::Error ? AreaConstant::FurnitureCanNotPutGroundColor : AreaConstant::FurnituerSelectedGroundColor;
  if (isInfo) light.a = 0.3f;
  Tiles& tiles = Show(coord);
  Tile(tiles.Cell, "cell", SortingLayerDefine::Object, 1, true)
      .UpdateParam(isInfo ? _cellSize - Vec2{10, 5} : _cellSize, coord, light);
  Tile(tiles.Floor, "floor", SortingLayerDefine::Floor, 10, false)
      .UpdateParam(_cellSize - Vec2{6, 3}, {coord.x, coord.y}, {0, 0, 0, isInfo ? 0.15f : 0.2f});
}

void ObjectSelectedIndicator::ShowObjectTopCell(Vec3 coord, float height, Color color) {
  if (color != Color::Error) return;
  Tile(Show(coord).Top, "top", SortingLayerDefine::Info, 1, true)
      .UpdateParam(_cellSize, coord + Vec3(0, 0, height), AreaConstant::ObjectTopCellErrorRed);
}

static void Hide(const WeakRef<CellRendererBehaviour>& tile) {
  if (tile) tile->Hide();
}

void ObjectSelectedIndicator::Tiles::Hide() const {
  for (auto* const tile : {&Cell, &Floor, &Top}) Halvo::Hide(*tile);
}

void ObjectSelectedIndicator::Deselect(Vec3 coord) {
  const auto tiles = _tiles.find(ColumnOf(coord));
  if (tiles != _tiles.end()) tiles->second.Hide();
}

void ObjectSelectedIndicator::HideObjectTopCell(Vec3 coord) {
  const auto tiles = _tiles.find(ColumnOf(coord));
  if (tiles != _tiles.end()) Hide(tiles->second.Top);
}

void ObjectSelectedIndicator::Clear() {
  for (const Tiles* const tiles : _shown) tiles->Hide();
  _shown.clear();
}

}  // namespace Halvo
