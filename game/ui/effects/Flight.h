#pragma once
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// Flight of an icon to its counter: up in an arc, then down. Positions are in world coordinates.
struct Flight {
  Vec2 From, To;
  float Seconds = 0;
  float RiseFraction = 0;  // part of the flight time in which the icon rises, from 0 to 1
  float PeakHeight = 0;

  static Flight Between(Vec2 from, Vec2 to);
  Vec2 PositionAt(float part) const;
  float ScaleAt(float part, float start, float top, float end) const;
  /// Returns the same flight for the ribbon effect that follows the icon.
  EffectCustomData ToEffectData() const;
};

}  // namespace Halvo
