#pragma once
#include <bitset>
#include <vector>

#include "engine/scene/Node.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace TobuKit::Isometric {

/// Something that stands on the grid. It keeps its node where it is to be seen, and hears when it turns or moves.
class ObjectBehaviour : public Engine::Component {
 public:
  std::vector<Cell> Cells;  // at their offsets from Coord
  Engine::ObservableValue<Vec3> Coord, DisplayCoord;
  DirectionReactiveProperty Direction{Isometric::Direction::FrontLeft};
  std::bitset<4> Directions;            // the facings that it can take
  std::optional<Isometric::Grid> Grid;  // must be there before it starts

  bool HasDirection(Isometric::Direction direction) const { return Directions.test(ToValue(direction)); }
  bool CanRotate(Isometric::Direction direction) const {
    return direction != Direction.Get() && HasDirection(direction);
  }
  // To the next facing that it can take. Everybody hears of those on the way.
  Isometric::Direction RotateLeft() { return Rotate(Isometric::RotateLeft); }
  Isometric::Direction RotateRight() { return Rotate(Isometric::RotateRight); }
  /// Half around, if it can.
  Isometric::Direction Turn();

  /// Whether one of its cells shares some room with something of that height.
  bool Contains(Vec3 coord, float height) const;
  bool Placed(Vec3 coord) const;

 protected:
  virtual void Reset() = 0;  // after each turn
  virtual void UpdateSortingOrder(Vec3 coord) = 0;
  void OnStart() override;

 private:
  Isometric::Direction Rotate(Isometric::Direction (*next)(Isometric::Direction));
};

using ObjectBehaviourReactiveProperty = Engine::ObservableValue<Engine::WeakRef<ObjectBehaviour>>;

}  // namespace TobuKit::Isometric
