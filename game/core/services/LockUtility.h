#pragma once
#include "game/core/records/SharedData.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

/// Determines which locks still apply to a player with a garden of this level.
class LockUtility {
 public:
  static bool IsTypeStatusLevel(std::string_view type) { return type == "garden"; }
  static bool IsUnclearStatusLevel(const LockData& lock, int32_t gardenLevel) {
    return IsTypeStatusLevel(lock.Type) && gardenLevel < lock.Level;
  }
  static DataList<LockData> GetUserLockDataList(DataList<LockData> locks, int32_t gardenLevel) {
    std::erase_if(locks, [&](auto& lock) {
      const bool waits = lock->Type == "license" || lock->Type == "quest";
      return waits ? lock->Complete : !IsUnclearStatusLevel(*lock, gardenLevel);
    });
    return locks;
  }
};

struct RewardUtility {
  /// Returns for example "x3~" for a range, "x2" for a fixed quantity, or an empty string.
  static std::string GetQuantityText(int32_t min, int32_t max) {
    if (min < max) return StringUtility::join("x", min, "~");
    return min < 1 ? "" : StringUtility::join("x", min);
  }
};

}  // namespace Halvo
