#pragma once
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

/// Returns the film as JSON without its events. Leaves out empty frames and steps without a kind.
std::string WriteFilm(const ScenarioGambitData& film);

/// Returns null if the text is not a film.
std::shared_ptr<ScenarioGambitData> ReadFilm(std::string text);
/// Returns the first kind of step that the editor doesn't know and would lose when it saves the film. Empty if it knows
/// all.
std::string FindUnknownBehavior(const ScenarioGambitData& film);

}  // namespace Halvo
