#pragma once
#include "engine/scene/Node.h"

namespace Engine {

class Painter;

/// How a graphic is painted this time. Effects paint it several times, each time with another brush.
struct Brush {
  Affine World;       // from the plane of the graphic's node, where Rect::Area lies
  Colour Tint;        // multiplied with the graphic's own colours
  bool Plain = false; // in the tint alone: own colours count only by their alpha, as for a shadow

  // With a gradient the tint runs from one colour to another over the area.
  Colour End;
  Vec2 From, Way;  // Way is 0 without a gradient

  /// The tint at a place in the node's plane.
  Colour At(Vec2 place) const {
    if (Way == Vec2{}) return Tint;
    const Vec2 d = place - From;
    const float t = std::clamp((d.x * Way.x + d.y * Way.y) / (Way.x * Way.x + Way.y * Way.y), 0.f, 1.f), s = 1 - t;
    return {Tint.r * s + End.r * t, Tint.g * s + End.g * t, Tint.b * s + End.b * t, Tint.a * s + End.a * t};
  }
};

/// What a canvas shows: an image or a text. It fills the rectangle of its node and catches touches there.
class Graphic : public Component {
 public:
  Colour Tint;
  bool Touchable = true;

  void Describe(auto& field) {
    Component::Describe(field);
    field("tint", Tint);
    field("touchable", Touchable);
  }

  /// Called in each frame in which it may be seen. The brush's tint already has that of the graphic in it.
  virtual void Paint(Painter& painter, const Brush& brush) = 0;
};

}  // namespace Engine
