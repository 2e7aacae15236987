#pragma once
#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Makes the component inside it tappable.
class YRInteractiveContainer final : public InteractiveUIComponent {
 public:
  void Initialize(BaseUIComponent* component) {
    if (component) SetComponent(*component);
  }
  void SetComponent(BaseUIComponent& component) {
    component.AddTo(*this);
    SetSize(component.Width(), component.Height());
  }
};

}  // namespace Halvo
