#pragma once
#include "sandbox/Tables.h"

namespace Sandbox {

/// The cells of an area on which avatars can walk or sit.
class WalkMap {
 public:
  explicit WalkMap(const AreaEnterAreaData& area);
  /// Marks a cell as occupied.
  void Take(Coordinate at);

  struct Spot {
    Coordinate At;
    Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  };
  /// Returns the free cell, or the seat, that is nearest to `wanted` and can be reached from `from`.
  std::optional<Spot> Nearest(Coordinate from, Coordinate wanted, bool seat) const;

 private:
  struct Cell {
    int32_t Height = 0;
    Halvo::Direction Direction = Halvo::Direction::FrontLeft;
    bool IsBlocked = false, IsSeat = false, IsTaken = false;
  };
  const Cell* At(int32_t x, int32_t y) const {
    return x < 0 || y < 0 || x >= _width || y >= _depth ? nullptr : &_cells[size_t(y * _width + x)];
  }

  const int32_t _width, _depth;
  std::vector<Cell> _cells;
};

}  // namespace Sandbox
