#pragma once
#include "engine/async/Event.h"

namespace Halvo {

/// Something that was asked has got no answer: the line was cut, and the player is back, or the server has kept silent.
/// Nobody knows whether it has happened, so whatever is shown is asked for anew. Open scenes hear it as a call of the
/// same name; this is for what belongs to no scene.
inline const Event<> Refetch;

}  // namespace Halvo
