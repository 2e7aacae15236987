#pragma once
#include "engine/async/AsyncResult.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Outcome of an action, talk or expression of a character.
enum class ActionResult {
  Played,       // the action was played completely
  Replaced,     // the action was stopped, or replaced by another one
  Unsupported,  // the character has no such action
  Removed       // the character was removed
};

/// Result of the current action of a character. It is always set exactly once: if nobody calls Complete(), the
/// destructor sets Removed.
class ActionCompletion {
 public:
  ActionCompletion() = default;
  ActionCompletion(const ActionCompletion&) = delete;
  ActionCompletion& operator=(const ActionCompletion&) = delete;
  ~ActionCompletion() { Complete(ActionResult::Removed); }

  /// Starts a new action. The former one, if any, ends as Replaced.
  AsyncResult<ActionResult> Begin() {
    const AsyncResult<ActionResult> next;
    std::exchange(_result, next).TrySet(ActionResult::Replaced);
    return next;
  }
  void Complete(ActionResult result) const { _result.TrySet(result); }
  const AsyncResult<ActionResult>& Result() const { return _result; }

  /// Returns a result that is already set.
  static AsyncResult<ActionResult> Completed(ActionResult result) {
    const AsyncResult<ActionResult> completed;
    completed.TrySet(result);
    return completed;
  }

 private:
  AsyncResult<ActionResult> _result;
};

}  // namespace Halvo
