#pragma once
#include "game/area/objects/PlaceChangableObject.h"

namespace Halvo {

/// Things that move, turn and end together while the player furnishes: a new piece, or a plot with its plant. They all
/// stand at the cell of the group. No layer knows it.
class AreaObjectGroup {
 public:
  explicit AreaObjectGroup(Vec3 coord) : _localCoord(coord) {}

  void Add(IPlaceChangableObject& object);
  /// Those that have ended have left it.
  const std::vector<IPlaceChangableObject*>& Members() const { return _members; }
  std::vector<uint64_t> PlaceChangableIds() const;
  AreaObjectVolume Volume() const;

  Vec3 LocalCoord() const { return _localCoord; }
  void SetLocalCoord(Vec3 coord);
  Halvo::Direction Direction() const { return _direction; }
  void SetDirection(Halvo::Direction direction);
  /// To the next facing that all of them can have.
  void RotateRight();
  void SetDisplayState(DisplayState state);
  void SetHeld(bool held);

  /// They stay where they are.
  void Clear();
  /// With all of them.
  void Destroy();

 private:
  bool HasDirection(Halvo::Direction direction) const;

  std::vector<IPlaceChangableObject*> _members;
  Vec3 _localCoord;
  Halvo::Direction _direction = Halvo::Direction::FrontLeft;
  Owner _listens;
};

}  // namespace Halvo
