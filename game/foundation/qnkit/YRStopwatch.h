#pragma once
#include <chrono>

#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Logs how long parts of a process take.
class YRStopwatch final : public ComponentSingleton<YRStopwatch> {
 public:
  void SWStart();
  void SWStop();
  /// Logs the time since the last call. `isEnd` stops the stopwatch.
  void Lap(std::string_view lapName, bool isEnd = false);

 private:
  void OnWake() override {}  // allows several instances

  std::optional<std::chrono::steady_clock::time_point> _start;
};

}  // namespace QNKit
