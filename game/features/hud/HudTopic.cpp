#include "game/features/hud/HudTopic.h"

#include "engine/ui/Canvas.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void HudTopic::OpenPopup(BaseUIComponent& lock, BaseUIComponent& popup) {
  lock.Show();
  popup.Show();
  lock.Host().Above<Canvas>()->Settle();
}

void HudTopic::ClosePopup(BaseUIComponent& lock, BaseUIComponent& popup) {
  popup.Hide();
  FreeBelowPopups(lock);
}

void HudTopic::FreeBelowPopups(BaseUIComponent& lock) {
  if (std::ranges::none_of(lock.Host().Children(), &Node::Active)) lock.Hide();
}

void HudTopic::PlayGlitter(const BaseUIComponent& button, Vec3 offset) {
  Hints::Glitter(button.Host(), SceneCanvas::GlobalUI::Front, offset);
}

}  // namespace Halvo
