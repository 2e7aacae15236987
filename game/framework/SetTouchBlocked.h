#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// What slides out of the screen can't be touched any more, until it has come back. Else fast fingers would open two
/// screens over each other.
///
///   void Menu::HideUIMotion() { SetLeaving(*this, true); ... }
///   void Menu::ShowUIMotion() { SetLeaving(*this, false); ... }
inline void SetTouchBlocked(const BaseUIComponent& element, bool isLeaving) {
  GraphicGroup* const known = element.Host().Get<GraphicGroup>();
  if (known || isLeaving) (known ? *known : element.Host().Add<GraphicGroup>()).TakesTouches = !isLeaving;
}

}  // namespace Halvo
