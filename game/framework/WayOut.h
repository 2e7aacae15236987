#pragma once
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// Thrown by WithWayOut() if the player has left.
struct PlayerLeft : std::runtime_error {
  PlayerLeft() : runtime_error("the player didn't want to wait") {}
  static bool Is(const std::exception_ptr& error);
};

/// Shows the loading screen after a second, unless it is shown already, and offers to leave there.
class WayOut {
 public:
  WayOut(IMainPresenter& main, Callback<void()> leave);

 private:
  void Offer(const Callback<void()>& leave);

  WeakRef<IMainPresenter> _main;
  LoadingScreenLock _loadingScreen;
  Owner _offer;  // the timer, then what the loading screen offers
};

/// Awaits something that the content host may leave unanswered for minutes. After a second the loading screen appears.
/// While the host is silent, the player can leave or ask again there. Leaving cancels `awaited` and throws a
/// PlayerLeft.
///
///   const auto film = co_await Try(WithWayOut(Main(), Find(code)));
template <class A> Task<Awaited<A>> WithWayOut(IMainPresenter& main, A awaited) {
  Outcome<Awaited<A>> outcome;
  const AsyncResult<> finished;
  const auto attempt = [&]() -> Task<> {
    outcome = co_await Try(std::move(awaited));
    finished();
  };
  const WayOut wayOut(main, [finished] { finished.TryFail(std::make_exception_ptr(PlayerLeft())); });
  Owner tasks;  // must be the last local variable: the task uses the others
  Flow::Begin(tasks, attempt(), Flow::Current());
  co_await finished;
  co_return outcome.Take();
}

}  // namespace Halvo
