#include "sandbox/WalkMap.h"

namespace Sandbox {

WalkMap::WalkMap(const AreaEnterAreaData& area)
    : _width(area.Size->Width), _depth(area.Size->Depth), _cells(size_t(_width * _depth)) {
  const auto cell = [&](Coordinate at) { return const_cast<Cell*>(At(at.X, at.Y)); };
  for (auto& [key, soil] : area.Soils) {
    if (Cell* const there = cell(Coordinate::From(key))) there->IsBlocked = true;
  }
  for (auto& [key, piece] : area.Furnitures) {
    const FurnitureRow* const row = Tables::Get().FindFurniture(piece->Code);
    const Coordinate at = Coordinate::From(key);
    if (!row) {  // townspeople are listed among the furniture, but have no row
      if (Cell* const there = cell(at)) there->IsBlocked = true;
      continue;
    }
    for (const auto& part : row->Cells(at, piece->Direction)) {
      Cell* const there = cell(part);
      if (!there) continue;
      if (row->Sit) {
        there->IsSeat = true;
        there->Direction = piece->Direction;
        there->Height = at.Z + row->Height;
      } else if (!part.Walk || row->Height > 1 || !row->Walls.empty()) {
        there->IsBlocked = true;
      }
    }
  }
}

void WalkMap::Take(Coordinate at) {
  if (At(at.X, at.Y)) _cells[size_t(at.Y * _width + at.X)].IsTaken = true;
}

std::optional<WalkMap::Spot> WalkMap::Nearest(Coordinate from, Coordinate wanted, bool seat) const {
  std::vector<bool> seen(_cells.size());
  std::vector<Coordinate> front{Coordinate(from.X, from.Y)};
  std::optional<Spot> best;
  int32_t distance = INT32_MAX;
  while (!front.empty()) {
    const Coordinate at = front.back();
    front.pop_back();
    const Cell* const cell = At(at.X, at.Y);
    if (!cell || seen[size_t(at.Y * _width + at.X)]) continue;
    seen[size_t(at.Y * _width + at.X)] = true;
    const bool isStart = at.X == from.X && at.Y == from.Y;
    if (cell->IsBlocked && !isStart) continue;
    const int32_t way = std::abs(at.X - wanted.X) + std::abs(at.Y - wanted.Y);
    if (cell->IsSeat == seat && !cell->IsBlocked && !cell->IsTaken && way < distance) {
      distance = way;
      best = Spot{Coordinate(at.X, at.Y, cell->Height), cell->Direction};
    }
    if (cell->IsSeat && !isStart) continue;  // avatars don't walk across chairs
    for (auto [x, y] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) front.emplace_back(at.X + x, at.Y + y);
  }
  return best;
}

}  // namespace Sandbox
