#include "game/area/view/AreaCameraWork.h"

#include "engine/render/Window.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using Area = AreaConstant;

Camera& AreaCameraWork::Eye() const { return _area.MainCamera(); }

void AreaCameraWork::Report() const {
  _area.OnMoveCamera({ViewConfiguration::AreaCameraZoomCenter(), Eye().Host().WorldPosition(), Eye().HalfHeight, {}});
}

void AreaCameraWork::ReportWithHandles() const {
  _area.Marks.UpdateFurnitureHandleSize();
  Report();
}

// ---- Arrival

void AreaCameraWork::InitCameraPosition() {
  _cameraZoomPositionTween.Cancel();
  _cameraZoomOrthographicSizeTween.Cancel();
  _beforeLandscape.reset();
  _remembered.reset();  // it belongs to the former area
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
  _arrival = (_area.Grid().CoordToPosition(portal.ToVector3() + beside) + offset).Flat();

  const auto& motion = MotionParameter::Instance();
  _cameraZoomPositionTween = Motion::MoveLocal(Eye().Host(), _arrival, motion.AreaShowDuration);
  _cameraZoomOrthographicSizeTween = Motion::Number(Eye(), Eye().HalfHeight, Area::InitialZoom, motion.AreaShowDuration,
                                                    [this](float size) { Eye().HalfHeight = size; });
  for (Tween* tween : {&_cameraZoomPositionTween, &_cameraZoomOrthographicSizeTween}) {
    tween->Delay(motion.AreaShowDelay).With(motion.AreaShowEase).OnStep([this] { Report(); });
  }
}

CameraFraming AreaCameraWork::TargetFraming() const {
  return {_cameraZoomPositionTween.Playing() ? Vec3(_arrival) : Eye().Host().Position().Flat(),
          _cameraZoomOrthographicSizeTween.Playing() ? Area::InitialZoom : Eye().HalfHeight};
}

// ---- Gestures

Vec3 AreaCameraWork::ToLimitedCameraPosition(Vec3 position, bool allowBoundArea) const {
  const float far = AreaUtility::GetCameraNormalizedZoomRatio(Eye());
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
  const Vec3 shift = Eye().ToWorld(swipe.Current) - Eye().ToWorld(swipe.Current - swipe.Delta);
  SetPosition(ToLimitedCameraPosition(Eye().Host().Position() - shift.Flat(), true));
  ReportWithHandles();
}

void AreaCameraWork::OnPinchInGesture(const GestureInformation& pinch) { Pinch(pinch); }
void AreaCameraWork::OnPinchOutGesture(const GestureInformation& pinch) { Pinch(pinch); }

void AreaCameraWork::Pinch(const GestureInformation& pinch) {
  if (_area.Gestures.IsQuestmotionLocked() || pinch.DistanceBetweenFingers <= 0) return;
  if (!std::exchange(_hasPinched, true)) _area.MultiSelect.CancelSequences();
  _beforeLandscape.reset();
  const Vec3 before = Eye().ToWorld(pinch.Current);
  const float size = Eye().HalfHeight * (1 - pinch.DistanceDelta / pinch.DistanceBetweenFingers);
  Eye().HalfHeight = std::clamp(size, Area::MinZoom - Area::CameraZoomBound, Area::MaxZoom + Area::CameraZoomBound);

  // Keeps the position under the fingers fixed.
  const Vec3 wanted = Eye().Host().Position() - (Eye().ToWorld(pinch.Current) - before).Flat();
  const Vec3 position = ToLimitedCameraPosition(wanted, true);
  SetPosition(position);
  _area.Marks.UpdateFurnitureHandleSize();
  const float unit = 2 * Eye().HalfHeight / ViewConfiguration::CanvasHeight();
  _area.OnMoveCamera(
      {pinch.Current.Flat(), Eye().Host().WorldPosition(), Eye().HalfHeight, (wanted - position).Flat() / unit});
  if (IsEditOrRemoval(ModeUtility::CurrentAreaMode)) _area.OnEditViewRaycast(false);
}

