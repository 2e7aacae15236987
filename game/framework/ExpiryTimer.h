#pragma once
#include "engine/async/Task.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Tells when the first of several terms is over: what has ended may be gone, or begin anew, and only the server knows.
///
///   TermEnd _term{*this};  // a field of the presenter
///   _term.OnEnd = [this] { _goods.Refresh(); };
///   _term.Add(item->Term);  // of all that is shown
class ExpiryTimer {
 public:
  Callback<void()> OnExpired;

  explicit ExpiryTimer(Owner& owner) : _owner(owner) {}

  void Add(const std::shared_ptr<TermData>& term) {
    constexpr double UNTIL_THE_SERVER_KNOWS = 1;
    if (!term || term->End <= 0) return;
    const DateTime end = VeskClock::At(term->End);
    const double left = std::chrono::duration<double>(VeskClock::TimeSpanFromNow(end)).count();
    if (left <= 0 || (_timer.Active() && _first <= end)) return;
    _first = end;
    const auto tell = [this] {
      _timer.Cancel();
      OnExpired();
    };
    _timer = After(_owner, left + UNTIL_THE_SERVER_KNOWS, tell, Clock::Real);  // the game's own stands while it sleeps
  }
  void Clear() { _timer.Cancel(); }

 private:
  Owner& _owner;
  DateTime _first;
  ScopedSubscription _timer;
};

}  // namespace Halvo
