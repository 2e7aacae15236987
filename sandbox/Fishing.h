#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Notifications.h"
#include "sandbox/Game.h"

namespace Sandbox {

bool IsFishingSpot(std::string_view area);
/// Takes the player to the water. Everybody is alone there.
void EnterFishingSpot(Transaction& transaction, const std::string& spot, AreaEnterData& reply);
/// What the button that leads there shows.
DataList<NotificationFishingData> FishingBadges(Transaction& transaction);

}  // namespace Sandbox
