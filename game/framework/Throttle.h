#pragma once
#include <limits>

#include "engine/async/Task.h"

namespace Halvo {

/// Does something at most once in a while. Of those that come too soon the last one waits for its turn.
///
///   Throttle _requests{0.2};
///   _requests.Run(*this, [this] { Ask(); });
class Throttle {
 public:
  explicit Throttle(double seconds) : _seconds(seconds) {}

  void Run(Owner& owner, Callback<void()> call) {
    const double left = _last + _seconds - Loop::Now(Clock::Real);
    if (left <= 0) return Do(call);
    _waiting = After(
        owner, left, [this, call = std::move(call)] { Do(call); }, Clock::Real);
  }

  /// Who waits for a turn gets none.
  void Cancel() { _waiting.Cancel(); }

 private:
  void Do(const Callback<void()>& call) {
    _waiting.Cancel();
    _last = Loop::Now(Clock::Real);
    call();
  }

  double _seconds, _last = -std::numeric_limits<double>::infinity();
  ScopedSubscription _waiting;
};

}  // namespace Halvo
