#include "engine/ui/Effects.h"

namespace Engine {

static void PaintShape(Painter& painter, Graphic& graphic, Brush brush, Colour tint, Vec2 moved) {
  brush.World.Origin += brush.World.TransformVector(moved);
  brush.Tint = tint.WithAlpha(tint.a * brush.Tint.a);
  brush.GradientVector = {};
  brush.Silhouette = true;
  graphic.Paint(painter, brush);
}

void Shadow::PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const {
  PaintShape(painter, graphic, brush, Tint, Distance);
}

void Outline::PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const {
  if (Distance == Vec2{}) return;
  constexpr float SLANT = 0.7071f;
  for (const Vec2 direction :
       {Vec2{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {SLANT, SLANT}, {-SLANT, SLANT}, {-SLANT, -SLANT}, {SLANT, -SLANT}}) {
    PaintShape(painter, graphic, brush, Tint, Distance * direction);
  }
}

void Gradient::ModifyBrush(Brush& brush, Box area) const {
  brush.From = Across ? area.Min() : Vec2{area.x, area.y + area.h};
  brush.GradientVector = Across ? Vec2{area.w, 0} : Vec2{0, -area.h};
  brush.End = brush.Tint * To;
  brush.Tint = brush.Tint * From;
}

}  // namespace Engine
