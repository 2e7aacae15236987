#include "game/area/objects/AreaObjectSorting.h"

namespace Halvo {

int AreaObjectSorting::SortingOrder(Vec3 coord, InnerOrder innerOrder) {
  constexpr int SIDE = AreaConstant::MaxAreaWidth, ORDERS = 3, FIRST = -32768;
  static_assert(SIDE == AreaConstant::MaxAreaDepth);
  int cell = 0;
  if (coord.x > -1 && coord.y > -1 && coord.x < SIDE && coord.y < SIDE) {
    const int x = int(coord.x), y = int(coord.y), row = x + y;
    // Diagonal rows get longer up to the middle of the area and shorter after it.
    const int behind = row < SIDE ? row * (row + 1) / 2 : SIDE * SIDE - (2 * SIDE - row) * (2 * SIDE - 1 - row) / 2;
    cell = behind + y - std::max(0, row - SIDE + 1);
  }
  return cell * ORDERS + int(innerOrder) + FIRST;
}

}  // namespace Halvo
