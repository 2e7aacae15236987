#pragma once
// Runs slow work, such as reading and decoding files, on other threads.
#include "engine/async/AsyncResult.h"

namespace Engine {

/// Runs `work` on a worker thread. The caller keeps alive what `work` refers to.
void RunInBackground(std::function<void()> work);
/// `on` uses all worker threads, for example behind a loading screen. Normally two are used, so that the frame rate
/// stays stable.
void UseAllWorkers(bool on);

/// Runs `work` on a worker thread. The result, or what `work` throws, is set on the main thread in a later frame.
template <class F> auto Background(F work) {
  using T = std::invoke_result_t<F&>;
  AsyncResult<T> result;
  RunInBackground([result, work = std::make_shared<F>(std::move(work))]() mutable {
    auto outcome = std::make_shared<Outcome<T>>();
    try {
      if constexpr (std::is_void_v<T>) {
        (*work)();
        outcome->Value.emplace();
      } else {
        outcome->Value.emplace((*work)());
      }
    } catch (...) {
      outcome->Error = std::current_exception();
    }
    // Also destroys `work` on the main thread, since it may hold objects that belong there.
    Loop::Post([result = std::move(result), work = std::move(work), outcome] {
      if (outcome->Error) result.TryFail(outcome->Error);
      else result.TrySet(std::move(*outcome->Value));
    });
  });
  return result;
}

}  // namespace Engine
