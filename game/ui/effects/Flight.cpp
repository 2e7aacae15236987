#include "game/ui/effects/Flight.h"

#include "engine/motion/Easing.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

Flight Flight::Between(Vec2 from, Vec2 to) {
  const Vec2 screen = ViewConfiguration::CanvasSize * ViewConfiguration::CanvasScale;
  const float farthest = screen.Length() * 0.7f;
  const float distance = std::clamp((to - from).Length(), farthest * 0.2f, farthest);
  const float near = std::clamp(1 - std::abs(to.y - from.y) / 300, 0.f, 1.f);
  return {.From = from,
          .To = to,
          .Seconds = distance / farthest * 0.6f + 0.45f,
          .RiseFraction = from.y == to.y  ? 0.5f
                          : from.y < to.y ? 0.72f
                                          : 0.38f,
          .PeakHeight = std::max(from.y, to.y) + 130 + 120 * near};
}

Vec2 Flight::PositionAt(float part) const {
  const auto& motion = MotionParameter::Instance();
  const float x = From.x + (To.x - From.x) * motion.DropFlyXCurve.At(part);
  if (part < RiseFraction)
    return {x, From.y + (PeakHeight - From.y) * motion.DropFlyYFrontCurve.At(part / RiseFraction)};
  return {x, PeakHeight + (To.y - PeakHeight) * Engine::At(Ease::InQuad, (part - RiseFraction) / (1 - RiseFraction))};
}

float Flight::ScaleAt(float part, float start, float top, float end) const {
  if (part < RiseFraction) return start + (top - start) * Engine::At(Ease::OutQuad, part / RiseFraction);
  return top + (end - top) * Engine::At(Ease::InQuad, (part - RiseFraction) / (1 - RiseFraction));
}

EffectCustomData Flight::ToEffectData() const {
  const Vec2 unit = ViewConfiguration::CanvasScale * ViewConfiguration::EffectCanvasScale, way = (To - From) / unit;
  EffectCustomData trail(way.x, way.y, Seconds);
  trail.HiY = (PeakHeight - From.y) / unit.y;
  trail.MotionSpPer = RiseFraction;
  return trail;
}

}  // namespace Halvo
