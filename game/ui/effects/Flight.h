#pragma once
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// How what the player has won flies to where it is kept: up in an arc, then down. All places are in the world.
struct Flight {
  Vec2 From, To;
  float Seconds = 0;
  float RiseFraction = 0;  // for this part of the time
  float PeakHeight = 0;

  static Flight Between(Vec2 from, Vec2 to);
  Vec2 PositionAt(float part) const;
  float ScaleAt(float part, float start, float top, float end) const;
  /// For the ribbon that follows it.
  EffectCustomData ToEffectData() const;
};

}  // namespace Halvo
