#include "engine/ui/Graphic.h"

#include "engine/async/Loop.h"

namespace Engine {

Colour Brush::At(Vec2 place) const {
  if (Even()) return Tint;
  const Vec2 d = place - From;
  const float t = std::clamp((d.x * Way.x + d.y * Way.y) / (Way.x * Way.x + Way.y * Way.y), 0.f, 1.f), s = 1 - t;
  return {Tint.r * s + End.r * t, Tint.g * s + End.g * t, Tint.b * s + End.b * t, Tint.a * s + End.a * t};
}

Affine Graphic::PaintTransform() const {
  const Affine& world = Host().GetWorldTransform().World;
  if (!FlipX && Turn == 0) return world;
  const Vec2 middle = Host().Rectangle().Area().Centre();
  return world * Affine::From(middle, {FlipX ? -1.f : 1.f, 1}, Turn) * Affine::From(-middle, {1, 1}, 0);
}

ColourTransform Graphic::Shaded(const Brush& brush, Colour colour) const {
  return brush.Plain ? ColourTransform::Silhouette(colour)
                     : ResolvedMaterial(Material.get(), Overrides).Shaded(colour, Loop::Now(Clock::Game));
}

}  // namespace Engine
