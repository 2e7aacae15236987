#pragma once
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Checks whether a task has ended: completed, failed or cancelled.
class Watcher {
 public:
  bool IsComplete() const { return _isComplete; }
  void Complete() { _isComplete = true; }
  /// Resumes at the end of the frame in which the task has ended, or immediately if it ended before.
  static Task<> Watch(std::shared_ptr<const Watcher> watcher) {
    while (!watcher->IsComplete()) co_await NextFrame(1, Phase::EndOfFrame);
  }

 private:
  bool _isComplete = false;
};

/// Runs the task and marks the watcher as complete when it ends.
template <class T> Task<T> Watch(Task<T> work, std::shared_ptr<Watcher> watcher) {
  struct Guard {
    Watcher& watcher;
    ~Guard() { watcher.Complete(); }
  };
  const Guard guard{*watcher};
  co_return co_await work;
}

}  // namespace Halvo
