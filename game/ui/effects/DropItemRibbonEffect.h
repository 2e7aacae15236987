#pragma once
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// Ribbon of light that follows an icon to its counter. CustomData describes the flight.
class DropItemRibbonEffect final : public ParticleEffect {
 public:
  EffectBase& Play() override;
  /// Flies in a straight line with a sideways swing.
  EffectBase& BackUpPlay();
  void OnUpdate(float dt) override;

  void Describe(auto& field) {
    ParticleEffect::Describe(field);
    field("flight", _moveObject);
    field("main", _mainPs);
    field("moveCurveY", _moveCurveY);
  }

 private:
  Vec2 Arc() const;
  Vec2 Swing() const;
  void MoveTo(Vec2 place);

  WeakRef<Particles> _moveObject;  // node that moves, with the trail
  WeakRef<Particles> _mainPs;      // the first particle moves along with the ribbon
  Curve _moveCurveY;               // size of the swing over time
  float _time = 0;                 // seconds since Play()
  bool _swings = false;
};

}  // namespace Halvo
