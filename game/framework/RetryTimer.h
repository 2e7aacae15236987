#pragma once
#include "engine/async/Task.h"
#include "game/framework/Refetch.h"

namespace Halvo {

/// Repeats a load that has failed: when the connection is back, and after 2, 4, 8... seconds, since a host may get the
/// file later, or a damaged copy on this device was deleted meanwhile.
class RetryTimer {
 public:
  RetryTimer() = default;
  RetryTimer(const RetryTimer&) = delete;
  void Schedule(Owner& owner, const Callback<void()>& ask) {
    constexpr double LONGER = 2;
    const auto askOnce = [this, ask] {
      Cancel();
      ask();
    };
    _line = Refetch.Subscribe(owner, askOnce);
    _time = After(owner, _pause, askOnce, Clock::Real);
    _pause *= LONGER;
  }
  void Cancel() {
    _line.Cancel();
    _time.Cancel();
  }
  /// Cancels, and lets the pauses begin anew at two seconds. For a new request.
  void Reset() {
    Cancel();
    _pause = SHORTEST;
  }

 private:
  static constexpr double SHORTEST = 2;  // shortest pause in seconds

  ScopedSubscription _line, _time;
  double _pause = SHORTEST;
};

}  // namespace Halvo
