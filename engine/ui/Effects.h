#pragma once
// What is added to the graphic of the same node.
#include "engine/ui/Graphic.h"

namespace Engine {

class Effect : public Component {
 public:
  /// Comes before the graphic itself.
  virtual void PaintBehind(Painter&, Graphic&, const Brush&) const {}
  virtual void ModifyBrush(Brush&, Box) const {}
};

/// The graphic's shape once more behind it.
class Shadow final : public Effect {
 public:
  Colour Tint{0, 0, 0, 0.5f};
  Vec2 Distance{1, -1};

  void Describe(auto& field) {
    Effect::Describe(field);
    field("tint", Tint);
    field("distance", Distance);
  }
  void PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const override;
};

/// The graphic's shape behind it on all sides. With no distance there is none.
class Outline final : public Effect {
 public:
  Colour Tint{0, 0, 0, 0.5f};
  Vec2 Distance{1, 1};

  void Describe(auto& field) {
    Effect::Describe(field);
    field("tint", Tint);
    field("distance", Distance);
  }
  void PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const override;
};

/// The tint runs from one colour to another: from top to bottom, or from left to right.
class Gradient final : public Effect {
 public:
  Colour From, To;
  bool Across = false;

  void Describe(auto& field) {
    Effect::Describe(field);
    field("from", From);
    field("to", To);
    field("across", Across);
  }
  void ModifyBrush(Brush& brush, Box area) const override;
};

}  // namespace Engine
