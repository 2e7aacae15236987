#pragma once

namespace Halvo {

/// Largest quantity of one item in a single purchase, sale, trade or recipe.
inline constexpr int MAX_QUANTITY = 999;
/// Largest total that a list from the server may state. Larger totals are clamped.
inline constexpr int MAX_LIST_TOTAL = 100'000;

}  // namespace Halvo
