#include "game/ui/toolkit/YRArrow.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRArrow::UpdateDirection(std::string_view direction) {
  constexpr float LONG = 62, SHORT = 52, WAY = 5;
  const auto point = [&](const SpriteRef& picture, Vec2 size, Vec2 rest) {
    _arrow->SetImage(picture).SetSize(size.x, size.y);
    _movePosition = rest;
  };
  if (direction == "up") point(_upArrow, {LONG, SHORT}, {0, -WAY});
  else if (direction == "down") point(_downArrow, {LONG, SHORT}, {0, WAY});
  else if (direction == "left") point(_leftArrow, {SHORT, LONG}, {WAY, 0});
  else if (direction == "right") point(_rightArrow, {SHORT, LONG}, {-WAY, 0});
  else _movePosition = {};
  HideUIMotion();
}

void YRArrow::ShowUIMotion(bool, float delay) {
  Clean();
  if (!_isUseable) return Hide();
  Show();
  _arrow->SetColor(0xFFFFFF, 0);
  Motion::Fade(_arrow->ImageComponent(), 1, 0.16f).Delay(delay);
  Spring(delay);
}

void YRArrow::Spring(float delay) {
  Node& arrow = _arrow->Host();
  _arrow->SetPosition(_movePosition);
  Motion::Move(arrow, {}, 0.46f).Delay(delay).With(Ease::OutBack).BindTo(*this).OnEnd([this, &arrow] {
    Motion::Move(arrow, _movePosition, 0.28f).Delay(1.2f).With(Ease::InOutSine).BindTo(*this).OnEnd([this] {
      Spring(0);
    });
  });
}

void YRArrow::HideUIMotion(bool) {
  Clean();
  _arrow->SetColor(0xFFFFFF, 0).SetPosition(0, 0);
  Hide();
}

void YRArrow::Clean() {
  if (!_arrow) return;
  Motion::Cancel(_arrow->ImageComponent());
  Motion::Cancel(_arrow->Host());
}

REGISTER_COMPONENT(YRArrow);

}  // namespace Halvo
