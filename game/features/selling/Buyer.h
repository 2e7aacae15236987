#pragma once
#include "engine/async/Task.h"
#include "game/area/objects/AreaAvatarView.h"
#include "game/avatar/npc/SkelNPCView.h"

namespace Halvo {

/// Somebody of the town answers with "nod" or "thanks", and then stands as before. Whoever has gone does nothing.
inline void Gesture(const Ref<AreaAvatarView>& person, const char* drawn, const char* dressed) {
  if (!person) return;
  IAvatarView& avatar = person->Avatar();
  if (!dynamic_cast<SkelNPCView*>(&avatar)) {
    avatar.ChangeDirection(1);
    avatar.PlayAction(dressed, false);
    return;
  }
  const auto play = [](Ref<AreaAvatarView> who, std::string action) -> Task<> {
    co_await who->Avatar().PlayAction(action, false);
    who->Avatar().Stand(false, true);
  };
  Start(*person, play(person, drawn));
}

}  // namespace Halvo
