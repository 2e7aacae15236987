#pragma once
#include <span>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace Halvo {

/// Column of light above some cells that fades out towards the top.
class LightPillarBehaviour final : public Component {
 public:
  static LightPillarBehaviour& Create(std::span<const Vec3> footprint, int height, const Isometric::Grid& grid,
                                      const LayerName& sortingLayerName);
  void SetSortingOrder(int order) { _renderer->Order = order; }

 private:
  MeshRenderer* _renderer = nullptr;  // component on the same node
};

}  // namespace Halvo
