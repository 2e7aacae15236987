#pragma once
#include "game/core/Halvo.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Dispatches gestures by the current select mode: to taps, drag selection, edit mode or the camera.
class AreaGestures {
 public:
  explicit AreaGestures(AreaBehaviour& area) : _area(area) {}
  /// Subscribes to all gestures. Call once.
  void ListenTo(GestureDetectorBehaviour& detector);
  /// Call after ModeUtility::CurrentAreaMode has changed.
  void ChangeSelectMode();

  // ---- Locks
  void QuestmotionLockScreen() { _questmotionLockScreen = true; }
  void QuestmotionUnLockScreen() { _questmotionLockScreen = false; }
  bool IsQuestmotionLocked() const { return _questmotionLockScreen; }
  /// Ignores taps until WaitingMotionUnLockScreen(), or for `autoUnlockTime` seconds if that is positive.
  void WaitingMotionLockScreen(float autoUnlockTime);
  void WaitingMotionUnLockScreen(float delay);
  bool IsWaitingMotionLocked() const { return _waitingMotionLockScreen; }
  /// Keeps the camera still while the player collects drops by swiping.
  void StartManualDropCollect() { _manualCollectingDrop = true; }
  void EndManualDropCollect() { _manualCollectingDrop = false; }

  void OnPointerDown(const GestureInformation& gesture);
  void OnPointerUp(const GestureInformation& gesture);
  /// A press on the buttons around the object being moved has ended.
  void OnPointerUp();
  /// The finger was lifted over the UI, which ends the gesture.
  void OnPointerCancelled();
  void OnTapGesture(const GestureInformation& gesture);
  void OnSwipeGesture(const GestureInformation& gesture);

  // ---- Cell at a world position: that of the frontmost plant there, otherwise the cell on the ground
  Vec3 ToCellCoord(Vec3 point) const;
  /// Prefers the object being moved.
  Vec3 ToCellCoordWithTempWorld(Vec3 point) const;
  /// Returns the cell of the object whose picture is at this position, or the same as ToCellCoord() if there is none.
  Vec3 ToCellCoordOfPicture(Vec3 point) const;

 private:
  bool IsSecondPress(const GestureInformation& gesture, Vec3 point, Vec3 cell);
  void BeginSelection(Vec3 point, Vec3 cell);
  void OnSwipeMultiSelect(const GestureInformation& gesture);
  void UpdatePositionIndicator(const GestureInformation& gesture);
  Vec3 WorldPoint(Vec3 screen) const;
  Vec3 ToIntendedCoord(Vec3 point, Vec3 cell) const;
  Vec3 ToGroundCoord(Vec3 point) const;

  AreaBehaviour& _area;
  bool _questmotionLockScreen = false, _waitingMotionLockScreen = false, _manualCollectingDrop = false;
  ScopedSubscription _waitingMotionUnLockObserver;
  Vec3 _pressedCell, _pressedPoint;
  bool _isPlantBehind = false;  // whether the press has selected another plant than the frontmost one
  bool _isSecondPress = false;  // whether the current press is the second one of a double tap
  double _tapTime = -1;         // time of the last tap
};

}  // namespace Halvo
