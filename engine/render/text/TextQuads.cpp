#include "engine/render/text/TextQuads.h"

namespace Engine {
namespace {

constexpr float MAX_SIZE = 180;  // pixels; larger letters are scaled up
// Width of the outline that makes letters bold, on each side, as a fraction of the font size.
constexpr float BOLD_WIDTH = 1.f / 52;
constexpr float MAX_PHASED_SIZE = 40;  // pixels; for larger letters a quarter of a pixel makes no difference
constexpr float MAX_DILATION = 36;     // pixels
// Letters of a growing text are rasterised larger, so that they last for some frames.
constexpr float GROWTH_RESERVE = 1.4f;

float Fraction(float value) { return value - std::floor(value); }

}  // namespace

void TextQuads::Update(GlyphAtlas& atlas, const TextLayout& text, unsigned age, const TextFormat& format, Vec2 size,
                       TextWeight weight, const Affine& toPixels) {
  Arguments arguments{age, format, size, weight, toPixels.Y.Length(), {}};
  const bool upright = toPixels.X.y == 0 && toPixels.Y.x == 0 && toPixels.X.x > 0 && toPixels.Y.y > 0;
  if (upright) arguments.Shift = {Fraction(toPixels.Origin.x), Fraction(toPixels.Origin.y)};
  const bool isAtRest = std::exchange(_lastTransform, toPixels) == toPixels;
  if (!isAtRest && _arguments.Scale > 0) {
    const float grown = arguments.Scale / _arguments.Scale;
    const bool good = grown > 0.5f && grown < 1.1f;
    arguments.Scale = good ? _arguments.Scale : arguments.Scale * GROWTH_RESERVE;
    arguments.Shift = good ? _arguments.Shift : Vec2();
  }
  // Returns whether the current quads show the same text, made for another size or position on the screen.
  const auto isUsable = [&] {
    const float grown = _arguments.Scale > 0 ? arguments.Scale / _arguments.Scale : 0;
    Arguments mine = _arguments;
    mine.Scale = arguments.Scale;
    mine.Shift = arguments.Shift;
    return mine == arguments && grown > 0.5f && grown < 2;
  };
  // Most texts keep their glyphs when the atlas evicts some. Making the quads of all texts again would take long.
  const bool isWhole = atlas.IsUnchangedSince(_bands, _age);
  if (!isWhole || (arguments != _arguments && !(atlas.IsBudgetSpent() && isUsable()))) {
    _arguments = arguments;
    Build(atlas, text);
    _age = atlas.Generation();  // taken afterwards: Build() may have evicted glyphs
  }
  atlas.MarkUsed(_bands);
}

void TextQuads::Build(GlyphAtlas& atlas, const TextLayout& text) {
  _letters.clear();
  _outlines.clear();
  _bands = 0;
  const Arguments arguments = _arguments;

  const auto add = [&](std::vector<Quad>& quads, const TextLayout::Glyph& glyph, Vec2 pen, float size, float grown) {
    const float drawn = std::min(size, MAX_SIZE), stretch = size / drawn;
    const Vec2 at = pen + Vec2{glyph.X, glyph.Y} * size;
    const int64_t quarters = drawn < MAX_PHASED_SIZE ? std::lround(at.x * 4) : std::lround(at.x) * 4;
    const GlyphPicture* picture =
        atlas.Find({.Face = text.GetFont().Faces[glyph.Face].get(),
                    .Index = glyph.Index,
                    .Size = uint16_t(std::lround(drawn * 64)),
                    .Dilation = uint16_t(std::lround(std::clamp(grown / stretch, 0.f, MAX_DILATION) * 64)),
                    .Phase = uint8_t(quarters & 3),
                    .Italic = text.StyleOf(glyph).Italic});
    if (!picture) _arguments = {};  // tries again in the next frame
    if (!picture || !picture->Width) return;
    _bands |= GlyphAtlas::Bands(1) << picture->Band;
    const Vec2 pixel{float(quarters >> 2), std::round(at.y)};
    const Vec2 corner = pixel + Vec2{float(picture->Left), float(picture->Bottom)} * stretch - arguments.Shift;
    const Vec2 extent = Vec2{float(picture->Width), float(picture->Height)} * stretch;
    quads.push_back({{corner.x / arguments.Scale, corner.y / arguments.Scale, extent.x / arguments.Scale,
                      extent.y / arguments.Scale},
                     *picture,
                     glyph.Style});
  };

  const auto& lines = text.Arrange(arguments.Format, arguments.Size);
  const float unit = arguments.Scale * text.FitScale();  // pixels per unit of the font size
  for (auto& line : lines) {
    Vec2 pen = line.Start * arguments.Scale + arguments.Shift;
    pen = {std::round(pen.x), std::round(pen.y)};
    for (size_t i = line.First; i < line.Last; ++i) {
      const TextLayout::Glyph& glyph = text.Glyphs()[i];
      const float size = text.SizeOf(glyph, arguments.Format) * arguments.Scale;
      if (!(size >= 1)) continue;
      const bool strong = text.GetFont().Bold || text.StyleOf(glyph).Bold;
      const float grown = arguments.Weight.Face * unit + (strong ? BOLD_WIDTH * size : 0);
      if (arguments.Weight.Outline > 0) add(_outlines, glyph, pen, size, grown + arguments.Weight.Outline * unit);
      add(_letters, glyph, pen, size, grown);
      pen.x += text.Step(glyph, arguments.Format) * arguments.Scale;
    }
  }
}

}  // namespace Engine
