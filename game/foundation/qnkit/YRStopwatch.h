#pragma once
#include <chrono>

#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Writes into the log how long the steps of something take.
class YRStopwatch final : public ComponentSingleton<YRStopwatch> {
 public:
  void SWStart();
  void SWStop();
  /// Tells the time since the last lap.
  void Lap(std::string_view lapName, bool isEnd = false);

 private:
  void OnWake() override {}  // it may exist more than once

  std::optional<std::chrono::steady_clock::time_point> _start;
};

}  // namespace QNKit
