#pragma once
#include "game/protocol/commands/Notices.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Gives what the first login of a day brings.
void GiveLoginRewards(Transaction& transaction);
/// The player has seen what is new among the things of this type: "cloth", "item" or "furniture".
void MarkItemsSeen(Transaction& transaction, std::string_view type);
/// All for a push. The bonus for coming is in the first one of a day, since it opens the panel: the player sees it
/// once.
std::shared_ptr<InformationNewsData> BuildNewsPush(Transaction& transaction);
/// The player has closed the panel of the day, which doesn't come again.
void MarkDailyNewsClosed(Transaction& transaction);
/// A badge that was looked at, by what it is on.
bool IsBadgeSeen(Transaction& transaction, const char* type, const std::string& code);
/// Looks at it. Of each type this remembers the last one, since the others have gone.
void MarkBadgeSeen(Transaction& transaction, const std::string& type, const std::string& code);
/// What is another one each day.
std::string DailyBadgeCode(const Transaction& transaction);
/// There are animals, or official designs for gardens, that the player has never looked at.
bool HasNewAnimals(Transaction& transaction);
bool HasNewDesigns(Transaction& transaction);
/// There are favours that the player hasn't looked at today.
bool HasNewSpots(Transaction& transaction);

}  // namespace Sandbox
