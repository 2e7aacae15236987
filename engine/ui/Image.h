#pragma once
#include "engine/ui/Graphic.h"

namespace Engine {

/// Fills its rectangle with a sprite, or with the tint alone.
class Image final : public Graphic {
 public:
  SpriteRef Picture;
  Fill Draw;
  bool KeepAspect = false;  // scales the sprite to fit and centres it

  void Describe(auto& field) {
    Graphic::Describe(field);
    field("sprite", Picture, Optional);
    field("draw", Draw.Mode);
    field("grows", Draw.Direction);
    field("amount", Draw.Amount);
    field("keepAspect", KeepAspect);
  }
  /// Returns the part of the node's plane that the sprite covers.
  Box Area() const;
  void Paint(Painter& painter, const Brush& brush) override;
};

}  // namespace Engine
