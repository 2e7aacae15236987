#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

/// Whether the player may read what others write in that garden.
bool CanRead(Transaction& transaction, const std::string& owner);
/// Writes what the world's own people had to say before anybody came.
void FillBoards(Transaction& transaction);

}  // namespace Sandbox
