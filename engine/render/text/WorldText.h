#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/text/PaintedText.h"

namespace Engine {

/// A text that stands in the world, at its node: with its middle, an edge or a corner, as the anchor says.
class WorldText final : public Renderer {
 public:
  float FontSize = 14, CharacterSize = 10;  // a letter's square measures FontSize * CharacterSize / 10 units
  TextAnchor Align = TextAnchor::UpperLeft;
  float LineSpacing = 1;  // times the distance that the font wants
  Colour Tint;

  void Set(std::string text) { _text.Set(std::move(text)); }
  const std::string& Get() const { return _text.Get(); }
  void SetFont(std::string_view name) { _text.SetFont(name); }
  void SetMarkup(bool on) { _text.SetMarkup(on); }

  /// What it covers in the node's plane. Up to date at once, also while it is hidden.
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
