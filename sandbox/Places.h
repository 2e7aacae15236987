#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Offers.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Returns the owner's code of a garden's area code, which is "land-" and the player's code. Empty for other areas.
std::string_view OwnerOf(std::string_view area);
inline std::string GardenCodeOf(std::string_view player) { return "land-" + std::string(player); }
bool IsHome(const Transaction& transaction);
/// Refuses the command if the player isn't in their own garden.
void RequireHome(const Transaction& transaction);

/// Returns an area with everything in it, as clients receive it when they enter or when it changes.
std::shared_ptr<AreaEnterAreaData> DescribeArea(Transaction& transaction, std::string_view area);
/// Pushes the changed garden to the others there and returns it as the owner's reply.
AreaUpdateData PushAreaUpdate(Transaction& transaction);

/// Removes a client from its area and notifies all clients there. The client itself leaves when it receives this push.
AreaUserLeaveData LeaveArea(Transaction& transaction, ConnectedClient& client);

/// Returns the term in which an area is open, or null if it always is. Areas with a term reopen after it.
std::shared_ptr<TermData> TermOf(const PlaceRow& place, int64_t now);

/// Returns an area as the map shows it, with the quest steps that lead there.
std::shared_ptr<AreaMapInfoData> ToMap(Transaction& transaction, const PlaceRow& place);

/// Returns how many plants the player may still help to water.
std::shared_ptr<HelpLeftData> HelpLeft(Transaction& transaction, std::string_view area);
inline std::shared_ptr<HelpLeftData> HelpLeft(Transaction& transaction) {
  return HelpLeft(transaction, transaction.Client.Area);
}

}  // namespace Sandbox
