#pragma once
#include "engine/async/Task.h"

namespace Halvo {

/// A balloon's place in the queue that the balloons of all scenes share, so that players never have to read several at
/// once. Destroying it frees the place.
///
/// Balloons that appear by themselves wait for each other. The answer to a touch appears at once, and those that are
/// shown give way.
class BalloonTurn {
 public:
  Callback<void()> OnGiveWay;  // called when an answer appears while this balloon is shown: hide it

  BalloonTurn() = default;
  BalloonTurn(const BalloonTurn&) = delete;
  ~BalloonTurn();

  /// Joins the queue after `delay` seconds, and calls `show` once all balloons before this one have gone.
  void Take(Owner& owner, float delay, Callback<void()> show);
  /// Goes to the front of the queue. The balloon that is shown stays.
  void TakeFirst();
  /// Goes to the front of the queue, and all that are shown give way.
  void Answer();
  /// Returns whether this balloon is shown and others wait for its end.
  bool IsAwaited() const;
  /// Leaves the queue. The next balloon appears.
  void End();

 private:
  Task<> Wait(float delay, Callback<void()> show);

  ScopedSubscription _waiting;
  bool _isShown = false;
};

}  // namespace Halvo
