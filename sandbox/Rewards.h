#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Gives the player something, whatever it is, and says how it flies there. Rare: a rarity, if it shall shine.
std::shared_ptr<DropData> Give(Transaction& transaction, std::string_view code, int32_t count,
                               const std::string& rare = {});
DataList<DropData> Give(Transaction& transaction, const Amounts& things);
/// What of it the player can still have: there are things of which one has a single piece.
Amounts WithoutOwnedUniques(Transaction& transaction, const Amounts& things);

/// What the player sees of stamina that has changed. The reason is "level", "useItem" or the like.
void ShowStamina(Transaction& transaction, const std::string& reason);
/// The player has reached a new level.
void ShowLevel(Transaction& transaction);
/// Money that went without the client's knowledge.
void ShowCoin(Transaction& transaction);

}  // namespace Sandbox
