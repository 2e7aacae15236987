#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

/// Whether the player may read what others write in that garden.
bool CanRead(Deed& deed, const std::string& owner);
/// Writes what the world's own people had to say before anybody came.
void FillBoards(Deed& deed);

}  // namespace Sandbox
