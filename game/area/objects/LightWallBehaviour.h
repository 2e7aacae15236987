#pragma once
#include <span>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace Halvo {

/// Wall of light along the front edges of some cells. Marks the object being moved, or where it doesn't fit.
class LightWallBehaviour final : public Component {
 public:
  /// Invisible until UpdateMesh() is called.
  static LightWallBehaviour& Create(const std::string& name, const Isometric::Grid& grid,
                                    const LayerName& sortingLayerName, int sortingOrder);
  // Height and colours take effect with the next UpdateMesh().
  void SetHeight(int height) { _hasChanged |= height != std::exchange(_height, height); }
  void UpdateColors(AreaConstant::LightWallColors colors) { _hasChanged |= colors != std::exchange(_colors, colors); }
  /// Shows the wall around `footprint`, starting `bottom` above the ground.
  void UpdateMesh(std::span<const Vec3> footprint, float bottom = 0);
  void Clear() { UpdateMesh({}); }

  /// Returns the lowest corner in each screen column, from left to right.
  static std::vector<Vec3> FrontEdge(std::span<const Vec3> footprint, const Isometric::Grid& grid);

 private:
  void BuildMesh();

  MeshRenderer* _renderer = nullptr;  // component on the same node
  const Isometric::Grid* _grid = nullptr;
  int _height = AreaConstant::LightPillarHeight;
  AreaConstant::LightWallColors _colors = AreaConstant::LightWallNormalColors;
  std::vector<Vec3> _footprint;  // cells of the current mesh, relative to the first one
  bool _hasChanged = true;       // whether height or colours have changed since the wall was last drawn
};

}  // namespace Halvo
