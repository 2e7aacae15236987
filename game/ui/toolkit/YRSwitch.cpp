#include "game/ui/toolkit/YRSwitch.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

void YRSwitch::OnWake() {
  InteractiveUIComponent::OnWake();
  OnTappedHandler = [this] {
    if (!OnChangedState) return;
    SoundManager::Instance().PlaySe("Tap");
    OnChangedState();
  };
}

YRSwitch& YRSwitch::SetTitle(std::string leftTitle, std::string rightTitle) {
  _leftTitle->SetText(std::move(leftTitle));
  _rightTitle->SetText(std::move(rightTitle));
  return *this;
}

void YRSwitch::Select(bool left, bool isAnimation) {
  constexpr float SECONDS = 0.15f;
  IsSelectedLeft = left;
  const Vec2 place = left ? GetLeftStateSliderPos() : GetRightStateSliderPos();
  Motion::Cancel(_sliderImage->Host());
  if (isAnimation) Motion::Move(_sliderImage->Host(), place, SECONDS);
  else _sliderImage->SetPosition(place);
  for (auto* ground : {_leftBackgroundImage.Get(), _rightBackgroundImage.Get()}) {
    const bool chosen = left == (ground == _leftBackgroundImage.Get());
    const Vec2 size = chosen ? GetSelectedStateBackgroundSize() : GetUnselectedStateBackgroundSize();
    Motion::Cancel(ground->Host());
    if (isAnimation) Motion::Resize(ground->Host(), size, SECONDS);
    else ground->SetSize(size.x, size.y);
  }
}

REGISTER_COMPONENT(YRSwitch);

}  // namespace Halvo
