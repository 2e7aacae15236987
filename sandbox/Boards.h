#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

/// Returns whether the player may read the board of that garden.
bool CanRead(Transaction& transaction, const std::string& owner);
/// Writes the first posts on all boards that have none.
void FillBoards(Transaction& transaction);

}  // namespace Sandbox
