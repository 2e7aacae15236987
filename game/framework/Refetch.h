#pragma once
#include "engine/async/Event.h"

namespace Halvo {

/// Notified when an answer of the server was lost, so that it is unknown what has happened there: everything that is
/// shown must be requested again. Open scenes get a call of the same name; this event is for code that belongs to no
/// scene.
inline const Event<> Refetch;

}  // namespace Halvo
