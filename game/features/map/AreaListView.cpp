#include "game/features/map/AreaListView.h"

#include "engine/base/Random.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr float RISE = 48;  // distance by which the clouds rise

void AreaListMapView::Initialize() {
  _closeButton->SetPosition(_closeButton->X() - ViewConfiguration::SafeAreaFeelingRight(), _closeButton->Y());
  for (auto& cloud : _clouds) _cloudPlaces.push_back(cloud->UIRect().Position());
}

void AreaListMapView::CalLineData() {
  const auto& motion = MotionParameter::Instance();
  _baseContainer->CalLineData(motion.MapScrollBaseQuestIcon);
  _eventContainer->CalLineData(motion.MapScrollEventIcon);
}

void AreaListMapView::SetInitialButtonPosition() {
  _eventContainer->SetInitialButtonPosition();
  _baseContainer->SetInitialButtonPosition();
}

void AreaListMapView::UpdateButtonPosition() {
  _eventContainer->UpdateButtonPosition();
  _baseContainer->UpdateButtonPosition();
}

/// Returns how far the map has to move down to be invisible.
float AreaListMapView::HiddenOffset() const {
  return (ViewConfiguration::CanvasHeight() + ViewConfiguration::SafeAreaBottom() + _background->Height()) / 2;
}

void AreaListMapView::KillCloudAnimation() {
  for (auto& cloud : _clouds) Motion::Cancel(cloud->Host());
}

void AreaListMapView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  HideUIMotion(false);
  SetTouchBlocked(*this, false);
  SetInitialButtonPosition();
  Motion::Move(Host(), {}, motion.UIAreaListShowDuration).With(motion.UIAreaListShowYEase);
  After(*this, 0.6, [this] { _baseContainer->MinizouJump(); });
  After(*this, 0.68, [this] { _eventContainer->MinizouJump(); });
  for (size_t i = 0; i < _clouds.size(); ++i) {
    const float seconds = motion.UIAreaListShowDuration + 0.1f + Random::Fraction() / 2;
    Motion::MoveY(_clouds[i]->Host(), _cloudPlaces[i].y, seconds).With(motion.UIAreaListShowYEase).Delay(0.2f);
  }
}

void AreaListMapView::HideUIMotion(bool doMotion) {
  const auto& motion = MotionParameter::Instance();
  KillCloudAnimation();
  Motion::Cancel(Host());
  SetTouchBlocked(*this, true);
  if (!doMotion) {
    SetPosition(0, -270 - HiddenOffset());
    for (size_t i = 0; i < _clouds.size(); ++i) _clouds[i]->SetPosition(_cloudPlaces[i] - Vec2{0, RISE});
    return _eventContainer->HideAreaOutSideButton();
  }
  Motion::Move(Host(), {0, -230 - HiddenOffset()}, motion.UIAreaListHideDuration)
      .With(motion.UIAreaListHideYEase)
      .Delay(0.14f);
  for (size_t i = 0; i < _clouds.size(); ++i) {
    const float seconds = motion.UIAreaListHideDuration - 0.14f + Random::Fraction() * 0.4f,
                way = RISE + (i == 0 ? 50.f : 23.f);
    Motion::MoveY(_clouds[i]->Host(), _cloudPlaces[i].y - way, seconds).With(motion.UIAreaListHideYEase);
  }
  After(*this, 0.2, [this] { _eventContainer->HideAreaOutSideButton(); });
}

void AreaListView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _areaMap->Initialize();
  HideUIMotion(false);
}

void AreaListView::ShowUIMotion() {
  _areaMap->ShowUIMotion();
  IsOpen = true;
}

void AreaListView::HideUIMotion(bool doMotion) {
  _areaMap->HideUIMotion(doMotion);
  IsOpen = false;
}

REGISTER_COMPONENT(AreaListMapView);
REGISTER_COMPONENT(AreaListView);

}  // namespace Halvo
