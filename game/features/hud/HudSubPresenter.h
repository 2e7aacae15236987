#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// Base class of the HUD's parts.
class HudSubPresenter : public SubPresenter {
 protected:
  static constexpr auto BASE_CANVAS = SceneCanvas::GlobalUI::Base;  // windows opened above it lock the area and the HUD

  // Popups can open above other windows. They share one lock layer, which is shown until the last popup has closed.
  static void OpenPopup(BaseUIComponent& lock, BaseUIComponent& popup);
  static void ClosePopup(BaseUIComponent& lock, BaseUIComponent& popup);
  static void UnlockBehindPopups(BaseUIComponent& lock);

  /// Plays a sparkle over a button that was clicked.
  static void PlayGlitter(const BaseUIComponent& button, Vec3 offset = {-7, 10, 0});
};

}  // namespace Halvo
