#include "game/features/information/WaitBalloon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {
namespace {

constexpr float FADE = 0.16f;
constexpr float SHOWN_X = 40, HIDDEN_X = 35;

}  // namespace

void WaitBalloon::Stop() {
  _hiding.Cancel();
  _turn.End();
  Motion::Cancel(Alpha());
  Motion::Cancel(_balloon->Host());
}

void WaitBalloon::ShowUIMotion(float delay, double seconds) {
  Stop();
  _turn.Take(*this, delay, [this, seconds, delay] { Come(seconds - delay); });
}

void WaitBalloon::ShowNow() {
  Stop();
  _turn.Answer();
  constexpr double SECONDS = 2;
  Come(SECONDS);
}

void WaitBalloon::Come(double seconds) {
  _turn.OnGiveWay = {*this, [this] { HideUIMotion(true); }};
  Motion::Fade(Alpha(), 1, FADE);
  Motion::MoveX(_balloon->Host(), SHOWN_X, 0.18f).With(Ease::OutCubic);
  _balloon->Show();
  _hiding = After(*this, seconds, [this] { HideUIMotion(true); });
}

void WaitBalloon::HideUIMotion(bool doMotion) {
  Stop();
  if (doMotion) {
    Motion::Fade(Alpha(), 0, FADE).With(Ease::InCubic);
    Motion::MoveX(_balloon->Host(), HIDDEN_X, FADE).With(Ease::InCubic).OnEnd([this] { _balloon->Hide(); });
    return;
  }
  Alpha().Alpha = 0;
  _balloon->SetPosition(HIDDEN_X, 0).Hide();
}

REGISTER_COMPONENT(WaitBalloon);

}  // namespace Halvo
