#pragma once

namespace Halvo {

/// Phase of a cast. FishingView owns it; the fish and the avatar act by it.
enum class FishingProcess { WALKING, THROWING, LANDING, WAITING, COGNITION, INVESTIGATE, BITE, PULLUP, ESCAPE, WIN };

}  // namespace Halvo
