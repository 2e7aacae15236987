#include "game/features/fishing/FishingNotice.h"

#include "engine/base/Random.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/water/FishingSwimFish.h"

namespace Halvo {

void FishingNotice::Show(FishingSwimFish& fish) { _playing = Start(*this, Play(fish)); }

Task<> FishingNotice::Play(WeakRef<FishingSwimFish> fish) {
  constexpr float SECONDS = 2.4f, RISE = 0.6f, APPEAR = 0.3f, HEIGHT = 16;
  Node& mark = _cognitionImage->Host();
  Image& picture = _cognitionImage->ImageComponent();
  const auto follow = [this, fish] {
    if (fish) SetPosition(fish->GetFishCanvasPosition());
  };
  BaseUIComponent::Show();
  Motion::Cancel(mark);
  Motion::Cancel(picture);
  _cognitionImage->SetColor(0xFFFFFF, 0);
  _cognitionImage->SetPosition(6, 6);
  mark.SetScale({0.4f, 0.4f});
  Motion::MoveY(mark, HEIGHT, RISE).With(Ease::OutBack);
  Motion::Scale(mark, {0.7f, 0.7f}, RISE).With(Ease::OutBack);
  Motion::Fade(picture, 1, APPEAR);
  follow();
  co_await Motion::Number(*this, 0, 1, SECONDS, follow);
  co_await Motion::Fade(picture, 0, std::lerp(0.1f, 0.4f, Random::Fraction())).OnStep(follow);
  Hide();
}

void FishingNotice::Fade() {
  constexpr float SECONDS = 0.2f;
  if (!IsActive()) return;
  _playing = Start(*this, [this]() -> Task<> {
    co_await Motion::Fade(_cognitionImage->ImageComponent(), 0, SECONDS);
    Hide();
  });
}

void FishingNotice::Hide() {
  BaseUIComponent::Hide();
  _playing.Cancel();
}

REGISTER_COMPONENT(FishingNotice);

}  // namespace Halvo
