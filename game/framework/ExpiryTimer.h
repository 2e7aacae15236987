#pragma once
#include "engine/async/Task.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Calls back one second after the first of several terms has ended: what was on offer may be gone or begin anew, and
/// the server knows it by then.
///
///   ExpiryTimer _terms{*this};  // a field of the presenter
///   _terms.OnExpired = [this] { _goods.Refresh(); };
///   _terms.Add(item->Term);  // for each item that is shown
class ExpiryTimer {
 public:
  Callback<void()> OnExpired;

  explicit ExpiryTimer(Owner& owner) : _owner(owner) {}

  /// Ignores null, terms without an end, and those that are over.
  void Add(const std::shared_ptr<TermData>& term) {
    if (!term || term->End <= 0) return;
    const DateTime end = VeskClock::At(term->End);
    if (end <= VeskClock::UtcNow() || (_timer.Active() && _first <= end)) return;
    _first = end;
    StartTimer();
    _jump = VeskClock::Jumped.Subscribe(_owner, [this] { StartTimer(); });
  }
  void Clear() {
    _timer.Cancel();
    _jump.Cancel();
  }

 private:
  void StartTimer() {
    constexpr double UNTIL_THE_SERVER_KNOWS = 1;
    const double left = std::chrono::duration<double>(VeskClock::TimeSpanFromNow(_first)).count();
    const auto expire = [this] {
      Clear();
      OnExpired();
    };
    // Clock::Real goes on while the device sleeps.
    _timer = After(_owner, std::max(left, 0.) + UNTIL_THE_SERVER_KNOWS, expire, Clock::Real);
  }

  Owner& _owner;
  DateTime _first;
  ScopedSubscription _timer, _jump;
};

}  // namespace Halvo
