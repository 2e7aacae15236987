#pragma once
#include "engine/async/Task.h"
#include "game/framework/Refetch.h"

namespace Halvo {

/// For what didn't come. It is asked for when the line is back, and also by and by: a host may have it late, or the
/// device may have kept a damaged copy, which is gone now.
class RetryTimer {
 public:
  void Schedule(Owner& owner, const Callback<void()>& ask) {
    constexpr double LONGER = 2;
    _line = Refetch.Subscribe(owner, ask);
    _time = After(owner, _pause, ask, Clock::Real);
    _pause *= LONGER;
  }
  void Cancel() {
    _line.Cancel();
    _time.Cancel();
  }
  /// Something else is wanted.
  void Reset() {
    Cancel();
    _pause = SHORTEST;
  }

 private:
  static constexpr double SHORTEST = 2;  // seconds

  ScopedSubscription _line, _time;
  double _pause = SHORTEST;
};

}  // namespace Halvo
