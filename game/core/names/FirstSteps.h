#pragma once

namespace Halvo {

/// Shown on features that are locked until the player has completed the tutorial.
inline constexpr const char* LOCKED_DURING_TUTORIAL = "はじめてのお庭づくりを\nクリアで解除されるよ";

}  // namespace Halvo
