#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Switch with a left and a right state. A tap only notifies the owner, which then sets the state.
class YRSwitch final : public InteractiveUIComponent {
 public:
  Callback<void()> OnChangedState;
  bool IsSelectedLeft = true;

  YRSwitch& SetTitle(std::string leftTitle, std::string rightTitle);
  void SelectLeftState(bool isAnimation = false) { Select(true, isAnimation); }
  void SelectRightState(bool isAnimation = false) { Select(false, isAnimation); }
  Vec2 GetLeftStateSliderPos() const { return {3, _sliderImage->Y()}; }
  Vec2 GetRightStateSliderPos() const { return {Width() - _sliderImage->Width() - 3, _sliderImage->Y()}; }
  Vec2 GetSelectedStateBackgroundSize() const { return {_sliderImage->Width() * 1.5f, _sliderImage->Height()}; }
  Vec2 GetUnselectedStateBackgroundSize() const { return {_sliderImage->Width() * 0.5f, _sliderImage->Height()}; }

  void OnWake() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _leftBackgroundImage, _rightBackgroundImage, _sliderImage, _leftTitle, _rightTitle);
  }

 private:
  void Select(bool left, bool isAnimation);

  WeakRef<YRImage> _leftBackgroundImage, _rightBackgroundImage, _sliderImage;
  WeakRef<YRText> _leftTitle, _rightTitle;
};

}  // namespace Halvo
