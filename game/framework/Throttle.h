#pragma once
#include <limits>

#include "engine/async/Task.h"

namespace Halvo {

/// Keeps requests at least some seconds apart. Of those that come too soon, the last one waits for its turn.
///
///   Throttle _requests{0.2};
///   _requests.Run(*this, [this] { RequestList(); });         // the player has touched something
///   _requests.RunIfFree([this] { RequestList(); });          // a page opens again with its former data
class Throttle {
 public:
  explicit Throttle(double seconds) : _seconds(seconds) {}

  /// Returns false if the call has to wait. Show the player that it is coming then.
  bool Run(Owner& owner, Callback<void()> call) {
    const double left = _last + _seconds - Loop::Now(Clock::Real);
    if (left <= 0) return Do(call), true;
    _waiting = After(
        owner, left, [this, call = std::move(call)] { Do(call); }, Clock::Real);
    return false;
  }
  /// Makes the call, or drops it if the last one was too recent. For requests that the game sends by itself: they don't
  /// delay the player's next Run().
  void RunIfFree(const Callback<void()>& call) {
    const double now = Loop::Now(Clock::Real);
    if (now < std::max(_last, _lastOwn) + _seconds) return;
    _lastOwn = now;
    call();
  }
  /// Drops the call that waits for its turn.
  void Cancel() { _waiting.Cancel(); }

 private:
  void Do(const Callback<void()>& call) {
    _waiting.Cancel();
    _last = Loop::Now(Clock::Real);
    call();
  }

  static constexpr double NEVER = -std::numeric_limits<double>::infinity();

  const double _seconds;
  double _last = NEVER, _lastOwn = NEVER;  // times at which Run() and RunIfFree() made their last calls
  ScopedSubscription _waiting;
};

}  // namespace Halvo
