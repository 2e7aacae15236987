#pragma once
#include "engine/async/Task.h"
#include "game/framework/AskAnew.h"

namespace Halvo {

/// For what didn't come. It is asked for when the line is back, and also by and by: a host may have it late, or the
/// device may have kept a damaged copy, which is gone now.
class NextTry {
 public:
  void Wait(Owner& owner, const Callback<void()>& ask) {
    constexpr double LONGER = 2;
    _line = AskAnew.Subscribe(owner, ask);
    _time = After(owner, _pause, ask, Clock::Real);
    _pause *= LONGER;
  }
  void End() {
    _line.End();
    _time.End();
  }
  /// Something else is wanted.
  void Reset() {
    End();
    _pause = SHORTEST;
  }

 private:
  static constexpr double SHORTEST = 2;  // seconds

  Slot _line, _time;
  double _pause = SHORTEST;
};

}  // namespace Halvo
