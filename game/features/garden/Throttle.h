#pragma once
#include "engine/async/Task.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Does something at most once in a while. Of those that come too soon the last one waits for its turn.
class Throttle {
 public:
  explicit Throttle(double seconds) : _span(std::llround(seconds * 1000)) {}

  void Run(Owner& owner, Callback<void()> call) {
    const int64_t elapsed = Now() - _last;
    if (elapsed < 0 || elapsed >= _span) return Do(call);
    _waiting = After(owner, double(_span - elapsed) / 1000, [this, call = std::move(call)] { Do(call); });
  }

  /// Who waits for a turn gets none.
  void Cancel() { _waiting.End(); }

 private:
  static int64_t Now() { return Time::ToMilliseconds(VeskClock::UtcNow()); }
  void Do(const Callback<void()>& call) {
    _waiting.End();
    _last = Now();
    call();
  }

  int64_t _span, _last = 0;
  Slot _waiting;
};

}  // namespace Halvo
