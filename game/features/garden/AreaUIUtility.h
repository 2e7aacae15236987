#pragma once
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// What several tools of a garden tell: how long plants take.
class AreaUIUtility {
 public:
  /// "1時間30分", "1.5日"
  static std::string GetGrowTime(double time);
  /// "あと05分03秒", or that it can be harvested.
  static std::string GetRestTime(Ticks left);
};

}  // namespace Halvo
