#pragma once
#include "engine/render/Painter.h"
#include "engine/render/text/TextQuads.h"

namespace Engine {

/// A text that can be painted: what the texts of canvases and those of the world have in common.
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
  /// Up to date at once.
  const TextLayout& Layout() const;

  struct PaintStyle {
    const ResolvedMaterial& Look;  // outline, shadow and weight, for fonts that take them
    Affine World;                  // where it is painted this time
    const Shading& Letters;        // but for those that markup gives a colour
    bool Plain = false;            // all in one colour, as the shadow of a text
    float Unit = 1;                // what widths and distances of the look count in
  };
  /// In an area of the plane of its node. Where the node itself stands decides how the letters lie on the pixels.
  void Paint(Painter& painter, const TextFormat& format, Box area, const Affine& node, const PaintStyle& ink);

 private:
  std::string _text, _font = "house";
  bool _markup = true;
  mutable bool _laidOut = false;
  mutable TextLayout _layout;
  mutable unsigned _age = 0;  // of the layout
  TextQuads _quads;
};

}  // namespace Engine
