#pragma once
// Work that would hold up the frame: reading, decoding, packing.
#include "engine/async/AsyncResult.h"

namespace Engine {

/// Runs it soon on another thread. Whoever starts it keeps what it uses.
void RunInBackground(std::function<void()> work);
/// More of it at once, for players who wait behind a loading screen. Else frames have to feel nothing of it.
void UseAllWorkers(bool on);

/// The result, or what the work throws, comes with the posted calls of a later frame.
template <class F> auto Background(F work) {
  using T = std::invoke_result_t<F&>;
  AsyncResult<T> load;
  RunInBackground([load, work = std::make_shared<F>(std::move(work))]() mutable {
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
    // The main thread also frees the work: what it holds may belong there.
    Loop::Post([load = std::move(load), work = std::move(work), outcome] {
      if (outcome->Error) load.TryFail(outcome->Error);
      else load.TrySet(std::move(*outcome->Value));
    });
  });
  return load;
}

}  // namespace Engine
