#include "game/avatar/balloons/FloatingBalloon.h"

#include "game/framework/SharedCamera.h"

namespace Halvo {

static constexpr float FIRST_ZOOM = 383;  // from the middle to the upper edge of what the area's camera sees at first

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
  return camera ? camera->HalfHeight / FIRST_ZOOM : 1;
}

SortingGroup& FloatingBalloon::Group() const {
  auto* const group = Host().Get<SortingGroup>();
  return group ? *group : Host().Add<SortingGroup>();
}

}  // namespace Halvo
