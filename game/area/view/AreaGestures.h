#pragma once
#include "game/core/Halvo.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Hands each gesture to whom the select mode of this moment means: taps, drags over cells, furnishing or the camera.
class AreaGestures {
 public:
  explicit AreaGestures(AreaBehaviour& area) : _area(area) {}
  /// Once for the scene.
  void ListenTo(GestureDetectorBehaviour& detector);
  /// The presenter has set another mode.
  void ChangeSelectMode();

  // ---- what keeps fingers out
  void QuestmotionLockScreen() { _questmotionLockScreen = true; }
  void QuestmotionUnLockScreen() { _questmotionLockScreen = false; }
  bool IsQuestmotionLocked() const { return _questmotionLockScreen; }
  /// Taps wait until it is unlocked, or for so many seconds.
  void WaitingMotionLockScreen(float autoUnlockTime);
  void WaitingMotionUnLockScreen(float delay);
  bool IsWaitingMotionLocked() const { return _waitingMotionLockScreen; }
  /// A finger that gathers drops doesn't move the camera.
  void StartManualDropCollect() { _manualCollectingDrop = true; }
  void EndManualDropCollect() { _manualCollectingDrop = false; }

  void OnPointerDown(const GestureInformation& gesture);
  void OnPointerUp(const GestureInformation& gesture);
  /// A finger was lifted from the balloon beside what is being moved.
  void OnPointerUp();
  /// The finger was lifted over the UI. Whatever it did ends here.
  void OnPointerCancelled();
  void OnTapGesture(const GestureInformation& gesture);
  void OnSwipeGesture(const GestureInformation& gesture);

  // ---- the cell under a point of the world: the front-most thing there, else the ground
  Vec3 ToCellCoord(Vec3 point) const;
  /// What is being moved comes before the rest.
  Vec3 ToCellCoordWithTempWorld(Vec3 point) const;
  /// That of the thing whose picture is there. Where there is none, the same.
  Vec3 ToCellCoordOfPicture(Vec3 point) const;

 private:
  bool IsSecondTouch(Vec3 point, Vec3 cell);
  void BeginChoice(Vec3 point, Vec3 cell);
  void OnSwipeMultiSelect(const GestureInformation& gesture);
  void UpdatePositionIndicator(const GestureInformation& gesture);
  Vec3 WorldPoint(Vec3 screen) const;
  Vec3 ToMeantCoord(Vec3 point, Vec3 cell) const;
  Vec3 ToGroundCoord(Vec3 point) const;

  AreaBehaviour& _area;
  bool _questmotionLockScreen = false, _waitingMotionLockScreen = false, _manualCollectingDrop = false;
  ScopedSubscription _waitingMotionUnLockObserver;
  Vec3 _touched, _touchedPoint;
  bool _isBeside = false;  // the touch chose another plant than the one in front
  double _touchedAt = -1, _changedAt = -1;
};

}  // namespace Halvo
