#pragma once
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Balloons that come by themselves wait for each other, in whichever scene they are: nobody reads several at once.
class BalloonTurn {
 public:
  BalloonTurn() = default;
  BalloonTurn(const BalloonTurn&) = delete;
  ~BalloonTurn();

  /// Calls it when all have gone that were there before.
  void Take(Owner& owner, float delay, Callback<void()> come);
  /// Before all that wait.
  void TakeFirst();
  /// Whether others wait for its end.
  bool IsAwaited() const;
  /// The next one comes.
  void End();

 private:
  Task<> Wait(float delay, Callback<void()> come);

  ScopedSubscription _waiting;
};

}  // namespace Halvo
