#include "game/avatar/balloons/StatusBalloonView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

bool StatusBalloonView::UpdateStatus(AreaAvatarStatus status) {
  const SpriteRef* const icons[]{&_editArea, &_dressup, &_map, &_loading, &_shop, &_gacha, &_otherUI, &_quiet};
  const int place = int(status) - int(AreaAvatarStatus::EditArea);
  const bool isAway = place >= 0 && place < int(std::size(icons));
  _icon->Image = isAway ? *icons[place] : _otherUI;
  return isAway;
}

void StatusBalloonView::UpdatePosition(Vec3 localPosition, Vec2 localScale) {
  // When the camera is far away, the balloon stops growing and moves up instead.
  constexpr float MAX_SIZE = 150, RISE = 0.01f;
  const float scale = Zoom() * MAX_SIZE, extra = std::max(scale - MAX_SIZE, 0.f);
  Host().SetScale(Vec2{1, 1} * std::min(scale, MAX_SIZE));
  Host().SetPosition(localPosition + Vec3(_balloonPosX, (localScale.y + extra * RISE) * _balloonPosY));
}

REGISTER_COMPONENT(StatusBalloonView);

}  // namespace Halvo
