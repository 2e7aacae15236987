#include "game/ui/toolkit/MenuBalloons.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

static constexpr Vec2 SMALL{1, 1}, LARGE{1.1f, 1.1f};  // scales between which a balloon pulsates

static Tween Pulsate(Node& picture, int steps) {
  return Motion::Scale(picture, SMALL, 0.6f).With(Ease::InOutSine).Loops(steps);
}

void MenuBalloon::Grow(float scale, float seconds) {
  Motion::Cancel(Grown());
  Motion::Scale(Grown(), {scale, scale}, seconds).With(Ease::OutBack);
}

void MenuBalloon::ShowUIMotion() {
  _isUse = true;
  Show();
  OnExit();
  Node& picture = _balloonImage->Host();
  Motion::Cancel(picture);
  picture.SetScale({});
  Motion::Scale(picture, LARGE, 0.16f).Delay(0.04f).With(Ease::OutCubic).OnEnd([&picture] { Pulsate(picture, 0); });
}

void MenuBalloon::HideUIMotion() {
  _isUse = false;
  OnHideMenuUI();
}

void MenuBalloon::OnHideMenuUI() {
  OnExit();
  Motion::Cancel(_balloonImage->Host());
  _balloonImage->Host().SetScale({});
  Hide();
}

void MenuBalloon::OnShowMenuUI() {
  if (_isUse) ShowUIMotion();
}

void NotificationBalloon::SetIcon(const SpriteRef& icon, float width, float height) {
  _balloonImage->SetImage(icon).SetSize(width, height);
  SetSize(width, height);
}

void WaitingBalloon::WaitModeUIMotion(bool doPopMotion) {
  _isUse = false;
  Show();
  OnExit();
  Node& picture = _balloonImage->Host();
  Motion::Cancel(picture);
  picture.SetScale(doPopMotion ? LARGE : SMALL);
  if (doPopMotion) Pulsate(picture, 2);
}

void WaitingBalloon::StopAndHide() {
  _isUse = false;
  Motion::Cancel(_balloonImage->Host());
  Hide();
}

void MenuIconTargetBalloon::UpdateBalloon(std::string_view label) {
  if (label.starts_with("target")) _descriptionText->SetText("あなただけ!");
  else if (label.starts_with("beginner")) _descriptionText->SetText("初心者限定");
  else if (label.starts_with("sale")) _descriptionText->SetText("SALE!");
}

void MenuIconTargetBalloon::Reset() {
  _countText->SetText("");
  _descriptionText->SetText("");
  StopAndHide();
}

void SpecialShopBalloon::Reset() {
  _text->SetText("");
  StopAndHide();
}

REGISTER_COMPONENT(NotificationBalloon);
REGISTER_COMPONENT(MenuIconTargetBalloon);
REGISTER_COMPONENT(SpecialShopBalloon);
REGISTER_COMPONENT(MenuButton);

}  // namespace Halvo
