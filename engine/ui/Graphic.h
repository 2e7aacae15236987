#pragma once
#include "engine/render/Painter.h"
#include "engine/scene/Node.h"

namespace Engine {

/// How a graphic is painted this time. Effects paint it several times, each time with another brush.
struct Brush {
  Affine World;             // from the plane of the graphic's node, where Rect::Area lies
  Colour Tint;              // multiplied with the graphic's own colours
  bool Silhouette = false;  // in the tint alone: own colours count only by their alpha, as for a shadow

  // With a gradient the tint runs from one colour to another.
  Colour End;
  Vec2 From, GradientVector;  // no way: no gradient

  bool HasNoGradient() const { return GradientVector == Vec2{}; }
  /// The tint at a place in the node's plane.
  Colour TintAt(Vec2 place) const;
};

/// What a canvas shows: an image or a text. It fills the rectangle of its node and catches touches there.
class Graphic : public Component {
 public:
  Colour Tint;
  MaterialRef Material;          // none: the usual one
  MaterialProperties Overrides;  // instead of the material's
  bool Touchable = true;

  // How it shows itself in its rectangle, about the middle. Touches, and what lies below the node, do not follow.
  bool FlipX = false;
  float Rotation = 0;  // degrees against the clock

  void Describe(auto& field) {
    Component::Describe(field);
    field("tint", Tint);
    field("material", Material, Optional);
    field("values", Overrides);
    field("touchable", Touchable);
    field("flipped", FlipX);
    field("turned", Rotation);
  }

  /// Called in each frame in which it may be seen. The brush's tint already has that of the graphic in it.
  virtual void Paint(Painter& painter, const Brush& brush) = 0;
  /// From the plane where Rect::Area lies to the world, as it is painted.
  Affine PaintTransform() const;

 protected:
  /// What the material makes of a colour.
  ColourTransform Shaded(const Brush& brush, Colour colour) const;
};

}  // namespace Engine
