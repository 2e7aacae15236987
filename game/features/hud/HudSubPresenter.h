#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// Something that the frame around a garden looks after beside its menu and its gauges.
class HudSubPresenter : public SubPresenter {
 protected:
  static constexpr auto BASE_CANVAS = SceneCanvas::GlobalUI::Base;  // and the garden: what windows keep touches from

  // Popups open over windows, too. They lie on a lock of their own, which stays until the last one has closed.
  static void OpenPopup(BaseUIComponent& lock, BaseUIComponent& popup);
  static void ClosePopup(BaseUIComponent& lock, BaseUIComponent& popup);
  static void UnlockBehindPopups(BaseUIComponent& lock);

  /// Over a button, in answer to a touch.
  static void PlayGlitter(const BaseUIComponent& button, Vec3 offset = {-7, 10, 0});
};

}  // namespace Halvo
