#pragma once
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// Decides what is drawn over what in an area. Cells count row by row of the screen, from the back to the front; within
/// a cell first the inner order decides, then the height.
struct AreaObjectSorting {
  struct CameraConfig {
    static constexpr float PreferedNearClipPlane = 0, PreferedFarClipPlane = 3000;
  };

  /// Cells outside the area count as the one at the back.
  static int SortingOrder(Vec3 coord, InnerOrder innerOrder);
  /// The depth of what is drawn at a height: higher things are nearer to the camera.
  static constexpr float CalcPositionZ(float coordZ) { return AreaConstant::MaxAreaHeightF - coordZ; }
};

}  // namespace Halvo
