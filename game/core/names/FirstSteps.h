#pragma once

namespace Halvo {

/// At all that is locked for new players.
inline constexpr const char* LOCKED_DURING_TUTORIAL = "はじめてのお庭づくりを\nクリアで解除されるよ";

}  // namespace Halvo
