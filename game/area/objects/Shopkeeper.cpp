#include "game/area/objects/Shopkeeper.h"

namespace Halvo {

void Shopkeeper::Play(const WeakRef<AreaAvatarView>& npc, const char* skeletal, const char* layered) {
  constexpr int FRONT_RIGHT = 1;
  if (!npc) return;
  const bool isSkeletal = npc->IsSkelNpc();
  if (!isSkeletal) npc->Avatar().ChangeDirection(FRONT_RIGHT);
  npc->Avatar().PlayActionAndThen(isSkeletal ? skeletal : layered, [npc] {
    if (npc) npc->Avatar().Stand(false, true);
  });
}

}  // namespace Halvo
