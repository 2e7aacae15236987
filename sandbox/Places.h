#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Offers.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// The owner of a garden by its code, "land-" and the player's. Empty for other places.
std::string_view OwnerOf(std::string_view area);
inline std::string GardenCodeOf(std::string_view player) { return "land-" + std::string(player); }
bool IsHome(const Transaction& transaction);
/// Refuses who is not at home.
void RequireHome(const Transaction& transaction);

/// A place with all that stands in it, for whoever comes or sees it change.
std::shared_ptr<AreaEnterAreaData> DescribeArea(Transaction& transaction, std::string_view area);
/// Tells the others there that the owner has changed it, and answers with all of it.
AreaUpdateData PushAreaUpdate(Transaction& transaction);

/// Sends a guest out of the place. All who are there hear of it, and by that the guest's client knows.
AreaUserLeaveData LeaveArea(Transaction& transaction, ConnectedClient& client);

/// How long a place is there. It begins anew whenever that is over. Null: always.
std::shared_ptr<TermData> TermOf(const PlaceRow& place, int64_t now);

/// A place as the map has it, with the steps of the quests that lead there.
std::shared_ptr<AreaMapInfoData> ToMap(Transaction& transaction, const PlaceRow& place);

/// How many plants the player may still help.
std::shared_ptr<HelpLeftData> HelpLeft(Transaction& transaction, std::string_view area);
inline std::shared_ptr<HelpLeftData> HelpLeft(Transaction& transaction) {
  return HelpLeft(transaction, transaction.Client.Area);
}

}  // namespace Sandbox
