#include "engine/ui/Graphic.h"

#include "engine/async/Loop.h"

namespace Engine {

Colour Brush::TintAt(Vec2 place) const {
  if (HasNoGradient()) return Tint;
  const Vec2 d = place - From;
  const float t = std::clamp((d.x * GradientVector.x + d.y * GradientVector.y) /
                                 (GradientVector.x * GradientVector.x + GradientVector.y * GradientVector.y),
                             0.f, 1.f),
              s = 1 - t;
  return {Tint.r * s + End.r * t, Tint.g * s + End.g * t, Tint.b * s + End.b * t, Tint.a * s + End.a * t};
}

Affine Graphic::PaintTransform() const {
  const Affine& world = Host().GetWorldTransform().World;
  if (!FlipX && Rotation == 0) return world;
  const Vec2 middle = Host().Rectangle().Area().Centre();
  return world * Affine::From(middle, {FlipX ? -1.f : 1.f, 1}, Rotation) * Affine::From(-middle, {1, 1}, 0);
}

ColourTransform Graphic::Shaded(const Brush& brush, Colour colour) const {
  return brush.Silhouette
             ? ColourTransform::Silhouette(colour)
             : ResolvedMaterial(Material.get(), Overrides).GetColourTransform(colour, Loop::Now(Clock::Game));
}

}  // namespace Engine
