#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Gives a thing of any kind to the player and returns the record by which the client shows it. `rare` is a rarity for
/// things that are to shine.
std::shared_ptr<DropData> Give(Transaction& transaction, std::string_view code, int32_t count,
                               const std::string& rare = {});
DataList<DropData> Give(Transaction& transaction, const Amounts& things);
/// Returns `things` without those that a player can own only once and owns already.
Amounts WithoutOwnedUniques(Transaction& transaction, const Amounts& things);

/// Adds the changed stamina to the reply. The reason is "level", "useItem" or similar.
void ShowStamina(Transaction& transaction, const std::string& reason);
/// Adds the new level to the reply.
void ShowLevel(Transaction& transaction);
/// Adds the current balance to the reply, after a payment that the client doesn't know of.
void ShowCoin(Transaction& transaction);

}  // namespace Sandbox
