#pragma once

namespace Halvo {

/// How far a pull at the rod has come. The view owns it; fish and avatar go by it.
enum class FishingProcess { WALKING, THROWING, LANDING, WAITING, COGNITION, INVESTIGATE, BITE, PULLUP, ESCAPE, WIN };

}  // namespace Halvo
