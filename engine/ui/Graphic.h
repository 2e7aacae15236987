#pragma once
#include "engine/render/Painter.h"
#include "engine/scene/Node.h"

namespace Engine {

/// Transform and tint with which a graphic is painted. Effects paint the same graphic several times, each
/// time with another brush.
struct Brush {
  Affine World;  // transforms the plane of the graphic's node, in which AnchoredRect::Area() lies, to the world
  Colour Tint;   // multiplied with the graphic's own colours
  // Paints the shape in the tint alone, as for a shadow: of the graphic's own colours only the alpha counts.
  bool Silhouette = false;

  // With a gradient, the tint changes from Tint to End.
  Colour End;
  Vec2 From, GradientVector;  // start of the gradient, and the vector to its end; (0, 0) without a gradient

  bool HasNoGradient() const { return GradientVector == Vec2{}; }
  /// Returns the tint at a point of the node's plane.
  Colour TintAt(Vec2 place) const;
};

/// Base class of images and texts. A graphic fills the rectangle of its node and catches touches there.
class Graphic : public Component {
 public:
  Colour Tint;
  MaterialRef Material;          // null: the default material
  MaterialProperties Overrides;  // values that replace those of the material
  bool Touchable = true;

  // FlipX and Rotation change only how the graphic is painted, about the middle of its rectangle. Hit tests and child
  // nodes ignore them.
  bool FlipX = false;
  float Rotation = 0;  // degrees anticlockwise

  void Describe(auto& field) {
    Component::Describe(field);
    field("tint", Tint);
    field("material", Material, Optional);
    field("values", Overrides);
    field("touchable", Touchable);
    field("flipped", FlipX);
    field("turned", Rotation);
  }

  /// Called in each frame in which the graphic may be visible. The brush's tint already includes the graphic's own.
  virtual void Paint(Painter& painter, const Brush& brush) = 0;
  /// Returns the transform from the node's plane to the world, with FlipX and the rotation.
  Affine PaintTransform() const;

 protected:
  /// Returns how the material changes a colour.
  ColourTransform Shaded(const Brush& brush, Colour colour) const;
};

}  // namespace Engine
