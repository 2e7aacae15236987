#pragma once
#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Borders of water and shore, relative to the middle of the screen. They depend on its shape.
struct ShoreLines {
  float Water = 0;     // edge of the water
  float Walkable = 0;  // left border of the shore
  float Right = 0;     // right border of the shore

  // Scale of the scenery, and size and position of its ruler image, with which the scenery's shore lies at these
  // borders.
  float Scale = 1;
  Vec2 RulerSize, RulerPosition;

  static ShoreLines Of(Vec2 screen, Vec2 ruler);
  float SwimLine() const { return Water - (Walkable - Water); }
};

}  // namespace Halvo
