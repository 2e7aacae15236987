#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Gives the player something, whatever it is, and says how it flies there. Rare: a rarity, if it shall shine.
std::shared_ptr<DropData> Give(Transaction& deed, std::string_view code, int32_t count, const std::string& rare = {});
DataList<DropData> Give(Transaction& deed, const Amounts& things);
/// What of it the player can still have: there are things of which one has a single piece.
Amounts Takeable(Transaction& deed, const Amounts& things);

/// What the player sees of stamina that has changed. The reason is "level", "useItem" or the like.
void ShowStamina(Transaction& deed, const std::string& reason);
/// The player has reached a new level.
void ShowLevel(Transaction& deed);
/// Money that went without the client's knowledge.
void ShowCoin(Transaction& deed);

}  // namespace Sandbox
