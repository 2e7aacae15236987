#pragma once
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// Draw order of objects in an area. Cells are ordered row by row from the back to the front of the screen, then by
/// inner order within a cell, then by height.
struct AreaObjectSorting {
  struct CameraConfig {
    static constexpr float PreferedNearClipPlane = 0, PreferedFarClipPlane = 3000;
  };

  /// Cells outside the area count as the rearmost cell.
  static int SortingOrder(Vec3 coord, InnerOrder innerOrder);
  /// Returns the z position for an object at this height: higher objects are closer to the camera.
  static constexpr float CalcPositionZ(float coordZ) { return AreaConstant::MaxAreaHeightF - coordZ; }
};

}  // namespace Halvo
