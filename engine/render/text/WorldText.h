#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/text/PaintedText.h"

namespace Engine {

/// A text in the world. `Align` says which of its corners or edges is at the node, or its centre.
class WorldText final : public Renderer {
 public:
  float FontSize = 14, CharacterSize = 10;  // the font size in units is FontSize * CharacterSize / 10
  TextAnchor Align = TextAnchor::UpperLeft;
  float LineSpacing = 1;  // factor for the line height of the font
  Colour Tint;

  void Set(std::string text) { _text.Set(std::move(text)); }
  const std::string& Get() const { return _text.Get(); }
  void SetFont(std::string_view name) { _text.SetFont(name); }
  void SetMarkup(bool on) { _text.SetMarkup(on); }

  /// Returns the covered area in the node's plane, also while the text is hidden.
  Box Area() const;
  Bounds WorldBounds() const override { return BoundsOf(Area()); }
  void Paint(Painter& painter) override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    _text.Describe(field);
    field("fontSize", FontSize);
    field("characterSize", CharacterSize);
    field("align", Align);
    field("lineSpacing", LineSpacing);
    field("tint", Tint);
  }

 private:
  TextFormat Format() const;
  PaintedText _text;
};

}  // namespace Engine
