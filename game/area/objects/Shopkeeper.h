#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

/// Gestures of the NPC behind a counter. They do nothing if `npc` is null.
class Shopkeeper {
 public:
  static void Nod(const WeakRef<AreaAvatarView>& npc) { Play(npc, "nod", "action_commu_nod"); }
  static void Thank(const WeakRef<AreaAvatarView>& npc) { Play(npc, "thanks", "action_thanks"); }

 private:
  /// Plays one of the two actions, depending on how the NPC is drawn, and then its idle animation.
  static void Play(const WeakRef<AreaAvatarView>& npc, const char* skeletal, const char* layered);
};

}  // namespace Halvo
