#pragma once
#include "engine/render/text/GlyphAtlas.h"

namespace Engine {

/// A rasterised glyph: the coverage of each pixel, bottom row first. Its outermost pixels are empty, so that it has
/// soft edges when it is scaled.
struct GlyphBitmap {
  int Left = 0, Bottom = 0, Width = 0, Height = 0;
  std::vector<uint8_t> Coverage;
};

/// Rasterises a glyph, at most `limit` pixels wide and high. Returns an empty bitmap for spaces and damaged glyphs.
GlyphBitmap DrawGlyph(const GlyphKey& key, int limit);

}  // namespace Engine
