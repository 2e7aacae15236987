#pragma once
#include <limits>

#include "game/foundation/isometric/Cell.h"

namespace TobuKit::Isometric {

/// Returns whether two numbers are equal except for rounding errors.
inline bool Approximately(float a, float b) {
  constexpr float TINY = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(a - b) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), TINY);
}

/// Converts between cells and positions on the screen, where a cell is a diamond.
///
/// Uses single precision and rounds halves to even, so that all clients assign a point to the same cell.
class Grid {
 public:
  Vec2 CellSize;  // size of a diamond before scaling

  Grid(Vec2 cellSize, float scale, Vec3 offset = {}) : CellSize(cellSize), _scale(scale), _offset(offset) {}

  float Scale() const { return _scale; }
  Vec3 RealCellSize() const { return CalcRealCellSize(CellSize, _scale); }
  Vec3 HalfCellSize() const { return RealCellSize() * 0.5f; }
  static Vec3 CalcRealCellSize(Vec2 cellSize, float scale) { return cellSize * scale; }

  /// Returns the centre of a cell's diamond at the height coord.z.
  Vec3 CoordToPosition(Vec3 coord) const;
  Vec3 CoordToPosition(float x, float y, float z = 0) const { return CoordToPosition(Vec3(x, y, z)); }
  Vec3 CoordToPositionOfTopVertex(Vec3 coord) const;
  Vec3 CoordToPositionOfTopVertex(float x, float y, float z = 0) const {
    return CoordToPositionOfTopVertex(Vec3(x, y, z));
  }

  /// Returns the cell whose diamond at height `coordZ` contains the position.
  Vec3 PositionToCoord(Vec3 position, float coordZ) const;
  float PositionYToCoordZ(float y) const { return y / _scale; }
  bool Contains(Vec3 coord, Vec3 position) const;

  /// Rotates x and y by the angle from FrontLeft to `direction`.
  static Vec3 Rotate(Vec3 coord, Direction direction);
  static Vec3 Rotate(float x, float y, float z, Direction direction) { return Rotate(Vec3(x, y, z), direction); }

 private:
  float _scale;
  Vec3 _offset;
};

}  // namespace TobuKit::Isometric
