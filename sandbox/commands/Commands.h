#pragma once

namespace Sandbox {

class Game;

// Each file of this folder adds what belongs together.
void AddArea(Game& game);
void AddLogin(Game& game);
void AddSettings(Game& game);

}  // namespace Sandbox
