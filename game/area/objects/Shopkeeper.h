#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

/// Somebody behind a counter. Nobody there, nothing happens.
class Shopkeeper {
 public:
  static void Nod(const WeakRef<AreaAvatarView>& npc) { Play(npc, "nod", "action_commu_nod"); }
  static void Thank(const WeakRef<AreaAvatarView>& npc) { Play(npc, "thanks", "action_thanks"); }

 private:
  /// Then they wait for what comes.
  static void Play(const WeakRef<AreaAvatarView>& npc, const char* skeletal, const char* layered);
};

}  // namespace Halvo
