#include "game/features/hud/HudSubPresenter.h"

#include "engine/ui/Canvas.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void HudSubPresenter::OpenPopup(BaseUIComponent& lock, BaseUIComponent& popup) {
  lock.Show();
  popup.Show();
  lock.Host().FindUpwards<Canvas>()->BlockInputBriefly();
}

void HudSubPresenter::ClosePopup(BaseUIComponent& lock, BaseUIComponent& popup) {
  popup.Hide();
  UnlockBehindPopups(lock);
}

void HudSubPresenter::UnlockBehindPopups(BaseUIComponent& lock) {
  if (std::ranges::none_of(lock.Host().Children(), &Node::Active)) lock.Hide();
}

void HudSubPresenter::PlayGlitter(const BaseUIComponent& button, Vec3 offset) {
  Hints::Glitter(button.Host(), SceneCanvas::GlobalUI::Front, offset);
}

}  // namespace Halvo
