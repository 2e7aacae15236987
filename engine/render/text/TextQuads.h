#pragma once
#include "engine/render/text/GlyphAtlas.h"
#include "engine/render/text/TextLayout.h"

namespace Engine {

/// How far ink goes beyond the shape of the letters, in the unit of the font size.
struct TextWeight {
  float Face = 0;     // of the letters themselves
  float Outline = 0;  // of what lies under them; 0: nothing does
  bool operator==(const TextWeight&) const = default;
};

/// The pictures that show a text, each at its place. Made anew only when the text, its size on the screen or its place
/// between the pixels has changed.
class TextQuads {
 public:
  struct Quad {
    Box Place;  // from the upper left corner of the text's rectangle, in its units
    GlyphPicture Glyph;
    uint16_t Style;
  };

  /// Where the text is on the screen decides how its glyphs are drawn: at rest each lies exactly on the pixels. While
  /// it moves or grows it keeps its pictures, so that it moves smoothly and costs nothing.
  void Update(GlyphAtlas& atlas, const TextLayout& text, unsigned age, const TextFormat& format, Vec2 size,
              TextWeight weight, const Affine& toPixels);

  const std::vector<Quad>& Letters() const { return _letters; }
  const std::vector<Quad>& Outlines() const { return _outlines; }

 private:
  /// What the quads were made for.
  struct Cause {
    unsigned Text = 0;
    TextFormat Format;
    Vec2 Size;
    TextWeight Weight;
    float Scale = 0;
    Vec2 Shift;  // of the corner from a whole pixel
    bool operator==(const Cause&) const = default;
  };
  void Build(GlyphAtlas& atlas, const TextLayout& text);

  std::vector<Quad> _letters, _outlines;
  Cause _cause;
  Affine _seen;
  GlyphAtlas::Bands _bands = 0;
  unsigned _age = 0;  // of the atlas when they were made
};

}  // namespace Engine
