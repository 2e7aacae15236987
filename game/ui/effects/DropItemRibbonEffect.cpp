#include "game/ui/effects/DropItemRibbonEffect.h"

#include "engine/motion/Easing.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

REGISTER_COMPONENT(DropItemRibbonEffect);

EffectBase& DropItemRibbonEffect::Play() {
  _time = 0;
  _swings = false;
  _moveObject->Host().SetPosition({});
  return ParticleEffect::Play();
}

EffectBase& DropItemRibbonEffect::BackUpPlay() {
  Play();
  _swings = true;
  return *this;
}

void DropItemRibbonEffect::OnUpdate(float dt) {
  _time += dt;
  if (CustomData) MoveTo(_swings ? Swing() : Arc());
  ParticleEffect::OnUpdate(dt);
}

/// Returns the position on an arc that rises to HiY and falls to the target.
Vec2 DropItemRibbonEffect::Arc() const {
  const EffectCustomData& data = *CustomData;
  const float part = data.ToTime > 0 ? std::min(_time / data.ToTime, 1.f) : 1, rises = data.MotionSpPer;
  const float x = data.ToX * MotionParameter::Instance().DropFlyXCurve.At(part);
  if (part < rises) return {x, data.HiY * At(Ease::OutQuad, part / rises)};
  const float falls = part < 1 ? At(Ease::InQuad, (part - rises) / (1 - rises)) : 1;
  return {x, data.HiY + (data.ToY - data.HiY) * falls};
}

Vec2 DropItemRibbonEffect::Swing() const {
  const EffectCustomData& data = *CustomData;
  const float part = data.ToTime > 0 ? std::clamp((_time - data.Delay) / data.ToTime, 0.f, 1.f) : 1;
  const float angle = std::atan2(data.ToY, data.ToX), aside = _moveCurveY.At(part);
  return {data.ToX * At(Ease::OutQuad, part) - aside * std::sin(angle),
          data.ToY * At(Ease::InQuad, part) + aside * std::cos(angle)};
}

/// Moves the ribbon, but leaves the particles of its trail where they are.
void DropItemRibbonEffect::MoveTo(Vec2 place) {
  Node& flight = _moveObject->Host();
  const Vec2 step = (place - flight.Position().Flat()) / flight.Scale();
  for (Particles* trail : _particleSystems) {
    if (trail == _mainPs.Get()) continue;
    for (auto& particle : trail->Live) particle.Position -= step;
  }
  flight.SetPosition(place);
  if (!_mainPs->Live.empty()) _mainPs->Live.front().Position = place;
}

}  // namespace Halvo
