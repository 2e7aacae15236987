#pragma once
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// How what the player has won flies to where it is kept: up in an arc, then down. All places are in the world.
struct Flight {
  Vec2 From, To;
  float Seconds = 0;
  float Rises = 0;  // for this part of the time
  float Peak = 0;

  static Flight Between(Vec2 from, Vec2 to);
  Vec2 At(float part) const;
  float ScaleAt(float part, float start, float top, float end) const;
  /// For the ribbon that follows it.
  EffectCustomData Trail() const;
};

}  // namespace Halvo
