#include "engine/ui/Image.h"

namespace Engine {

Box Image::Area() const {
  const Box all = Host().Rectangle().Area();
  const Vec2 size = Picture ? Picture->Pixels.Size() : Vec2();
  if (!KeepAspect || size.x <= 0 || size.y <= 0) return all;
  const Vec2 fit = size * std::min(all.w / size.x, all.h / size.y), corner = all.Centre() - fit / 2;
  return {corner.x, corner.y, fit.x, fit.y};
}

void Image::Paint(Painter& painter, const Brush& brush) {
  const Box area = Area();
  if (!painter.IsVisible(brush.World, area)) return;
  const auto at = [&](Vec2 place) { return Shaded(brush, brush.TintAt(place)); };
  const Shading shading = brush.HasNoGradient() ? Shading(at({})) : Shading(at);
  if (Picture) painter.Image(*Picture, brush.World, area, Draw, shading);
  else painter.Quad(brush.World, area, shading);
}

}  // namespace Engine
