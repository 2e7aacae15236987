#pragma once
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

/// The film as the content host has it, without its events. Frames in which nothing happens are left out, and so is
/// what has no kind yet.
std::string WriteFilm(const ScenarioGambitData& film);

/// Null if the text is no film.
std::shared_ptr<ScenarioGambitData> ReadFilm(std::string text);
/// The first word for which the editor has no use: written again, the film would lose it. Empty if it knows all.
std::string FindUnknownBehavior(const ScenarioGambitData& film);

}  // namespace Halvo