void AreaCameraWork::Release(const GestureInformation& last, bool mayFling) {
  const float size = std::clamp(Eye().HalfHeight, Area::MinZoom, Area::MaxZoom);
  if (size != Eye().HalfHeight) ZoomCamera(size, {}, 0.4f, Ease::OutQuart, 0);
  _hasPinched = false;
  const Vec2 way = last.Delta.Flat();
  // After a long frame the next one can be very short, which would result in an unrealistic speed.
  constexpr float SHORTEST = 1 / 60.f;
  const float time = last.DeltaTime > 0 ? std::max(last.DeltaTime, SHORTEST) : 0;
  if (!mayFling || time <= 0 || (way.x * way.x + way.y * way.y) / time <= 10) return;
  const Vec3 target = ToLimitedCameraPosition(Eye().Host().Position() - way / time * 0.05f, false);
  _cameraReverberationTweener = Motion::MoveLocal(Eye().Host(), target.Flat(), 0.6f);
  _cameraReverberationTweener.With(Ease::OutCubic).OnStep([this] { ReportWithHandles(); });
}

// ---- Scripted movements

// Limits for values from scripts. Nothing is visible beyond them, and extreme values would cause rounding errors.
constexpr float NEAREST = 1, FARTHEST = 100'000;
static Vec3 InReach(Vec3 place) {
  return {std::clamp(place.x, -FARTHEST, FARTHEST), std::clamp(place.y, -FARTHEST, FARTHEST)};
}

Tween AreaCameraWork::ZoomCamera(float zoom, Callback<void()> onComplete, float duration, Easing easing, float delay) {
  zoom = std::clamp(zoom, NEAREST, FARTHEST);
  const auto from = [this] { return Eye().HalfHeight; };
  const auto set = [this](float size) { Eye().HalfHeight = size; };
  return Motion::Number(Eye(), from, zoom, duration, set)
      .Delay(delay)
      .With(easing)
      .OnStep([this] { ReportWithHandles(); })
      .OnEnd(std::move(onComplete));
}

Tween AreaCameraWork::MoveCamera(Vec3 cameraPos, Callback<void()> onComplete, float duration, Easing easing,
                                 float delay) {
  return Motion::MoveLocal(Eye().Host(), InReach(cameraPos).Flat(), duration)
      .Delay(delay)
      .With(easing)
      .OnStep([this] { ReportWithHandles(); })
      .OnEnd(std::move(onComplete));
}

Vec2 AreaCameraWork::Beyond(Vec3 place, float share) const {
  const float up = Eye().HalfHeight * share,
              aside = up * ViewConfiguration::ScreenWidth() / ViewConfiguration::ScreenHeight();
  const Vec2 way = (place - Eye().Host().Position()).Flat();
  return way - Vec2{std::clamp(way.x, -aside, aside), std::clamp(way.y, -up, up)};
}

bool AreaCameraWork::IsInView(Vec3 place, float share) const { return Beyond(place, share) == Vec2(); }

void AreaCameraWork::KeepInView(Vec3 place, float share) {
  constexpr float SECONDS = 0.3f;
  const Vec2 way = Beyond(place, share);
  if (way == Vec2()) return;
  Motion::Cancel(Eye().Host());
  MoveCamera(Eye().Host().Position() + way, {}, SECONDS, Ease::OutCubic, 0);
}

void AreaCameraWork::Halt() {
  Motion::Cancel(Eye().Host());
  Motion::Cancel(Eye());
}

void AreaCameraWork::MoveCameraByGrid(int gridX, int gridY, float diffX, float diffY, Callback<void()> onComplete,
                                      float duration, Easing easing, float delay) {
  const Vec3 cell = _area.Grid().CoordToPosition(float(gridX), float(gridY));
  MoveCamera(cell + Vec3(diffX, diffY), std::move(onComplete), duration, easing, delay);
}

