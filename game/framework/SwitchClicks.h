#pragma once
#include <cmath>
#include <utility>

#include "engine/async/Loop.h"
#include "engine/ui/PointerDispatcher.h"

namespace Halvo {

/// Wraps the handler of a button that both opens and closes something, and ignores the second click of a double click,
/// which would undo the first.
///
///   button.OnClick(SwitchClicks([this] { Toggle(); }));
template <class F> class SwitchClicks {
 public:
  explicit SwitchClicks(F toggle) : _toggle(std::move(toggle)) {}

  void operator()() {
    // Hardly moves on in a slow frame, which opening something may cause.
    const double now = Engine::Loop::Now(Engine::Clock::Game);
    if (now - std::exchange(_last, now) >= Engine::PointerDispatcher::DOUBLE_CLICK) _toggle();
  }

 private:
  F _toggle;
  double _last = -INFINITY;
};

}  // namespace Halvo
