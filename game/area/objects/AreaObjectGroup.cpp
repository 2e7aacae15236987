#include "game/area/objects/AreaObjectGroup.h"

namespace Halvo {

void AreaObjectGroup::Add(IPlaceChangableObject& object) {
  _members.push_back(&object);
  object.Host().Destroyed.Subscribe(_listens, [this, &object] { std::erase(_members, &object); });
}

std::vector<uint64_t> AreaObjectGroup::PlaceChangableIds() const {
  std::vector<uint64_t> ids;
  for (const auto* const member : _members) ids.push_back(member->Id());
  return ids;
}

AreaObjectVolume AreaObjectGroup::Volume() const {
  AreaObjectVolume volume;
  for (const auto* const member : _members) volume.Merge(member->Volume());
  return volume;
}

void AreaObjectGroup::SetLocalCoord(Vec3 coord) {
  _localCoord = coord;
  for (auto* const member : _members) member->SetLocalCoord(coord);
}

void AreaObjectGroup::SetDirection(Halvo::Direction direction) {
  _direction = direction;
  for (auto* const member : _members) member->SetDirection(direction);
}

bool AreaObjectGroup::HasDirection(Halvo::Direction direction) const {
  return std::ranges::all_of(_members, [&](auto* member) { return member->HasDirection(direction); });
}

void AreaObjectGroup::RotateRight() {
  for (auto next = Isometric::RotateRight(_direction); next != _direction; next = Isometric::RotateRight(next)) {
    if (HasDirection(next)) return SetDirection(next);
  }
}

void AreaObjectGroup::SetDisplayState(DisplayState state) {
  for (auto* const member : _members) member->SetDisplayState(state);
}

void AreaObjectGroup::SetHeld(bool held) {
  for (auto* const member : _members) member->SetHeld(held);
}

void AreaObjectGroup::Clear() {
  _listens.CancelOwned();
  _members.clear();
}

void AreaObjectGroup::Destroy() {
  for (auto* const member : _members) member->Destroy();
  Clear();
}

}  // namespace Halvo
