#pragma once
#include <optional>
#include <utility>

#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "game/core/Halvo.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// State of the camera, for UI elements that follow objects in the area.
struct CameraMove {
  Vec2 CenterPosition;  // centre of the zoom, in pixels from the lower left
  Vec3 Position;
  float OrthographicSize = 0;
  Vec2 LimitDiff;  // distance by which a pinch exceeded the limits, in canvas units
};

/// Visible part of the area: its centre and half its height.
struct CameraFraming {
  Vec3 Position;
  float Size = 0;
};

/// Controls the area's camera: gestures, scripted movements and the motion on arrival. Zooms are half the visible
/// height, so smaller values are closer.
class AreaCameraWork {
 public:
  explicit AreaCameraWork(AreaBehaviour& area) : _area(area) {}

  // ---- Arrival
  void InitCameraPosition();
  /// Moves and zooms from the initial overview to the entrance, on the side to which the own avatar looks.
  void ZoomInToInitialZoom(bool isOtherArea);
  /// Returns what the camera shows now, or at the end of the arrival motion if that is still running.
  CameraFraming TargetFraming() const;

  // ---- Gestures
  void MoveCamera(const GestureInformation& swipe);
  void OnPinchInGesture(const GestureInformation& pinch);
  void OnPinchOutGesture(const GestureInformation& pinch);
  /// Ends a gesture: returns the camera from beyond its limits, and lets it slide on if `mayFling` is set.
  void Release(const GestureInformation& last, bool mayFling);
  void StopFling() { _cameraReverberationTweener.Cancel(); }
  /// Returns the closest allowed position. With `allowBoundArea` the limits are a little wider, as during a drag.
  Vec3 ToLimitedCameraPosition(Vec3 position, bool allowBoundArea) const;

  // ---- Scripted movements
  Tween ZoomCamera(float zoom, Callback<void()> onComplete, float duration, Easing easing, float delay);
  Tween MoveCamera(Vec3 cameraPos, Callback<void()> onComplete, float duration, Easing easing, float delay);
  /// Cancels all running movements.
  void Halt();
  void MoveCameraByGrid(int gridX, int gridY, float diffX, float diffY, Callback<void()> onComplete, float duration,
                        Easing easing, float delay);
  void ZoomOutMoveCamera(float adjustOrthographicSize, float duration, Easing easing, float delay);
  void SymblZoomOutMotion(Vec3 addCameraPos, float addDuration, const std::string& playingCinemaCode);
  /// Returns whether this world position is visible, within `share` of the screen around its centre.
  bool IsInView(Vec3 place, float share = 1) const;
  /// Moves the camera as little as needed to satisfy IsInView().
  void KeepInView(Vec3 place, float share = 0.6f);
  /// Moves and zooms at the same time.
  void Approach(Vec3 cameraPos, float zoom, float duration);
  /// Returns a duration for Approach() that suits the distance.
  float GetZoomFeelingDuration(Vec3 cameraPos, float zoomVal) const;

  // ---- Close-ups of the own avatar
  void SaveFraming();
  /// Returns the camera to the framing that SaveFraming() has saved.
  void BackToZoomOutAvatar();
  /// Keeps the current position after a close-up.
  void ClearSavedFraming() { _savedFraming.reset(); }
  void Jump(Vec3 position, float size);

  // ---- Choosing scenery
  /// Zooms out until sky and hills are visible.
  void ShowLandscape();
  /// Returns the camera to its former position, unless the player has zoomed since.
  void LeaveLandscape();

  // ---- Screen positions
  Vec3 CoordToPosition(Vec3 cell) const;  // position on the screen in pixels
  /// Returns the position on the screen in pixels from the upper left.
  Vec3 CoordToUIPosition(Vec3 cell) const;
  float CurrentCameraZoomRatio() const;
  Vec3 GetCurrentCameraPosition() const { return MainCamera().Host().Position(); }

  // ---- Tutorial scripts
  void StartCameraPosition();
  void DefaultCameraPosition();
  void UpdateCameraPosition();
  void MoveCameraScale(int scale);
  void MoveCameraCoordPosition(std::string code, float startX, float startY, float goalX, float goalY, float distX,
                               float distY, float orthographicSize, float delay, float time);

 private:
  Camera& MainCamera() const;
  void SetPosition(Vec3 position) { MainCamera().Host().SetPosition(position); }
  void NotifyMove() const;
  /// Like NotifyMove(), but also updates the edit handles, whose size depends on the zoom.
  void NotifyMoveAndUpdateHandles() const;
  void Pinch(const GestureInformation& pinch);
  /// Returns how far a position lies outside the area that IsInView() accepts.
  Vec2 DistanceOutOfView(Vec3 place, float share) const;

  AreaBehaviour& _area;
  Tween _cameraZoomPositionTween, _cameraZoomOrthographicSizeTween;  // motions on arrival
  Tween _cameraReverberationTweener;                                 // slide after a swipe
  Vec2 _arrivalPosition;                                             // camera position at the end of the arrival motion
  std::optional<CameraFraming> _savedFraming, _beforeLandscape;
  bool _hasPinched = false;  // whether a pinch has occurred since the last Release()
};

}  // namespace Halvo
