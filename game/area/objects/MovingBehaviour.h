#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/scene/Node.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

class AreaAvatarView;

/// Moves an avatar along a path of cells. Paths are in reverse order: the destination comes first, the next step last.
class MovingBehaviour final : public Component {
 public:
  using Path = Isometric::World::Path;

  /// Starts to walk and cancels the previous walk. The result is true on arrival and false if the walk was cancelled.
  AsyncResult<bool> Move(Path path);
  /// Ends the walk at the next cell and calls `action` there.
  void OnMoveStart(Callback<void()> action) { _moveStartAction = std::move(action); }
  /// Stops the walk and returns the avatar to the last cell it reached. `isExecuteComplete` reports the walk as
  /// completed.
  void Stop(bool isExecuteComplete);
  /// Recalculates the speed after a change of clothes or status.
  void UpdateSpeedRatio();

  std::optional<Vec3> CurrentTo() const;  // destination of the current walk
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
