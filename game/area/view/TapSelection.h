#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/objects/AreaAvatarView.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;
class FurnitureBehaviour;

/// Finds the object under a tap and reacts: opens a window, plays an animation, or moves the own avatar there.
class TapSelection {
 public:
  Callback<void(const std::string&)> OnTappedAvatar;  // argument: code of another player

  explicit TapSelection(AreaBehaviour& area) : _area(area) {}

  void SmartSelect(Vec3 point);
  void OnTapGestureGardenJob(const GestureInformation& tap);
  void MoveWorkingAvatar(const GestureInformation& tap);
  /// Handles a tap in photo or play mode, in which taps only greet players or move the own avatar.
  void OnTapGestureCamera(const GestureInformation& tap);

  /// Does nothing if there is no path. A running walk continues to the next cell first, except in play mode.
  void MoveSelfAvatar(Vec3 target, Callback<void()> onComplete = {});
  void DisposeSelfAvatarMove() { _selfAvatarMoveObserver.Cancel(); }
  /// Moves the own avatar beside a plant that the player is working on.
  void MoveSelfAvatarNearGrowthTarget(Vec3 cell);
  /// Turns the own avatar, plays a happy action, and sends both to the other players.
  void CheerSelfAvatar();

 private:
  struct TapTarget {
    Vec3 Destination, Cell;
    CellType Type;
  };
  std::optional<TapTarget> FindTapTarget(Vec3 point) const;
  // Return whether they have handled the tap.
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
