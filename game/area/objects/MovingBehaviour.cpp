#include "game/area/objects/MovingBehaviour.h"

#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

void MovingBehaviour::OnWake() {
  _avatar = Host().Get<AreaAvatarView>();
  SetEnabled(false);  // no updates while the avatar stands
}

AsyncResult<bool> MovingBehaviour::Move(Path path) {
  Stop(false);
  if (path.empty()) return _walk = {}, _walk(true), _walk;
  _path = std::move(path);
  _walk = {};
  SetEnabled(true);
  return _walk;
}

void MovingBehaviour::Stop(bool isExecuteComplete) {
  if (!IsMoving()) return;
  _avatar->SetCoord(_avatar->Coord());  // the avatar may be between two cells
  End(isExecuteComplete);
}

void MovingBehaviour::End(bool arrived) {
  _path.clear();
  SetEnabled(false);
  const auto walk = _walk;  // a copy, since listeners may start the next walk
  walk(arrived);
}

void MovingBehaviour::UpdateSpeedRatio() { _speedRatio = _avatar->GetSpeedRatio(); }

std::optional<Vec3> MovingBehaviour::CurrentTo() const {
  if (_path.empty()) return std::nullopt;
  return _path.front();
}

std::optional<Vec3> MovingBehaviour::NextCoord() const {
  if (_path.empty()) return std::nullopt;
  return _path.back();
}

void MovingBehaviour::OnUpdate(float dt) {
  if (!IsMoving()) return;
  if (!_speedRatio) UpdateSpeedRatio();
  if (_moveStartAction) _path = {_path.back()};
  const Vec3 from = _avatar->Coord(), to = _path.back();
  Node& node = _avatar->Host();
  const Vec3 place = _avatar->Grid().CoordToPosition(to);
  const Vec2 offset = (place - node.Position()).Flat();

  if (from != to) _avatar->WalkToward(AreaUtility::DirectionToward(from, to));
  // The ground is seen at an angle: vertical movement on the screen covers more ground per pixel, so it is slower.
  const float speed = (_path.size() == 1 ? AreaConstant::MoveSpeedWalk : AreaConstant::MoveSpeedRun) * *_speedRatio;
  const float length = offset.Length();
  const Vec2 ahead = length > 0 ? offset / length : Vec2();
  const float foreshortened = AreaConstant::MoveRatio + std::abs(ahead.x) * (1 - AreaConstant::MoveRatio);
  const float step = speed * dt * foreshortened;
  if (step < length - AreaConstant::MovementEpsilon) {
    node.SetPosition(node.Position() + ahead * step);
    _avatar->Avatar().UpdateAreaAvatarBalloonPosition();
    return;
  }
  _path.pop_back();
  _avatar->SetCoord(to);
  if (IsMoving()) return;
  const auto instead = std::exchange(_moveStartAction, {});
  End(!instead);
  instead();
}

}  // namespace Halvo
