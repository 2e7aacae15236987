#pragma once
#include "engine/render/text/GlyphAtlas.h"

namespace Engine {

/// The ink of one glyph: how much of each pixel it covers, the bottom row first. An empty pixel runs around it, so that
/// it has soft edges wherever it is drawn.
struct GlyphBitmap {
  int Left = 0, Bottom = 0, Width = 0, Height = 0;
  std::vector<uint8_t> Cover;
};

/// Draws it, at most so many pixels wide and high. Empty for spaces and for glyphs that are damaged.
GlyphBitmap DrawGlyph(const GlyphKey& key, int limit);

}  // namespace Engine
