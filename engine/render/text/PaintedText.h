#pragma once
#include "engine/render/Painter.h"
#include "engine/render/text/TextQuads.h"

namespace Engine {

/// A text with font and layout that can be drawn, on a canvas or in the world.
class PaintedText {
 public:
  void Set(std::string text);
  void SetFont(std::string_view name);
  void SetMarkup(bool on);
  const std::string& Get() const { return _text; }
  const std::string& FontName() const { return _font; }

  void Describe(auto& field) {
    field("text", _text);
    field("font", _font);
    field("markup", _markup);
  }
  /// Returns the layout of the current text.
  const TextLayout& Layout() const;

  struct PaintStyle {
    const ResolvedMaterial& Look;  // outline, shadow and weight; ignored by fonts without Font::Effects
    Affine World;                  // from the plane of the text to the world
    const Shading& Letters;        // colours of all letters that have none from markup
    bool Plain = false;            // draws everything in the colours of `Letters`, as for the shadow of a text
    float Unit = 1;                // factor for the lengths in `Look`
  };
  /// Draws the text in `area`. `node` is the transform by which the letters are aligned with the pixels.
  void Paint(Painter& painter, const TextFormat& format, Box area, const Affine& node, const PaintStyle& options);

 private:
  std::string _text, _font = "house";
  bool _markup = true;
  mutable bool _laidOut = false;
  mutable TextLayout _layout;
  mutable unsigned _age = 0;  // number of layouts made so far
  TextQuads _quads;
};

}  // namespace Engine
