#pragma once
// Awaitable results, timeouts, and waiting for several tasks.
#include "engine/async/Event.h"
#include "engine/async/Task.h"

namespace Engine {

/// Result that is set once and can be awaited by any number of tasks, before or after it is set. Copies share the
/// result. Calling the object sets it, so it can be passed as a callback.
template <class T = void> class AsyncResult {
  using Stored = typename Outcome<T>::Stored;

 public:
  void operator()() const
  requires std::is_void_v<T>
  {
    TrySet();
  }
  void operator()(Stored value) const
  requires(!std::is_void_v<T>)
  {
    TrySet(std::move(value));
  }
  /// Sets the result unless it is set already. Returns whether it did.
  bool TrySet(Stored value = {}) const { return Finish({std::move(value), nullptr}); }
  bool TryFail(std::exception_ptr error) const { return Finish({std::nullopt, std::move(error)}); }

  bool Ready() const { return _state->outcome || _state->outcome.Error; }
  T Result() const { return Outcome<T>(_state->outcome).Take(); }
  auto operator co_await() const { return ResultAwaiter(*this); }

  /// Calls `done` or `failed` when the result is set, or at once if it is set already.
  Subscription Then(
      Owner& owner, Callback<void(const Stored&)> done,
      Callback<void(std::exception_ptr)> failed = [](std::exception_ptr error) { LogError(error); }) const {
    auto notify = [&state = *_state, done = std::move(done), failed = std::move(failed)] {
      state.outcome.Error ? failed(state.outcome.Error) : done(*state.outcome.Value);
    };
    if (!Ready()) return _state->listeners.Add(owner, std::move(notify));
    if (!owner.IsDestroyed()) CatchAndLog([&, state = _state] { notify(); });
    return {};
  }

 private:
  struct State {
    Outcome<T> outcome;
    Queue waiting;
    Listeners<> listeners;
  };

  class ResultAwaiter final : public Detail::SuspendedWaiter {
   public:
    explicit ResultAwaiter(AsyncResult result) : _result(std::move(result)) {}
    bool await_ready() { return _result.Ready(); }
    T await_resume() { return _result.Result(); }

   private:
    void Suspend() override { _result._state->waiting.Add(*this); }
    AsyncResult _result;
  };

  bool Finish(Outcome<T> outcome) const {
    if (Ready()) return false;
    const auto state = _state;  // a listener may destroy the last copy of this result
    state->outcome = std::move(outcome);
    while (Waiter* waiter = state->waiting.Pop()) Loop::ResumeInTasks(*waiter);
    state->listeners.Notify([] { return true; });
    state->listeners.CancelAll();
    return true;
  }

  std::shared_ptr<State> _state = std::make_shared<State>();
};

struct TimeoutError : std::runtime_error {
  TimeoutError() : runtime_error("timed out") {}
};

/// Type that `co_await` returns for an A.
template <class A> using Awaited = std::remove_cvref_t<decltype(std::declval<A&>().operator co_await().await_resume())>;
template <class T> using VectorOf = std::conditional_t<std::is_void_v<T>, void, std::vector<T>>;

/// Returns an error as part of the outcome instead of throwing it.
template <class A> Task<Outcome<Awaited<A>>> Try(A awaited) {
  Outcome<Awaited<A>> outcome;
  try {
    if constexpr (std::is_void_v<Awaited<A>>) {
      co_await awaited;
      outcome.Value.emplace();
    } else {
      outcome.Value.emplace(co_await awaited);
    }
  } catch (...) {
    outcome.Error = std::current_exception();
  }
  co_return outcome;
}

namespace Detail {
/// Fails `finished` when `timeout` is set. A result that arrives in the same frame as the timeout still counts.
Task<> FailWhenDue(AsyncResult<> timeout, AsyncResult<> finished);
}  // namespace Detail

/// Cancels `awaited` and throws a TimeoutError if it takes longer than `realSeconds`.
template <class A> Task<Awaited<A>> WithTimeout(double realSeconds, A awaited) {
  Outcome<Awaited<A>> outcome;
  AsyncResult<> timeout, finished;
  const auto attempt = [&]() -> Task<> {
    outcome = co_await Try(std::move(awaited));
    finished();
  };
  Owner tasks;  // must be the last local variable: both tasks use the other variables
  Flow::Begin(tasks, attempt(), Flow::Current());
  Flow::Begin(tasks, Detail::FailWhenDue(timeout, finished), Flow::Current());
  After(tasks, realSeconds, timeout, Clock::Real);
  co_await finished;
  co_return outcome.Take();
}

/// Returns all results in the given order. The first error cancels the other tasks and is thrown.
template <class A> Task<VectorOf<Awaited<A>>> All(std::vector<A> awaited) {
  std::vector<Outcome<Awaited<A>>> outcomes(awaited.size());
  size_t remaining = awaited.size();
  AsyncResult<> finished;
  const auto branch = [&](size_t i) -> Task<> {
    outcomes[i] = co_await Try(std::move(awaited[i]));
    if (!outcomes[i]) finished.TryFail(outcomes[i].Error);
    else if (--remaining == 0) finished();
  };
  Owner branches;  // must be the last local variable: the tasks use the other variables
  for (size_t i = 0; i < awaited.size(); ++i) Flow::Begin(branches, branch(i), Flow::Current());
  if (!awaited.empty()) co_await finished;
  if constexpr (!std::is_void_v<Awaited<A>>) {
    std::vector<Awaited<A>> results;
    for (auto& outcome : outcomes) results.push_back(outcome.Take());
    co_return results;
  }
}

}  // namespace Engine
