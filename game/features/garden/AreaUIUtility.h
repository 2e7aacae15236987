#pragma once
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Formats the growing times of plants.
class AreaUIUtility {
 public:
  /// Returns how long a plant grows, such as "1時間30分" or "1.5日". `time`: seconds.
  static std::string GetGrowTime(double time);
  /// Returns the remaining time, such as "あと05分03秒", or "収穫できます" if none is left.
  static std::string GetRestTime(Ticks left);
};

}  // namespace Halvo
