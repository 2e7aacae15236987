#pragma once
#include <algorithm>
#include <cstdint>

namespace Sandbox {

/// Adds to a count, which stays between 0 and the maximum.
constexpr void AddClamped(int32_t& count, int64_t more, int32_t most = INT32_MAX) {
  count = int32_t(std::clamp<int64_t>(count + more, 0, most));
}

}  // namespace Sandbox
