#include "game/area/view/AreaCameraWork.h"

#include "engine/render/Window.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using Area = AreaConstant;

Camera& AreaCameraWork::MainCamera() const { return _area.MainCamera(); }

void AreaCameraWork::NotifyMove() const {
  _area.OnMoveCamera(
      {ViewConfiguration::AreaCameraZoomCenter(), MainCamera().Host().WorldPosition(), MainCamera().HalfHeight, {}});
}

void AreaCameraWork::NotifyMoveAndUpdateHandles() const {
  _area.Marks.UpdateFurnitureHandleSize();
  NotifyMove();
}

// ---- Arrival

void AreaCameraWork::InitCameraPosition() {
  _cameraZoomPositionTween.Cancel();
  _cameraZoomOrthographicSizeTween.Cancel();
  _beforeLandscape.reset();
  _savedFraming.reset();  // the saved framing belongs to the former area
  Jump(Area::InitialCamraPosition, Area::InitialFirstZoom);
}

void AreaCameraWork::ZoomInToInitialZoom(bool isOtherArea) {
  _cameraZoomPositionTween.Cancel();
  _cameraZoomOrthographicSizeTween.Cancel();
  const Portal& portal = isOtherArea && _area.OtherPortal ? *_area.OtherPortal : _area.Portal;
  const auto self = _area.SelfAvatarView;
  const Direction facing = self ? self->Direction() : Direction::FrontLeft;
  const bool isRight = facing == Direction::FrontRight || facing == Direction::BackRight;
  const Vec3 beside = isRight ? Vec3(1, -3) : Vec3(-3, 1);
  const Vec3 offset(isRight ? -80 : 80, Isometric::IsBack(facing) ? 128 : 16);
  _arrivalPosition = (_area.Grid().CoordToPosition(portal.ToVector3() + beside) + offset).Flat();

  const auto& motion = MotionParameter::Instance();
  _cameraZoomPositionTween = Motion::MoveLocal(MainCamera().Host(), _arrivalPosition, motion.AreaShowDuration);
  _cameraZoomOrthographicSizeTween =
      Motion::Number(MainCamera(), MainCamera().HalfHeight, Area::InitialZoom, motion.AreaShowDuration,
                     [this](float size) { MainCamera().HalfHeight = size; });
  for (Tween* tween : {&_cameraZoomPositionTween, &_cameraZoomOrthographicSizeTween}) {
    tween->Delay(motion.AreaShowDelay).With(motion.AreaShowEase).OnStep([this] { NotifyMove(); });
  }
}

CameraFraming AreaCameraWork::TargetFraming() const {
  return {_cameraZoomPositionTween.Playing() ? Vec3(_arrivalPosition) : MainCamera().Host().Position().Flat(),
          _cameraZoomOrthographicSizeTween.Playing() ? Area::InitialZoom : MainCamera().HalfHeight};
}

// ---- Gestures

Vec3 AreaCameraWork::ToLimitedCameraPosition(Vec3 position, bool allowBoundArea) const {
  const float far = AreaUtility::GetCameraNormalizedZoomRatio(MainCamera());
  const float edge = allowBoundArea ? Area::CameraPositionBound : 0;
  // Beyond the farthest zoom the lower limit exceeds the upper one. The upper one is used then.
  const auto limit = [&](float value, float min, float minRange, float max, float maxRange) {
    return std::min(edge + max - far * maxRange, std::max(min - edge + far * minRange, value));
  };
  return {limit(position.x, Area::MovableCameraPositionMinXAtMinZoom, Area::MovableCameraPositionMinXRange,
                Area::MovableCameraPositionMaxXAtMinZoom, Area::MovableCameraPositionMaxXRange),
          limit(position.y, Area::MovableCameraPositionMinYAtMinZoom, Area::MovableCameraPositionMinYRange,
                Area::MovableCameraPositionMaxYAtMinZoom, Area::MovableCameraPositionMaxYRange),
          position.z};
}

void AreaCameraWork::MoveCamera(const GestureInformation& swipe) {
  const Vec3 shift = MainCamera().ToWorld(swipe.Current) - MainCamera().ToWorld(swipe.Current - swipe.Delta);
  SetPosition(ToLimitedCameraPosition(MainCamera().Host().Position() - shift.Flat(), true));
  NotifyMoveAndUpdateHandles();
}

void AreaCameraWork::OnPinchInGesture(const GestureInformation& pinch) { Pinch(pinch); }
void AreaCameraWork::OnPinchOutGesture(const GestureInformation& pinch) { Pinch(pinch); }

