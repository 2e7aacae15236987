#pragma once
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// A ribbon of light that flies with something dropped to its counter. How it flies comes with each play.
class DropItemRibbonEffect final : public ParticleEffect {
 public:
  EffectBase& Play() override;
  /// Flies straight, swinging to the side.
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

  WeakRef<Particles> _moveObject;  // what flies, with its trail
  WeakRef<Particles> _mainPs;      // its first particle flies along
  Curve _moveCurveY;               // how far it swings
  float _time = 0;                 // since it was played
  bool _swings = false;
};

}  // namespace Halvo
