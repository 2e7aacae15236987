#include "game/ui/windows/MistCurtain.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static constexpr float ASIDE = 320;

std::array<MistCurtain::MistLayer, 2> MistCurtain::Layers() const {
  const auto bank = [](BaseUIComponent& all, float side) {
    return MistLayer{all, *all.Host().Find("image")->Get<YRImage>(), side};
  };
  return {bank(*_mistL, -1), bank(*_mistR, 1)};
}

Task<> MistCurtain::Close(double seconds) {
  constexpr Vec2 SIZE{392 / 568.f, 330 / 320.f};  // size of the mist relative to the screen
  const Vec2 screen = ViewConfiguration::CanvasSize;
  _mistRect->SetColor(0xFFFFFF, 0);
  _mistRect->Show();
  Motion::Cancel(_mistRect->Host());
  Motion::Fade(_mistRect->ImageComponent(), 1, 0.4f).Delay(0.2f).With(Ease::InOutSine);
  for (auto [all, picture, side] : Layers()) {
    Motion::Cancel(all.Host());
    Motion::Cancel(picture.Host());
    all.Host().SetScale({-side, -side});
    all.SetPosition(side * ASIDE, 0);
    picture.Host().SetScale({1, 1});
    picture.SetSize(screen.x * SIZE.x, screen.y * SIZE.y);
    picture.SetPosition(0, side * screen.y / 2);
    picture.SetColor(0xFFFFFF, 0);
    all.Show();
    Motion::Fade(picture.ImageComponent(), 1, 0.6f).With(Ease::OutQuad);
    Motion::MoveX(all.Host(), 0, 0.9f).With(Ease::InOutSine);
  }
  co_await Seconds(seconds);
}

Task<> MistCurtain::Open(double seconds) {
  Motion::Cancel(_mistRect->Host());
  _mistRect->SetColor(0xFFFFFF, 1);
  Motion::Fade(_mistRect->ImageComponent(), 0, 0.5f).With(Ease::InOutSine);
  for (auto [all, picture, side] : Layers()) {
    Motion::Cancel(all.Host());
    Motion::Cancel(picture.Host());
    all.SetPosition(0, 0);
    picture.Host().SetScale({1, -1});
    picture.SetColor(0xFFFFFF, 1);
    Motion::Fade(picture.ImageComponent(), 0, 0.4f).Delay(0.3f).With(Ease::InOutQuad);
    Motion::MoveX(all.Host(), side * ASIDE, 0.8f).With(Ease::InOutSine);
  }
  co_await Seconds(seconds);
  _mistRect->Hide();
  for (auto [all, picture, side] : Layers()) all.Hide();
}

REGISTER_COMPONENT(MistCurtain);

}  // namespace Halvo
