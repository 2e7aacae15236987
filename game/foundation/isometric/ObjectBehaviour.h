#pragma once
#include <bitset>
#include <vector>

#include "engine/scene/Node.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace TobuKit::Isometric {

/// Object on the grid. Moves its node to the right position on the screen, and reacts to rotation.
class ObjectBehaviour : public Engine::Component {
 public:
  std::vector<Cell> Cells;  // coordinates relative to `Coord`
  Engine::ObservableValue<Vec3> Coord, DisplayCoord;
  DirectionReactiveProperty Direction{Isometric::Direction::FrontLeft};
  std::bitset<4> Directions;            // directions that the object can have
  std::optional<Isometric::Grid> Grid;  // must be set before OnStart

  bool HasDirection(Isometric::Direction direction) const { return Directions.test(ToValue(direction)); }
  bool CanRotate(Isometric::Direction direction) const {
    return direction != Direction.Get() && HasDirection(direction);
  }
  // Rotate to the next allowed direction. Observers of `Direction` are notified of skipped directions, too.
  Isometric::Direction RotateLeft() { return Rotate(Isometric::RotateLeft); }
  Isometric::Direction RotateRight() { return Rotate(Isometric::RotateRight); }
  /// Rotates by 180 degrees if that direction is allowed.
  Isometric::Direction Turn();

  /// Returns whether one of the object's cells overlaps something of this height at `coord`.
  bool Contains(Vec3 coord, float height) const;
  bool Placed(Vec3 coord) const;

 protected:
  virtual void Reset() = 0;  // called after each rotation
  virtual void UpdateSortingOrder(Vec3 coord) = 0;
  void OnStart() override;

 private:
  Isometric::Direction Rotate(Isometric::Direction (*next)(Isometric::Direction));
};

using ObjectBehaviourReactiveProperty = Engine::ObservableValue<Engine::WeakRef<ObjectBehaviour>>;

}  // namespace TobuKit::Isometric
