#include "game/avatar/balloons/FloatingBalloon.h"

#include "game/framework/SharedCamera.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr float FIRST_ZOOM = 383;  // from the middle to the upper edge of what phones show of the area at first

void FloatingBalloon::SetUpPosition() {
  _balloonPosX = Host().Position().x;
  _balloonPosY = Host().Position().y;
}

void FloatingBalloon::ShowBalloon(bool isActive) {
  _isShow = true;
  if (isActive) Show();
}

void FloatingBalloon::HideBalloon() {
  _isShow = false;
  Hide();
}

void FloatingBalloon::SetSortingLayer(const std::string& layer) { Group().SortingLayer = layer; }

float FloatingBalloon::Zoom() {
  const auto& camera = AreaCamera::Get();
  if (!camera) return 1;
  const float canvas = ViewConfiguration::CanvasHeight() / ViewConfiguration::BaseReferenceResolutionHeight;
  return camera->HalfHeight / (FIRST_ZOOM * canvas);
}

SortingGroup& FloatingBalloon::Group() const {
  auto* const group = Host().Get<SortingGroup>();
  return group ? *group : Host().Add<SortingGroup>();
}

}  // namespace Halvo
