#include "engine/render/text/TextQuads.h"

namespace Engine {
namespace {

constexpr float MAX_SIZE = 180;  // pixels; larger letters are scaled up
// Width of the outline that makes letters bold, on each side, as a fraction of the font size.
constexpr float STRONG = 1.f / 52;
constexpr float PHASED = 40;     // pixels; for larger letters a quarter of a pixel makes no difference
constexpr float MAX_GROWN = 36;  // pixels
constexpr float AHEAD = 1.4f;    // letters of a growing text are rasterised larger, so that they last for some frames

float Fraction(float value) { return value - std::floor(value); }

}  // namespace

void TextQuads::Update(GlyphAtlas& atlas, const TextLayout& text, unsigned age, const TextFormat& format, Vec2 size,
                       TextWeight weight, const Affine& toPixels) {
  Cause cause{age, format, size, weight, toPixels.Y.Length(), {}};
  const bool upright = toPixels.X.y == 0 && toPixels.Y.x == 0 && toPixels.X.x > 0 && toPixels.Y.y > 0;
  if (upright) cause.Shift = {Fraction(toPixels.Origin.x), Fraction(toPixels.Origin.y)};
  const bool rests = std::exchange(_seen, toPixels) == toPixels;
  if (!rests && _cause.Scale > 0) {
    const float grown = cause.Scale / _cause.Scale;
    const bool good = grown > 0.5f && grown < 1.1f;
    cause.Scale = good ? _cause.Scale : cause.Scale * AHEAD;
    cause.Shift = good ? _cause.Shift : Vec2();
  }
  // Returns whether the current quads show the same text, made for another size or position on the screen.
  const auto serve = [&] {
    const float grown = _cause.Scale > 0 ? cause.Scale / _cause.Scale : 0;
    Cause mine = _cause;
    mine.Scale = cause.Scale;
    mine.Shift = cause.Shift;
    return mine == cause && grown > 0.5f && grown < 2;
  };
  // Most texts keep their glyphs when the atlas evicts some. Making the quads of all texts again would take long.
  const bool isWhole = atlas.IsUnchangedSince(_bands, _age);
  if (!isWhole || (cause != _cause && !(atlas.HasDrawnEnough() && serve()))) {
    _cause = cause;
    Build(atlas, text);
    _age = atlas.Generation();  // taken afterwards: Build() may have evicted glyphs
  }
  atlas.Use(_bands);
}

void TextQuads::Build(GlyphAtlas& atlas, const TextLayout& text) {
  _letters.clear();
  _outlines.clear();
  _bands = 0;
  const Cause cause = _cause;

  const auto add = [&](std::vector<Quad>& quads, const TextLayout::Glyph& glyph, Vec2 pen, float size, float grown) {
    const float drawn = std::min(size, MAX_SIZE), stretch = size / drawn;
    const Vec2 at = pen + Vec2{glyph.X, glyph.Y} * size;
    const int64_t quarters = drawn < PHASED ? std::lround(at.x * 4) : std::lround(at.x) * 4;
    const GlyphPicture* picture =
        atlas.Find({.Face = text.GetFont().Faces[glyph.Face].get(),
                    .Index = glyph.Index,
                    .Size = uint16_t(std::lround(drawn * 64)),
                    .Dilation = uint16_t(std::lround(std::clamp(grown / stretch, 0.f, MAX_GROWN) * 64)),
                    .Phase = uint8_t(quarters & 3),
                    .Slanted = text.StyleOf(glyph).Slanted});
    if (!picture) _cause = {};  // tries again in the next frame
    if (!picture || !picture->Width) return;
    _bands |= GlyphAtlas::Bands(1) << picture->Band;
    const Vec2 pixel{float(quarters >> 2), std::round(at.y)};
    const Vec2 corner = pixel + Vec2{float(picture->Left), float(picture->Bottom)} * stretch - cause.Shift;
    const Vec2 extent = Vec2{float(picture->Width), float(picture->Height)} * stretch;
    quads.push_back({{corner.x / cause.Scale, corner.y / cause.Scale, extent.x / cause.Scale, extent.y / cause.Scale},
                     *picture,
                     glyph.Style});
  };

  const auto& lines = text.Arrange(cause.Format, cause.Size);
  const float unit = cause.Scale * text.Shrunk();  // pixels per unit of the font size
  for (auto& line : lines) {
    Vec2 pen = line.Start * cause.Scale + cause.Shift;
    pen = {std::round(pen.x), std::round(pen.y)};
    for (size_t i = line.First; i < line.Last; ++i) {
      const TextLayout::Glyph& glyph = text.Glyphs()[i];
      const float size = text.SizeOf(glyph, cause.Format) * cause.Scale;
      if (!(size >= 1)) continue;
      const bool strong = text.GetFont().Strong || text.StyleOf(glyph).Strong;
      const float grown = cause.Weight.Face * unit + (strong ? STRONG * size : 0);
      if (cause.Weight.Outline > 0) add(_outlines, glyph, pen, size, grown + cause.Weight.Outline * unit);
      add(_letters, glyph, pen, size, grown);
      pen.x += text.Step(glyph, cause.Format) * cause.Scale;
    }
  }
}

}  // namespace Engine
