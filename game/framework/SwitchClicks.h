#pragma once
#include <cmath>
#include <utility>

#include "engine/async/Loop.h"

namespace Halvo {

/// For what opens and closes by the same button: many click everything twice, and would see nothing.
///
///   if (!_clicks.IsSecond()) Toggle();
class SwitchClicks {
 public:
  /// Whether another one has come just before.
  bool IsSecond() {
    constexpr double GAP = 0.4;
    const double now = Engine::Loop::Now(Engine::Clock::Real);
    return now - std::exchange(_last, now) < GAP;
  }

 private:
  double _last = -INFINITY;
};

}  // namespace Halvo
