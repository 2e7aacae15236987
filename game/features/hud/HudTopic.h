#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SceneTopic.h"

namespace Halvo {

/// Something that the frame around a garden looks after beside its menu and its gauges.
class HudTopic : public SceneTopic {
 protected:
  // Keeps touches from the garden and its frame.
  static void LockHud(float alpha = 0.5f);
  static void UnlockHud();

  /// Over a button, in answer to a touch.
  static void PlayGlitter(const BaseUIComponent& button, Vec3 offset = {-7, 10, 0});
};

}  // namespace Halvo
