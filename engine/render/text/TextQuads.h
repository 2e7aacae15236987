#pragma once
#include "engine/render/text/GlyphAtlas.h"
#include "engine/render/text/TextLayout.h"

namespace Engine {

/// Distance by which letters are drawn beyond their outline, in the unit of the font size.
struct TextWeight {
  float Face = 0;     // for the letters themselves
  float Outline = 0;  // for the outline behind them; 0: there is none
  bool operator==(const TextWeight&) const = default;
};

/// Quads that show the glyphs of a text. They are made again only when the text, its size on the screen or its offset
/// from whole pixels changes.
class TextQuads {
 public:
  struct Quad {
    Box Place;  // relative to the upper left corner of the text's rectangle, in the unit of the font size
    GlyphPicture Glyph;
    uint16_t Style;
  };

  /// `toPixels` is the transform from the text to the screen. At rest, each glyph is aligned with the pixels. A text
  /// that moves or grows keeps its glyphs, so that it moves smoothly.
  void Update(GlyphAtlas& atlas, const TextLayout& text, unsigned age, const TextFormat& format, Vec2 size,
              TextWeight weight, const Affine& toPixels);

  const std::vector<Quad>& Letters() const { return _letters; }
  const std::vector<Quad>& Outlines() const { return _outlines; }

 private:
  /// The arguments that the quads were made for.
  struct Arguments {
    unsigned Text = 0;
    TextFormat Format;
    Vec2 Size;
    TextWeight Weight;
    float Scale = 0;
    Vec2 Shift;  // offset of the corner from a whole pixel
    bool operator==(const Arguments&) const = default;
  };
  void Build(GlyphAtlas& atlas, const TextLayout& text);

  std::vector<Quad> _letters, _outlines;
  Arguments _arguments;
  Affine _lastTransform;
  GlyphAtlas::Bands _bands = 0;
  unsigned _age = 0;  // GlyphAtlas::Generation() when the quads were made
};

}  // namespace Engine
