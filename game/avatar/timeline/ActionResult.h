#pragma once
#include "engine/async/AsyncResult.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How something ended that a character was told to do.
enum class ActionResult {
  Played,       // to its end
  Replaced,     // stopped, or something else has come
  Unsupported,  // it can't do that
  Removed       // it has left
};

/// The end of what a character does. Whoever waits hears of it exactly once, also when nobody says a word: then the
/// character has gone.
class ActionCompletion {
 public:
  ActionCompletion() = default;
  ActionCompletion(const ActionCompletion&) = delete;
  ActionCompletion& operator=(const ActionCompletion&) = delete;
  ~ActionCompletion() { Complete(ActionResult::Removed); }

  /// For what begins now. It replaces what was there before.
  AsyncResult<ActionResult> Begin() {
    const AsyncResult<ActionResult> next;
    std::exchange(_told, next).TrySet(ActionResult::Replaced);
    return next;
  }
  void Complete(ActionResult how) const { _told.TrySet(how); }
  const AsyncResult<ActionResult>& Result() const { return _told; }

  /// For what was over before it began.
  static AsyncResult<ActionResult> Completed(ActionResult how) {
    const AsyncResult<ActionResult> told;
    told.TrySet(how);
    return told;
  }

 private:
  AsyncResult<ActionResult> _told;
};

}  // namespace Halvo
