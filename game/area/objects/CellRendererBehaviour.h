#pragma once
#include "engine/render/Renderer.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// A flat diamond on a cell, at any height.
class CellRendererBehaviour final : public Component {
 public:
  /// With isSort it lies among the things of the area, just behind those of its cell.
  static CellRendererBehaviour& Create(const std::string& name, const LayerName& sortingLayerName, int sortingOrder,
                                       bool isSort);
  /// Shows it there.
  void UpdateParam(Vec2 cellSize, Vec3 coord, Colour color);
  void Hide() { Host().SetActive(false); }

 private:
  MeshRenderer* _renderer = nullptr;  // beside it
  bool _isSort = false;
  Vec2 _cellSize;
  Colour _color;
};

}  // namespace Halvo
