#include "game/ui/windows/SlidingDrawer.h"

#include "engine/motion/Motion.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void SlidingDrawer::Hide() {
  if (IsActive()) Lower(true);
}

void SlidingDrawer::Upper(bool doAnimation) {
  BaseUIComponent::Show();
  MoveTo(ViewConfiguration::SafeAreaBottom(), doAnimation, 0.25f, Ease::OutCubic, [this] { _closeButton->Show(); });
}

void SlidingDrawer::Lower(bool doAnimation) {
  _closeButton->Hide();
  MoveTo(-_container->Height(), doAnimation, 0.1f, Ease::InQuad, [this] { BaseUIComponent::Hide(); });
}

void SlidingDrawer::MoveTo(float y, bool doAnimation, float seconds, Ease ease, Callback<void()> completed) {
  Node& panel = _container->Host();
  Motion::Cancel(panel);
  if (doAnimation) {
    Motion::MoveY(panel, y, seconds).With(ease).BindTo(*this).OnEnd(std::move(completed));
  } else {
    _container->SetPosition(_container->X(), y);
    completed();
  }
}

}  // namespace Halvo
