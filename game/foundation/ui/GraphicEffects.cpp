#include "game/foundation/ui/GraphicEffects.h"

#include <numbers>

#include "engine/scene/ComponentRegistry.h"

namespace TobuKit::Ui {

void Outline::PaintBehind(Engine::Painter& painter, Engine::Graphic& graphic, const Engine::Brush& brush) const {
  for (int i = 0; i < _effectNumber; ++i) {
    const float angle = float(i) * 2 * std::numbers::pi_v<float> / float(_effectNumber);
    Engine::Brush copy = brush;
    copy.World.Origin += copy.World.TransformVector(_effectDistance * Engine::Vec2{std::cos(angle), std::sin(angle)});
    copy.Tint = _effectColor.WithAlpha(_effectColor.a * (_useGraphicAlpha ? brush.Tint.a : 1));
    copy.GradientVector = {};
    copy.Silhouette = true;
    graphic.Paint(painter, copy);
  }
}

void AutoDestructParticles::OnUpdate(float) {
  const auto isAlive = [](const Engine::Particles* particles) { return particles->Alive(); };
  if (std::ranges::none_of(Host().FindAllInSubtree<Engine::Particles>(), isAlive)) Host().Destroy();
}

REGISTER_COMPONENT_AS(Outline, "RingOutline");  // "Outline" is the engine's
REGISTER_COMPONENT(AutoDestructParticles);

}  // namespace TobuKit::Ui
