#pragma once
#include <cmath>
#include <utility>

#include "engine/async/Loop.h"
#include "engine/ui/PointerDispatcher.h"

namespace Halvo {

/// For a button that both opens and closes: many click everything twice, and would see nothing. Leaves out a click that
/// comes just after another.
///
///   button.OnClick(SwitchClicks([this] { Toggle(); }));
template <class F> class SwitchClicks {
 public:
  explicit SwitchClicks(F toggle) : _toggle(std::move(toggle)) {}

  void operator()() {
    const double now = Engine::Loop::Now(Engine::Clock::Game);  // what opens may take a long frame
    if (now - std::exchange(_last, now) >= Engine::PointerDispatcher::DOUBLE_CLICK) _toggle();
  }

 private:
  F _toggle;
  double _last = -INFINITY;
};

}  // namespace Halvo
