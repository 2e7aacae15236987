#pragma once
#include "game/area/objects/PlaceChangableObject.h"

namespace Halvo {

/// Objects that are moved, turned and removed together in edit mode: one piece of furniture, or a soil with its plant.
/// All of them stand on the same cell. The group does not add them to an AreaGardenView.
class AreaObjectGroup {
 public:
  explicit AreaObjectGroup(Vec3 coord) : _localCoord(coord) {}

  void Add(IPlaceChangableObject& object);
  /// Destroyed objects remove themselves.
  const std::vector<IPlaceChangableObject*>& Members() const { return _members; }
  std::vector<uint64_t> PlaceChangableIds() const;
  AreaObjectVolume Volume() const;

  Vec3 LocalCoord() const { return _localCoord; }
  void SetLocalCoord(Vec3 coord);
  Halvo::Direction Direction() const { return _direction; }
  void SetDirection(Halvo::Direction direction);
  /// Turns to the next direction that all members support.
  void RotateRight();
  void SetDisplayState(DisplayState state);
  void SetHeld(bool held);

  /// Empties the group without moving or destroying its objects.
  void Clear();
  /// Destroys all members.
  void Destroy();

 private:
  bool HasDirection(Halvo::Direction direction) const;

  std::vector<IPlaceChangableObject*> _members;
  Vec3 _localCoord;
  Halvo::Direction _direction = Halvo::Direction::FrontLeft;
  Owner _listens;
};

}  // namespace Halvo
