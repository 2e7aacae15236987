#pragma once
#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Where water and shore lie on a screen of some shape, from its middle.
struct ShoreLines {
  float Water = 0;     // its edge
  float Walkable = 0;  // where the shore begins
  float Right = 0;     // where it ends

  // How the scenery must lie for that, which is drawn for a ruler of this size.
  float Scale = 1;
  Vec2 RulerSize, RulerPosition;

  static ShoreLines Of(Vec2 screen, Vec2 ruler);
  float SwimLine() const { return Water - (Walkable - Water); }
};

}  // namespace Halvo
