#include "game/foundation/isometric/IsometricGrid.h"

namespace TobuKit::Isometric {

namespace {

constexpr float SIN_45_DEG = 0.70710677f, COS_45_DEG = SIN_45_DEG;

/// Rounds halves to even. Never returns -0.
float Whole(float value) { return std::nearbyint(value) + 0.f; }

}  // namespace

Vec3 Grid::CoordToPosition(Vec3 coord) const {
  const Vec3 half = HalfCellSize();
  return Vec3((coord.x - coord.y) * half.x, (-(coord.x + coord.y) * half.y - half.y) + _scale * coord.z) + _offset;
}

Vec3 Grid::CoordToPositionOfTopVertex(Vec3 coord) const {
  const Vec3 half = HalfCellSize();
  return Vec3((coord.x - coord.y) * half.x, _scale * coord.z - (coord.x + coord.y) * half.y) + _offset;
}

Vec3 Grid::PositionToCoord(Vec3 position, float coordZ) const {
  const Vec3 v = position - _offset;
  // Scaling y makes the diamond a square that stands on a corner. Rotating it by 45 degrees aligns it with the axes.
  const float up = (v.y + HalfCellSize().y - _scale * coordZ) * (CellSize.x / CellSize.y);
  const float right = Whole(v.x * COS_45_DEG - up * SIN_45_DEG);
  const float back = Whole(v.x * SIN_45_DEG + up * COS_45_DEG);
  const float side = CellSize.x * 1.4142135f;
  return {Whole(right / side), Whole(-Whole(back / side)), coordZ};
}

bool Grid::Contains(Vec3 coord, Vec3 position) const { return ApproxEqual(coord, PositionToCoord(position, coord.z)); }

Vec3 Grid::Rotate(Vec3 coord, Direction direction) {
  const float angle = float(int(direction)) * -90 * 3.1415927f / 180;
  const float c = std::cos(angle), s = std::sin(angle);
  return {Whole(c * coord.x - s * coord.y), Whole(s * coord.x + c * coord.y), coord.z};
}

}  // namespace TobuKit::Isometric
