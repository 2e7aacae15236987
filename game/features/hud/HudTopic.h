#pragma once
#include "game/framework/SceneTopic.h"

namespace Halvo {

/// Something that the frame around a garden looks after beside its menu and its gauges.
class HudTopic : public SceneTopic {
 protected:
  // Keeps touches from the garden and its frame.
  static void LockHud();
  static void UnlockHud();
};

}  // namespace Halvo
