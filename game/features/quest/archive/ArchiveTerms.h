#pragma once
#include "engine/async/Task.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

inline Ticks RemainingTime(const TermData& term) { return VeskClock::TimeSpanFromNow(VeskClock::At(term.End)); }
/// Returns the number of whole days until the term ends.
inline int DaysLeft(const TermData& term) {
  return int(std::chrono::duration_cast<std::chrono::days>(RemainingTime(term)).count());
}
inline bool HasEnded(const TermData& term) { return RemainingTime(term) <= Ticks::zero(); }

/// Calls `call` when the term has ended by the server's clock, at the earliest in the next frame.
inline TaskHandle CallWhenEnded(Owner& owner, const TermData& term, Callback<void()> call) {
  return Start(owner, [term, call = std::move(call)]() -> Task<> {
    constexpr double STEP = 0.5;
    co_await NextFrame();
    while (!HasEnded(term)) co_await Seconds(STEP);
    call();
  });
}

}  // namespace Halvo
