#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/scene/Node.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

class AreaAvatarView;

/// Walks an area's character along a path of cells, a little in each frame. Paths begin with their goal and end with
/// the first step.
class MovingBehaviour final : public Component {
 public:
  using Path = Isometric::World::Path;

  /// Another walk ends the one before. True if it arrives, false if it ends earlier.
  AsyncResult<bool> Move(Path path);
  /// Ends at the next cell and then does this instead.
  void OnMoveStart(Callback<void()> action) { _moveStartAction = std::move(action); }
  /// Where it stands. As if it had arrived, if that is asked for.
  void Stop(bool isExecuteComplete);
  /// What it wears or is busy with makes it faster or slower from now on.
  void UpdateSpeedRatio();

  std::optional<Vec3> CurrentTo() const;  // the goal
  std::optional<Vec3> NextCoord() const;
  bool IsMoving() const { return !_path.empty(); }

  void OnWake() override;
  void OnUpdate(float dt) override;

 private:
  void End(bool arrived);

  WeakRef<AreaAvatarView> _avatar;
  Path _path;
  AsyncResult<bool> _walk;
  Callback<void()> _moveStartAction;
  std::optional<float> _speedRatio;
};

}  // namespace Halvo
