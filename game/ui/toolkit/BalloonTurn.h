#pragma once
#include <vector>

#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Balloons that come by themselves wait for each other, in whichever scene they are: nobody reads several at once.
class BalloonTurn {
 public:
  BalloonTurn() = default;
  BalloonTurn(const BalloonTurn&) = delete;
  ~BalloonTurn() { End(); }

  /// Calls it when all have gone that were there before.
  void Take(Owner& owner, float delay, Callback<void()> come) {
    End();
    _waiting = Start(owner, Wait(delay, std::move(come)));
  }
  /// Before all that wait.
  void TakeFirst() {
    End();
    _turns.insert(_turns.begin(), this);
  }
  /// The next one comes.
  void End() {
    _waiting.End();
    std::erase(_turns, this);
  }

 private:
  Task<> Wait(float delay, Callback<void()> come) {
    co_await Seconds(delay);
    _turns.push_back(this);
    const auto isNext = [this] { return _turns.front() == this; };
    co_await Until(isNext);
    come();
  }

  static inline std::vector<const BalloonTurn*> _turns;
  Slot _waiting;
};

}  // namespace Halvo
