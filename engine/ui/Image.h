#pragma once
#include "engine/ui/Graphic.h"

namespace Engine {

/// Fills its rectangle with a sprite, or with its tint alone.
class Image final : public Graphic {
 public:
  SpriteRef Picture;
  Fill Draw;
  bool KeepAspect = false;  // as large as fits, in the middle

  void Describe(auto& field) {
    Graphic::Describe(field);
    field("sprite", Picture, Optional);
    field("draw", Draw.Mode);
    field("grows", Draw.Direction);
    field("amount", Draw.Amount);
    field("keepAspect", KeepAspect);
  }
  /// What it covers in the node's plane.
  Box Area() const;
  void Paint(Painter& painter, const Brush& brush) override;
};

}  // namespace Engine
