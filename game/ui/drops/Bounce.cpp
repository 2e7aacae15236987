#include "game/ui/drops/Bounce.h"

#include "engine/motion/Motion.h"

namespace Halvo {

static constexpr float SWELLS = 0.1f, SINKS = 0.18f, LARGE = 1.16f;

void Bounce::Start(Node& node) {
  Motion::Complete(node);
  auto* bounce = node.Get<Bounce>();
  if (!bounce) bounce = &node.Add<Bounce>();
  bounce->_time = 0;
}

void Bounce::OnUpdate(float dt) {
  if (_time >= SWELLS + SINKS) return;
  _time = std::min(_time + dt, SWELLS + SINKS);
  const float scale = _time < SWELLS ? 1 + (LARGE - 1) * At(Ease::OutExpo, _time / SWELLS)
                                     : LARGE + (1 - LARGE) * At(Ease::OutBack, (_time - SWELLS) / SINKS);
  Host().SetScale({scale, scale});
}

}  // namespace Halvo
