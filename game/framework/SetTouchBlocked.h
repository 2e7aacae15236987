#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Blocks or unblocks touches on an element. Block them while it slides out of the screen: otherwise quick fingers
/// could open two screens at once.
///
///   void Menu::HideUIMotion() { SetTouchBlocked(*this, true); ... }
///   void Menu::ShowUIMotion() { SetTouchBlocked(*this, false); ... }
inline void SetTouchBlocked(const BaseUIComponent& element, bool isLeaving) {
  GraphicGroup* const known = element.Host().Get<GraphicGroup>();
  if (known || isLeaving) (known ? *known : element.Host().Add<GraphicGroup>()).TakesTouches = !isLeaving;
}

}  // namespace Halvo
