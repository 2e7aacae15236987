#pragma once
#include <optional>
#include <utility>

#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "game/core/Halvo.h"
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Where the camera looks now, for all that goes with it over the area.
struct CameraMove {
  Vec2 CenterPosition;  // of the zoom: pixels from the lower left
  Vec3 Position;
  float OrthographicSize = 0;
  Vec2 LimitDiff;  // canvas units by which a pinch wanted to go beyond the limits
};

/// What is seen: the middle, and half of the height.
struct CameraFraming {
  Vec3 Position;
  float Size = 0;
};

/// Moves the area's camera: under fingers, by scripts, and when the player comes in. A size is half of the height that
/// is seen, so smaller ones are nearer.
class AreaCameraWork {
 public:
  explicit AreaCameraWork(AreaBehaviour& area) : _area(area) {}

  // ---- coming in
  void InitCameraPosition();
  /// Glides down beside the portal, to where the own avatar looks.
  void ZoomInToInitialZoom(bool isOtherArea);
  /// Where it is, or will be once it has come in: for all who bring it back later.
  CameraFraming TargetFraming() const;

  // ---- under fingers
  void MoveCamera(const GestureInformation& swipe);
  void OnPinchInGesture(const GestureInformation& pinch);
  void OnPinchOutGesture(const GestureInformation& pinch);
  /// Brings back what was pulled beyond the limits, and lets the camera slide on where that is wanted.
  void Release(const GestureInformation& last, bool mayFling);
  void StopFling() { _cameraReverberationTweener.Cancel(); }
  /// The nearest place where the camera may be, or with a soft edge around it.
  Vec3 ToLimitedCameraPosition(Vec3 position, bool allowBoundArea) const;

  // ---- by scripts and other scenes
  Tween ZoomCamera(float zoom, Callback<void()> onComplete, float duration, Easing easing, float delay);
  Tween MoveCamera(Vec3 cameraPos, Callback<void()> onComplete, float duration, Easing easing, float delay);
  /// Stays where it is, whatever was to move it.
  void Halt();
  void MoveCameraByGrid(int gridX, int gridY, float diffX, float diffY, Callback<void()> onComplete, float duration,
                        Easing easing, float delay);
  void ZoomOutMoveCamera(float adjustOrthographicSize, float duration, Easing easing, float delay);
  void SymblZoomOutMotion(Vec3 addCameraPos, float addDuration, const std::string& playingCinemaCode);
  /// Whether a place of the world can be seen, within this share of the screen from its middle.
  bool IsInView(Vec3 place, float share = 1) const;
  /// For all who move what the player looks at: follows it no farther than needed.
  void KeepInView(Vec3 place, float share = 0.6f);
  /// Both at once, as a close-up wants it.
  void Approach(Vec3 cameraPos, float zoom, float duration);
  /// How long a close-up takes so that none feels rushed.
  float GetZoomFeelingDuration(Vec3 cameraPos, float zoomVal) const;

  // ---- close-ups of the player
  void SaveFraming();
  /// To what was seen before them.
  void BackToZoomOutAvatar();
  /// It stays where they have led it.
  void ClearSavedFraming() { _remembered.reset(); }
  void Jump(Vec3 position, float size);

  // ---- while the land is chosen
  /// From so far off that sky and hills can be seen.
  void ShowLandscape();
  /// To what was seen before, unless fingers have zoomed since.
  void LeaveLandscape();

  // ---- places on the screen
  Vec3 CoordToPosition(Vec3 cell) const;  // pixels
  /// As overlays count: to the right and down from the upper left.
  Vec3 CoordToUIPosition(Vec3 cell) const;
  float CurrentCameraZoomRatio() const;
  Vec3 GetCurrentCameraPosition() const { return Eye().Host().Position(); }

  // ---- for first steps that scripts guide
  void StartCameraPosition();
  void DefaultCameraPosition();
  void UpdateCameraPosition();
  void MoveCameraScale(int scale);
  void MoveCameraCoordPosition(std::string code, float startX, float startY, float goalX, float goalY, float distX,
                               float distY, float orthographicSize, float delay, float time);

 private:
  Camera& Eye() const;
  void SetPosition(Vec3 position) { Eye().Host().SetPosition(position); }
  void Report() const;
  /// With the marks whose size goes with the zoom.
  void ReportWithHandles() const;
  void Pinch(const GestureInformation& pinch);
  /// How far it lies beyond that share of the screen.
  Vec2 Beyond(Vec3 place, float share) const;

  AreaBehaviour& _area;
  Tween _cameraZoomPositionTween, _cameraZoomOrthographicSizeTween;  // of coming in
  Tween _cameraReverberationTweener;                                 // slides on after a swipe
  Vec2 _arrival;                                                     // where they end
  std::optional<CameraFraming> _remembered, _beforeLandscape;
  bool _hasPinched = false;  // since the last release
};

}  // namespace Halvo
