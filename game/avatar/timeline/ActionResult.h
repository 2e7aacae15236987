#pragma once
#include "engine/async/AsyncResult.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How an action, talk or expression of a character has ended.
enum class ActionResult {
  Played,       // completely
  Replaced,     // stopped, or replaced by another one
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
    std::exchange(_told, next).TrySet(ActionResult::Replaced);
    return next;
  }
  void Complete(ActionResult how) const { _told.TrySet(how); }
  const AsyncResult<ActionResult>& Result() const { return _told; }

  /// Returns a result that is already set.
  static AsyncResult<ActionResult> Completed(ActionResult how) {
    const AsyncResult<ActionResult> told;
    told.TrySet(how);
    return told;
  }

 private:
  AsyncResult<ActionResult> _told;
};

}  // namespace Halvo
