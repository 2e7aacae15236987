#pragma once
#include <map>

#include "game/area/model/AreaConstant.h"
#include "game/area/objects/CellRendererBehaviour.h"

namespace Halvo {

/// Marks cells while objects are moved: a light tile at the height of the cell, its shadow on the ground, and a red
/// tile on top of objects that don't fit. Tiles are reused.
class ObjectSelectedIndicator final : public Component {
 public:
  static ObjectSelectedIndicator& Create(Vec2 cellSize);

  void Select(Vec3 coord, AreaConstant::ColorType color);
  /// Marks the top of an object that doesn't fit. Does nothing for other colours than Error.
  void ShowObjectTopCell(Vec3 coord, float height, AreaConstant::ColorType color);
  void Deselect(Vec3 coord);
  void HideObjectTopCell(Vec3 coord);
  void Clear();

 private:
  struct Tiles {
    WeakRef<CellRendererBehaviour> Cell, Floor, Top;
    void Hide() const;
  };
  Tiles& Show(Vec3 coord);
  CellRendererBehaviour& Tile(WeakRef<CellRendererBehaviour>& tile, const char* name, const char* layer, int order,
                              bool isSort);

  Vec2 _cellSize;
  std::map<std::pair<int, int>, Tiles> _tiles;  // tiles by x and y of their cell
  std::vector<const Tiles*> _shown;
};

}  // namespace Halvo
