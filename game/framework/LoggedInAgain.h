#pragma once
#include "engine/async/Event.h"

namespace Halvo {

/// The player is back after the line was cut, and what had been asked for then got lost. Scenes hear it as a call of the
/// same name; this is for what belongs to no scene.
inline const Event<> LoggedInAgain;

}  // namespace Halvo