void AreaCameraWork::Pinch(const GestureInformation& pinch) {
  if (_area.Gestures.IsQuestmotionLocked() || pinch.DistanceBetweenFingers <= 0) return;
  if (!std::exchange(_hasPinched, true)) _area.MultiSelect.CancelSequences();
  _beforeLandscape.reset();
  const Vec3 before = MainCamera().ToWorld(pinch.Current);
  const float size = MainCamera().HalfHeight * (1 - pinch.DistanceDelta / pinch.DistanceBetweenFingers);
  MainCamera().HalfHeight =
      std::clamp(size, Area::MinZoom - Area::CameraZoomBound, Area::MaxZoom + Area::CameraZoomBound);

  // Keeps the position under the fingers fixed.
  const Vec3 wanted = MainCamera().Host().Position() - (MainCamera().ToWorld(pinch.Current) - before).Flat();
  const Vec3 position = ToLimitedCameraPosition(wanted, true);
  SetPosition(position);
  _area.Marks.UpdateFurnitureHandleSize();
  const float unit = 2 * MainCamera().HalfHeight / ViewConfiguration::CanvasHeight();
  _area.OnMoveCamera({pinch.Current.Flat(), MainCamera().Host().WorldPosition(), MainCamera().HalfHeight,
                      (wanted - position).Flat() / unit});
  if (IsEditOrRemoval(ModeUtility::CurrentAreaMode)) _area.OnEditViewRaycast(false);
}

void AreaCameraWork::Release(const GestureInformation& last, bool mayFling) {
  const float size = std::clamp(MainCamera().HalfHeight, Area::MinZoom, Area::MaxZoom);
  if (size != MainCamera().HalfHeight) ZoomCamera(size, {}, 0.4f, Ease::OutQuart, 0);
  _hasPinched = false;
  const Vec2 offset = last.Delta.Flat();
  // After a long frame the next one can be very short, which would result in an unrealistic speed.
  constexpr float MIN_FRAME_SECONDS = 1 / 60.f;
  const float time = last.DeltaTime > 0 ? std::max(last.DeltaTime, MIN_FRAME_SECONDS) : 0;
  if (!mayFling || time <= 0 || (offset.x * offset.x + offset.y * offset.y) / time <= 10) return;
  const Vec3 target = ToLimitedCameraPosition(MainCamera().Host().Position() - offset / time * 0.05f, false);
  _cameraReverberationTweener = Motion::MoveLocal(MainCamera().Host(), target.Flat(), 0.6f);
  _cameraReverberationTweener.With(Ease::OutCubic).OnStep([this] { NotifyMoveAndUpdateHandles(); });
}

// ---- Scripted movements

// Limits for values from scripts. Nothing is visible beyond them, and extreme values would cause rounding errors.
constexpr float NEAREST = 1, FARTHEST = 100'000;
static Vec3 ClampPosition(Vec3 place) {
  return {std::clamp(place.x, -FARTHEST, FARTHEST), std::clamp(place.y, -FARTHEST, FARTHEST)};
}

Tween AreaCameraWork::ZoomCamera(float zoom, Callback<void()> onComplete, float duration, Easing easing, float delay) {
  zoom = std::clamp(zoom, NEAREST, FARTHEST);
  const auto from = [this] { return MainCamera().HalfHeight; };
  const auto set = [this](float size) { MainCamera().HalfHeight = size; };
  return Motion::Number(MainCamera(), from, zoom, duration, set)
      .Delay(delay)
      .With(easing)
      .OnStep([this] { NotifyMoveAndUpdateHandles(); })
      .OnEnd(std::move(onComplete));
}

Tween AreaCameraWork::MoveCamera(Vec3 cameraPos, Callback<void()> onComplete, float duration, Easing easing,
                                 float delay) {
  return Motion::MoveLocal(MainCamera().Host(), ClampPosition(cameraPos).Flat(), duration)
      .Delay(delay)
      .With(easing)
      .OnStep([this] { NotifyMoveAndUpdateHandles(); })
      .OnEnd(std::move(onComplete));
}

Vec2 AreaCameraWork::DistanceOutOfView(Vec3 place, float share) const {
  const float up = MainCamera().HalfHeight * share,
              aside = up * ViewConfiguration::ScreenWidth() / ViewConfiguration::ScreenHeight();
  const Vec2 offset = (place - MainCamera().Host().Position()).Flat();
  return offset - Vec2{std::clamp(offset.x, -aside, aside), std::clamp(offset.y, -up, up)};
}

bool AreaCameraWork::IsInView(Vec3 place, float share) const { return DistanceOutOfView(place, share) == Vec2(); }

void AreaCameraWork::KeepInView(Vec3 place, float share) {
  constexpr float SECONDS = 0.3f;
  const Vec2 offset = DistanceOutOfView(place, share);
  if (offset == Vec2()) return;
  Motion::Cancel(MainCamera().Host());
  MoveCamera(MainCamera().Host().Position() + offset, {}, SECONDS, Ease::OutCubic, 0);
}

void AreaCameraWork::Halt() {
  Motion::Cancel(MainCamera().Host());
  Motion::Cancel(MainCamera());
}

void AreaCameraWork::MoveCameraByGrid(int gridX, int gridY, float diffX, float diffY, Callback<void()> onComplete,
                                      float duration, Easing easing, float delay) {
  const Vec3 cell = _area.Grid().CoordToPosition(float(gridX), float(gridY));
  MoveCamera(cell + Vec3(diffX, diffY), std::move(onComplete), duration, easing, delay);
}

