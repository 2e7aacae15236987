#pragma once

namespace Halvo {

/// At all that is locked for new players.
inline constexpr const char* AFTER_FIRST_STEPS = "はじめてのお庭づくりを\nクリアで解除されるよ";

}  // namespace Halvo