void AreaCameraWork::ZoomOutMoveCamera(float adjustOrthographicSize, float duration, Easing easing, float delay) {
  ZoomCamera(Eye().HalfHeight + adjustOrthographicSize, {}, duration, easing, delay);
  MoveCamera(Eye().Host().Position(), {}, duration, easing, delay);
}

void AreaCameraWork::SymblZoomOutMotion(Vec3 addCameraPos, float addDuration, const std::string& playingCinemaCode) {
  if (playingCinemaCode.empty()) _area.GardenAvatarDirector.ShowAllNpcNameLabel();
  Approach(Eye().Host().Position() + addCameraPos, Area::SymbolZoomOut, addDuration + 0.46f);
}

void AreaCameraWork::Approach(Vec3 cameraPos, float zoom, float duration) {
  const Curve& ease = MotionParameter::Instance().AreaShowEase;
  Halt();
  MoveCamera(cameraPos, {}, duration, ease, 0);
  ZoomCamera(zoom, {}, duration, ease, 0);
}

float AreaCameraWork::GetZoomFeelingDuration(Vec3 cameraPos, float zoomVal) const {
  const float pixels = ViewConfiguration::ScreenHeight() * 0.5f / Eye().HalfHeight;  // pixels per world unit
  const Vec2 way = (Eye().Host().Position() - cameraPos).Flat() * pixels;
  const float distance = std::hypot(way.x, way.y, 2 * (Eye().HalfHeight - zoomVal));
  return std::clamp(distance / 320 * 0.6f, 0.4f, 0.8f);
}

// ---- Close-ups of the own avatar

void AreaCameraWork::SaveFraming() { _remembered = TargetFraming(); }

void AreaCameraWork::BackToZoomOutAvatar() {
  if (const auto before = std::exchange(_remembered, {})) Jump(before->Position, before->Size);
}

void AreaCameraWork::Jump(Vec3 position, float size) {
  Halt();
  SetPosition(position.Flat());
  Eye().HalfHeight = size;
  ReportWithHandles();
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

Vec3 AreaCameraWork::CoordToPosition(Vec3 cell) const { return Eye().ToScreen(_area.Grid().CoordToPosition(cell)); }

Vec3 AreaCameraWork::CoordToUIPosition(Vec3 cell) const {
  const Vec3 place = CoordToPosition(cell);
  return {place.x, ViewConfiguration::ScreenHeight() - std::trunc(place.y)};
}

float AreaCameraWork::CurrentCameraZoomRatio() const { return 1 / AreaUtility::GetCameraZoomRatio(Eye()); }

// ---- Tutorial scripts

void AreaCameraWork::StartCameraPosition() { Jump(_area.Grid().CoordToPosition(5, 10) + Vec3(0, 2500), 500); }
void AreaCameraWork::DefaultCameraPosition() { Jump({}, Area::InitialZoom); }

void AreaCameraWork::UpdateCameraPosition() {
  MoveCamera(
      Eye().Host().Position() - Vec3(0, 2300), [this] { _area.Motions.OnTutorial("title"); }, 7, {}, 5);
}

void AreaCameraWork::MoveCameraScale(int scale) {
  ZoomCamera(
      float(scale), [this] { _area.Motions.OnTutorial(""); }, 1, {}, 0);
}

void AreaCameraWork::MoveCameraCoordPosition(std::string code, float startX, float startY, float goalX, float goalY,
                                             float distX, float distY, float orthographicSize, float delay,
                                             float time) {
  SetPosition(InReach({startX, startY}));
  const auto arrived = [this, code = std::move(code), orthographicSize, time] {
    const auto done = [this, code] { _area.Motions.OnTutorial(code); };
    if (orthographicSize > 0) ZoomCamera(orthographicSize, done, time, {}, 0);
    else done();
  };
  MoveCamera({distX + goalX, distY + goalY}, arrived, time, {}, std::max(delay, 0.f));
}

}  // namespace Halvo
