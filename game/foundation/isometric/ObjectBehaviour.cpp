#include "game/foundation/isometric/ObjectBehaviour.h"

namespace TobuKit::Isometric {

using Facing = Isometric::Direction;

Facing ObjectBehaviour::Rotate(Facing (*next)(Facing)) {
  if (Directions.none()) return Direction.Get();
  do Direction.Set(next(Direction.Get()));
  while (!HasDirection(Direction.Get()));
  return Direction.Get();
}

Facing ObjectBehaviour::Turn() {
  const Facing opposite = Isometric::Turn(Direction.Get());
  if (HasDirection(opposite)) Direction.Set(opposite);
  return Direction.Get();
}

bool ObjectBehaviour::Contains(Vec3 coord, float height) const {
  return std::ranges::any_of(Cells, [&](const Cell& cell) {
    const Vec3 place = Coord.Get() + cell.Coord;
    return Approximately(place.x, coord.x) && Approximately(place.y, coord.y) && place.z < coord.z + height &&
           coord.z < place.z + cell.Height;
  });
}

bool ObjectBehaviour::Placed(Vec3 coord) const {
  return std::ranges::any_of(Cells, [&](const Cell& cell) {
    const Vec3 place = Coord.Get() + cell.Coord;
    return Approximately(place.x, coord.x) && Approximately(place.y, coord.y) && Approximately(place.z, coord.z);
  });
}

void ObjectBehaviour::OnStart() {
  if (!Grid) throw std::logic_error("Grid: is missing");
  Direction.Subscribe(*this, [this] { Reset(); });
  DisplayCoord.Subscribe(*this, [this](const Vec3& coord) {
    Host().SetPosition(Grid->CoordToPosition(coord));
    UpdateSortingOrder(coord);
  });
}

}  // namespace TobuKit::Isometric
