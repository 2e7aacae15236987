#include "game/features/fishing/rod/ShoreLines.h"

namespace Halvo {

ShoreLines ShoreLines::Of(Vec2 screen, Vec2 ruler) {
  // Positions in the scenery, relative to the middle of its ruler.
  constexpr float WATER = 6.25f, WALKABLE = 31.25f, RIGHT = 106.25f;
  constexpr float MARGIN = 80;  // scenery beyond the screen, needed when the view zooms in
  // Wider screens show more water.
  constexpr float NARROW = 0.54f, WIDE = 0.618f, WIDEST = 1.775f, NARROWEST = 0.8f;
  const float width = std::clamp(screen.x / screen.y / WIDEST, NARROWEST, 1.f);
  const float left = std::lerp(NARROW, WIDE, (width - NARROWEST) / (1 - NARROWEST)) * screen.x;

  // Scales the scenery up until it covers the screen on each side.
  ShoreLines lines;
  const auto reach = [&](float has, float needs) {
    if (has * lines.Scale < needs) lines.Scale = needs / has;
  };
  reach(ruler.x / 2 - WATER, screen.x - left + MARGIN);
  reach(ruler.x / 2 + WATER, left);
  reach(ruler.y, screen.y + MARGIN);

  lines.Water = left - screen.x / 2;
  lines.Walkable = lines.Water + (WALKABLE - WATER) * lines.Scale;
  lines.Right = lines.Water + (RIGHT - WATER) * lines.Scale;
  lines.RulerSize = ruler * lines.Scale;
  lines.RulerPosition = {lines.Water - WATER * lines.Scale - 1, (lines.RulerSize.y - screen.y) / 2 - 1};
  return lines;
}

}  // namespace Halvo
