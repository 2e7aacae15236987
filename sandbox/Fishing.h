#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Notifications.h"
#include "sandbox/Game.h"

namespace Sandbox {

bool IsFishingSpot(std::string_view area);
/// Moves the player to a fishing spot. Players don't meet there.
void EnterFishingSpot(Transaction& transaction, const std::string& spot, AreaEnterData& reply);
/// Returns the badges of the button that opens the list of fishing spots.
DataList<NotificationFishingData> FishingBadges(Transaction& transaction);

}  // namespace Sandbox
