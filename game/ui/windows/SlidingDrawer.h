#pragma once
#include "engine/motion/Easing.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Panel that slides up from the lower edge. Its close button is shown once it has arrived.
class SlidingDrawer : public BaseUIComponent {
 public:
  void Show() override { Upper(true); }
  void Hide() override;
  void Upper(bool doAnimation);
  void Lower(bool doAnimation);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _closeButton);
  }

 protected:
  WeakRef<BaseUIComponent> _container;
  WeakRef<YRBaseButton> _closeButton;

 private:
  void MoveTo(float y, bool doAnimation, float seconds, Ease ease, Callback<void()> completed);
};

}  // namespace Halvo
