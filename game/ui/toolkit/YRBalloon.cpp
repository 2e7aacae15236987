#include "game/ui/toolkit/YRBalloon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr Vec2 MIRRORED{-1, 1};

YRBalloon& YRBalloon::AttachTo(BaseUIComponent& control, std::string_view direction, bool isLock) {
  YRBalloon& balloon = UIComponentFactory::Instance().CreateBalloon();
  balloon.Initialize(direction);
  balloon.AddTo(control);
  balloon.SetTextColor(0x99784C);
  balloon.SetLockIcon(isLock);
  return balloon;
}

void YRBalloon::Initialize(std::string_view direction) {
  constexpr float WAY = 5;
  _directionKey = direction;
  if (direction == "right") _movePosition = {-WAY, 0};
  if (direction == "left") _movePosition = {WAY, 0};
  if (direction == "up") _movePosition = {0, -WAY};
  if (direction == "right" || direction == "left") _backgroundUpHalfLeft->Hide();
  if (direction == "left" || direction == "up") _background->Host().SetScale(MIRRORED);
  if (direction == "up") {
    _background->SetImage(_upBalloon);
    _backgroundUpHalfLeft->Show();
  }
  CanvasGroup().Alpha = 0;
}

void YRBalloon::SetText(std::string text) {
  constexpr float MIN = 80, EDGES = 40, HEIGHT = 42, HEIGHT_OVER = 55, TIP = 25, END = 12;
  _text->SetText(std::move(text));
  const bool up = _directionKey == "up", left = _directionKey == "left";
  if (!up && !left && _directionKey != "right") return;
  _text->SetSize(_text->TextPreferredWidth(), _text->TextPreferredHeight());
  float width = std::max(MIN, _text->TextPreferredWidth() + EDGES);
  if (up) {
    width = std::floor(width);
    _background->SetSize(width / 2, HEIGHT_OVER).SetPosition(width / 2, 27);
    _backgroundUpHalfLeft->SetSize(width / 2, HEIGHT_OVER).SetPosition(-width / 2, 27);
    _text->SetPosition(0, 34);
    _keyIcon->SetPosition(5 - width / 2, 53);
    return;
  }
  const float middle = (width - TIP - END) / 2 + TIP;
  _background->SetSize(width, HEIGHT);
  _text->SetPosition(left ? -middle : middle, 0);
  _keyIcon->SetPosition(left ? 5 - width : 18, 19);
}

void YRBalloon::SetLockIcon(bool on) { on ? _keyIcon->Show() : _keyIcon->Hide(); }

void YRBalloon::ShowUIMotion(bool, float delay) {
  if (!_isUseable) return;
  Clean();
  CanvasGroup().Alpha = 0;
  _anchorObject->SetPosition(_movePosition);
  _turn.OnGiveWay = {*this, [this] { HideUIMotion(); }};
  if (_takesTurns) return _turn.Take(*this, delay, [this] { FadeIn(0); });
  if (_isAutoHide) _turn.Answer();
  FadeIn(delay);
}

void YRBalloon::FadeIn(float delay) {
  constexpr float SECONDS = 0.34f, STAYS = 3, STAYS_ALONE = 8;  // a longer stay would cover what lies beside it
  Motion::Fade(CanvasGroup(), 1, SECONDS).Delay(delay);
  Motion::Move(_anchorObject->Host(), {}, SECONDS).Delay(delay).With(Ease::OutCubic).BindTo(*this).OnEnd([this] {
    if (_isAutoHide) FadeOut(STAYS);
  });
  if (_takesTurns && !_isAutoHide) {
    _waitToHide = Start(*this, [this]() -> Task<> {
      co_await Seconds(SECONDS + STAYS);
      const double end = World::Now() + STAYS_ALONE - STAYS;
      const auto isOver = [this, end] { return _turn.IsAwaited() || World::Now() > end; };
      co_await Until(isOver);
      FadeOut(0);
    });
  }
}

void YRBalloon::HideUIMotion(bool doMotion) {
  Clean();
  if (doMotion && _isUseable) FadeOut(0);
  else CanvasGroup().Alpha = 0;
}

void YRBalloon::FadeOut(float delay) {
  constexpr float SECONDS = 0.28f;
  Motion::Fade(CanvasGroup(), 0, SECONDS).With(Ease::InSine).Delay(delay);
  Motion::Move(_anchorObject->Host(), _movePosition, SECONDS)
      .With(Ease::InSine)
      .Delay(delay)
      .BindTo(*this)
      .OnEnd([this] { _turn.End(); });
}

void YRBalloon::Clean() {
  _waitToHide.Cancel();
  _turn.End();
  if (!_anchorObject) return;
  Motion::Cancel(CanvasGroup());
  Motion::Cancel(_anchorObject->Host());
}

REGISTER_COMPONENT(YRBalloon);

}  // namespace Halvo
