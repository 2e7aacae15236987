#pragma once
#include "engine/async/AsyncResult.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How something ended that a character was told to do.
enum class ActionResult {
  Played,    // to its end
  Replaced,  // stopped, or something else has come
  Unknown,   // it can't do that
  Gone       // it has left
};

/// The end of what a character does. Whoever waits hears of it exactly once, also when nobody says a word: then the
/// character has gone.
class ActionCompletion {
 public:
  ActionCompletion() = default;
  ActionCompletion(const ActionCompletion&) = delete;
  ActionCompletion& operator=(const ActionCompletion&) = delete;
  ~ActionCompletion() { Tell(ActionResult::Gone); }

  /// For what begins now. It replaces what was there before.
  AsyncResult<ActionResult> Begin() {
    const AsyncResult<ActionResult> next;
    std::exchange(_told, next).TrySet(ActionResult::Replaced);
    return next;
  }
  void Tell(ActionResult how) const { _told.TrySet(how); }
  const AsyncResult<ActionResult>& Told() const { return _told; }

  /// For what was over before it began.
  static AsyncResult<ActionResult> Already(ActionResult how) {
    const AsyncResult<ActionResult> told;
    told.TrySet(how);
    return told;
  }

 private:
  AsyncResult<ActionResult> _told;
};

}  // namespace Halvo
