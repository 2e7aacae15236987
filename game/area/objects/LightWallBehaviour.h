#pragma once
#include <span>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace Halvo {

/// A curtain of light that stands on the front edges of some cells, to show where something is or can't be.
class LightWallBehaviour final : public Component {
 public:
  /// It stands nowhere until its mesh is updated.
  static LightWallBehaviour& Create(const std::string& name, const Isometric::Grid& grid,
                                    const LayerName& sortingLayerName, int sortingOrder);
  // Both count from the next update on.
  void SetHeight(int height) { _hasChanged |= height != std::exchange(_height, height); }
  void UpdateColors(AreaConstant::LightWallColors colors) { _hasChanged |= colors != std::exchange(_colors, colors); }
  /// It begins so far above the ground.
  void UpdateMesh(std::span<const Vec3> footprint, float bottom = 0);
  void Clear() { UpdateMesh({}); }

  /// The lowest corner in each column of the screen, from left to right.
  static std::vector<Vec3> FrontEdge(std::span<const Vec3> footprint, const Isometric::Grid& grid);

 private:
  void BuildMesh();

  MeshRenderer* _renderer = nullptr;  // beside it
  const Isometric::Grid* _grid = nullptr;
  int _height = AreaConstant::LightPillarHeight;
  AreaConstant::LightWallColors _colors = AreaConstant::LightWallNormalColors;
  std::vector<Vec3> _footprint;  // that the mesh is for, from its first cell
  bool _hasChanged = true;       // something else of it
};

}  // namespace Halvo
