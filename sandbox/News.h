#pragma once
#include "game/protocol/commands/Notices.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Gives what the first login of a day brings.
void BeginDay(Deed& deed);
/// The player has seen what is new among the things of this type: "cloth", "item" or "furniture".
void LookedAt(Deed& deed, std::string_view type);
std::shared_ptr<InformationNewsData> AllNews(Deed& deed);

}  // namespace Sandbox
