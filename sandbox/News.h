#pragma once
#include "game/protocol/commands/Notices.h"
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Gives the login bonuses on the first login of a day.
void GiveLoginRewards(Transaction& transaction);
/// Removes the "new" badge of a type: "cloth", "item" or "furniture".
void MarkItemsSeen(Transaction& transaction, std::string_view type);
/// Returns the announcements, presents and login bonuses for a push. The bonuses are only in the first push of a day,
/// because they open the notice window.
std::shared_ptr<InformationNewsData> BuildNewsPush(Transaction& transaction);
/// Remembers that the player closed today's notice window, so that it doesn't open again.
void MarkDailyNewsClosed(Transaction& transaction);
/// Returns whether the announcement only explains a login bonus, which not every player gets.
bool IsForBonus(const NewsRow& row);
/// Returns whether the player has seen the badge. `type` is the kind of badge, such as "shop".
bool IsBadgeSeen(Transaction& transaction, const char* type, const std::string& code);
/// Marks a badge as seen. Only the last ones of each type are stored.
void MarkBadgeSeen(Transaction& transaction, const std::string& type, const std::string& code);
/// Returns a badge code that changes every day.
std::string DailyBadgeCode(const Transaction& transaction);
/// Returns whether there are animals, or official garden designs, that the player has never seen.
bool HasNewAnimals(Transaction& transaction);
bool HasNewDesigns(Transaction& transaction);
/// Returns whether there are requests of residents that the player hasn't seen today.
bool HasNewSpots(Transaction& transaction);

}  // namespace Sandbox
