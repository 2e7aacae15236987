#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/objects/AreaAvatarView.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;
class FurnitureBehaviour;

/// Finds out what the player has touched, and answers: a window opens, an animal plays, the own avatar walks there.
class TapSelection {
 public:
  Callback<void(const std::string&)> OnTappedAvatar;  // another player's code

  explicit TapSelection(AreaBehaviour& area) : _area(area) {}

  void SmartSelect(Vec3 point);
  void OnTapGestureGardenJob(const GestureInformation& tap);
  void MoveWorkingAvatar(const GestureInformation& tap);
  /// While photos are taken or players play, a tap greets people or leads the own avatar on.
  void OnTapGestureCamera(const GestureInformation& tap);

  /// Does nothing if there is no way. A running step is finished first, except while playing.
  void MoveSelfAvatar(Vec3 target, Callback<void()> onComplete = {});
  void DisposeSelfAvatarMove() { _selfAvatarMoveObserver.Cancel(); }
  /// Beside a plant that is to be looked after.
  void MoveSelfAvatarNearGrowthTarget(Vec3 cell);
  /// Turns one step, is happy, and lets the others know.
  void CheerSelfAvatar();

 private:
  struct Spot {
    Vec3 Destination, Cell;
    CellType Type;
  };
  std::optional<Spot> SpotAt(Vec3 point) const;
  // True if that was it.
  bool TapFurniture(FurnitureBehaviour& furniture);
  bool TapAvatar(AreaAvatarView& avatar);
  bool TapBridge(AreaAvatarView& avatar);
  void TapFarmAnimal(AreaAvatarView& animal);
  void TapGround(Vec3 point);
  void ShowTapMarks(Vec3 target);

  AreaBehaviour& _area;
  ScopedSubscription _selfAvatarMoveObserver;
};

}  // namespace Halvo
