#pragma once
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Knows whether a piece of work has ended: done, failed or given up.
class Watcher {
 public:
  bool IsComplete() const { return _isComplete; }
  void Complete() { _isComplete = true; }
  /// Goes on at the end of the frame in which the work has ended, at once if that is past.
  static Task<> Watch(std::shared_ptr<const Watcher> watcher) {
    while (!watcher->IsComplete()) co_await NextFrame(1, Phase::EndOfFrame);
  }

 private:
  bool _isComplete = false;
};

/// The same work, with a watcher that hears of its end.
template <class T> Task<T> Watch(Task<T> work, std::shared_ptr<Watcher> watcher) {
  struct Guard {
    Watcher& watcher;
    ~Guard() { watcher.Complete(); }
  };
  const Guard guard{*watcher};
  co_return co_await work;
}

}  // namespace Halvo
