#include "game/avatar/balloons/FloatingBalloon.h"

#include "game/area/model/AreaConstant.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {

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
  return camera ? camera->HalfHeight / AreaConstant::InitialZoom : 1;
}

SortingGroup& FloatingBalloon::Group() const {
  auto* const group = Host().Get<SortingGroup>();
  return group ? *group : Host().Add<SortingGroup>();
}

}  // namespace Halvo
