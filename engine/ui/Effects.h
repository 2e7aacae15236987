#pragma once
// Components that change how the graphic on the same node is painted.
#include "engine/ui/Graphic.h"

namespace Engine {

class Effect : public Component {
 public:
  /// Paints something behind the graphic.
  virtual void PaintBehind(Painter&, Graphic&, const Brush&) const {}
  virtual void ModifyBrush(Brush&, Box) const {}
};

/// Paints the graphic's shape once more behind it.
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

/// Paints the graphic's shape behind it, shifted to all sides. Does nothing if the distance is 0.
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

/// Tints the graphic with a gradient from top to bottom, or from left to right.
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
