#pragma once

namespace Halvo {

/// So many of one thing can be bought, sold, traded or made in one go.
inline constexpr int MAX_QUANTITY = 999;
/// No player has more different things, or knows more people.
inline constexpr int MAX_LIST_TOTAL = 100'000;

}  // namespace Halvo
