#pragma once
#include "engine/ui/Group.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// What slides out of the screen can't be touched any more, until it has come back. Else fast fingers would open two
/// screens over each other.
///
///   void Menu::HideUIMotion() { SetLeaving(*this, true); ... }
///   void Menu::ShowUIMotion() { SetLeaving(*this, false); ... }
inline void SetLeaving(const BaseUIComponent& element, bool isLeaving) {
  Group* const known = element.Host().Get<Group>();
  if (known || isLeaving) (known ? *known : element.Host().Add<Group>()).TakesTouches = !isLeaving;
}

}  // namespace Halvo