void AreaCameraWork::ZoomOutMoveCamera(float adjustOrthographicSize, float duration, Easing easing, float delay) {
  ZoomCamera(MainCamera().HalfHeight + adjustOrthographicSize, {}, duration, easing, delay);
  MoveCamera(MainCamera().Host().Position(), {}, duration, easing, delay);
}

void AreaCameraWork::SymblZoomOutMotion(Vec3 addCameraPos, float addDuration, const std::string& playingCinemaCode) {
  if (playingCinemaCode.empty()) _area.GardenAvatarDirector.ShowAllNpcNameLabel();
  Approach(MainCamera().Host().Position() + addCameraPos, Area::SymbolZoomOut, addDuration + 0.46f);
}

void AreaCameraWork::Approach(Vec3 cameraPos, float zoom, float duration) {
  const Curve& ease = MotionParameter::Instance().AreaShowEase;
  Halt();
  MoveCamera(cameraPos, {}, duration, ease, 0);
  ZoomCamera(zoom, {}, duration, ease, 0);
}

float AreaCameraWork::GetZoomFeelingDuration(Vec3 cameraPos, float zoomVal) const {
  const float pixels = ViewConfiguration::ScreenHeight() * 0.5f / MainCamera().HalfHeight;  // pixels per world unit
  const Vec2 offset = (MainCamera().Host().Position() - cameraPos).Flat() * pixels;
  const float distance = std::hypot(offset.x, offset.y, 2 * (MainCamera().HalfHeight - zoomVal));
  return std::clamp(distance / 320 * 0.6f, 0.4f, 0.8f);
}

// ---- Close-ups of the own avatar

void AreaCameraWork::SaveFraming() { _savedFraming = TargetFraming(); }

void AreaCameraWork::BackToZoomOutAvatar() {
  if (const auto before = std::exchange(_savedFraming, {})) Jump(before->Position, before->Size);
}

void AreaCameraWork::Jump(Vec3 position, float size) {
  Halt();
  SetPosition(position.Flat());
  MainCamera().HalfHeight = size;
  NotifyMoveAndUpdateHandles();
}

// ---- Choosing scenery

constexpr float LANDSCAPE_SECONDS = 0.5f;

void AreaCameraWork::ShowLandscape() {
  if (!_beforeLandscape) _beforeLandscape = TargetFraming();
  ZoomCamera(Area::MaxZoom, {}, LANDSCAPE_SECONDS, Ease::OutQuart, 0);
  MoveCamera({0, -600}, {}, LANDSCAPE_SECONDS, Ease::OutQuart, 0);
}

void AreaCameraWork::LeaveLandscape() {
  const auto before = std::exchange(_beforeLandscape, {});
  if (!before) return;
  Halt();
  ZoomCamera(before->Size, {}, LANDSCAPE_SECONDS, Ease::OutQuart, 0);
  MoveCamera(before->Position, {}, LANDSCAPE_SECONDS, Ease::OutQuart, 0);
}

// ---- Screen positions

Vec3 AreaCameraWork::CoordToPosition(Vec3 cell) const {
  return MainCamera().ToScreen(_area.Grid().CoordToPosition(cell));
}

Vec3 AreaCameraWork::CoordToUIPosition(Vec3 cell) const {
  const Vec3 place = CoordToPosition(cell);
  return {place.x, ViewConfiguration::ScreenHeight() - std::trunc(place.y)};
}

float AreaCameraWork::CurrentCameraZoomRatio() const { return 1 / AreaUtility::GetCameraZoomRatio(MainCamera()); }

// ---- Tutorial scripts

void AreaCameraWork::StartCameraPosition() { Jump(_area.Grid().CoordToPosition(5, 10) + Vec3(0, 2500), 500); }
void AreaCameraWork::DefaultCameraPosition() { Jump({}, Area::InitialZoom); }

void AreaCameraWork::UpdateCameraPosition() {
  MoveCamera(
      MainCamera().Host().Position() - Vec3(0, 2300), [this] { _area.Motions.OnTutorial("title"); }, 7, {}, 5);
}

void AreaCameraWork::MoveCameraScale(int scale) {
  ZoomCamera(
      float(scale), [this] { _area.Motions.OnTutorial(""); }, 1, {}, 0);
}

void AreaCameraWork::MoveCameraCoordPosition(std::string code, float startX, float startY, float goalX, float goalY,
                                             float distX, float distY, float orthographicSize, float delay,
                                             float time) {
  SetPosition(ClampPosition({startX, startY}));
  const auto arrived = [this, code = std::move(code), orthographicSize, time] {
    const auto done = [this, code] { _area.Motions.OnTutorial(code); };
    if (orthographicSize > 0) ZoomCamera(orthographicSize, done, time, {}, 0);
    else done();
  };
  MoveCamera({distX + goalX, distY + goalY}, arrived, time, {}, std::max(delay, 0.f));
}

}  // namespace Halvo
