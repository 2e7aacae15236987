#pragma once
#include "engine/motion/Particles.h"
#include "engine/ui/Effects.h"

namespace TobuKit::Ui {

/// Draws coloured copies in a ring behind a graphic.
class Outline final : public Engine::Effect {
 public:
  void Describe(auto& field) {
    Effect::Describe(field);
    field("effectColor", _effectColor);
    field("effectDistance", _effectDistance);
    field("effectNumber", _effectNumber);
    field("useGraphicAlpha", _useGraphicAlpha);
  }
  void PaintBehind(Engine::Painter& painter, Engine::Graphic& graphic, const Engine::Brush& brush) const override;

 private:
  Engine::Colour _effectColor;
  Engine::Vec2 _effectDistance{3, -3};
  int _effectNumber = 9;
  bool _useGraphicAlpha = true;
};

/// Destroys its node when all particles on it and its descendants have disappeared.
class AutoDestructParticles final : public Engine::Component {
 public:
  void OnUpdate(float) override;
};

}  // namespace TobuKit::Ui
