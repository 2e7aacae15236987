#pragma once
#include "engine/async/Load.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How something ended that a character was told to do.
enum class ActionEnd {
  Played,    // to its end
  Replaced,  // stopped, or something else has come
  Unknown,   // it can't do that
  Gone       // it has left
};

/// The end of what a character does. Whoever waits hears of it exactly once, also when nobody says a word: then the
/// character has gone.
class Ending {
 public:
  Ending() = default;
  Ending(const Ending&) = delete;
  Ending& operator=(const Ending&) = delete;
  ~Ending() { Tell(ActionEnd::Gone); }

  /// For what begins now. It replaces what was there before.
  Load<ActionEnd> Begin() {
    const Load<ActionEnd> next;
    std::exchange(_told, next).TrySet(ActionEnd::Replaced);
    return next;
  }
  void Tell(ActionEnd how) const { _told.TrySet(how); }
  const Load<ActionEnd>& Told() const { return _told; }

  /// For what was over before it began.
  static Load<ActionEnd> Already(ActionEnd how) {
    const Load<ActionEnd> told;
    told.TrySet(how);
    return told;
  }

 private:
  Load<ActionEnd> _told;
};

}  // namespace Halvo
