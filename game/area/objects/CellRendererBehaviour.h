#pragma once
#include "engine/render/Renderer.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// Flat diamond that marks one cell, at any height.
class CellRendererBehaviour final : public Component {
 public:
  /// `isSort`: draws it among the objects of the area, just behind those on its own cell, and ignores `sortingOrder`.
  static CellRendererBehaviour& Create(const std::string& name, const LayerName& sortingLayerName, int sortingOrder,
                                       bool isSort);
  /// Shows the diamond on this cell.
  void UpdateParam(Vec2 cellSize, Vec3 coord, Colour color);
  void Hide() { Host().SetActive(false); }

 private:
  MeshRenderer* _renderer = nullptr;  // component on the same node
  bool _isSort = false;
  Vec2 _cellSize;
  Colour _color;
};

}  // namespace Halvo
