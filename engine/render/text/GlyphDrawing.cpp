#include "engine/render/text/GlyphDrawing.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace Engine {
namespace {

/// Draws a shape. If that fails, no pixel is covered.
void Fill(FT_Library library, FT_Outline& outline, GlyphBitmap& result) {
  FT_Bitmap bitmap{};
  bitmap.width = unsigned(result.Width);
  bitmap.rows = unsigned(result.Height);
  bitmap.pitch = -result.Width;  // the bottom row comes first
  bitmap.buffer = result.Coverage.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  FT_Outline_Translate(&outline, -result.Left * 64, -result.Bottom * 64);
  FT_Outline_Get_Bitmap(library, &outline, &bitmap);
}

/// Moves the edge of a shape outwards by `distance` pixels. The coverage of a pixel tells where the edge crosses it, so
/// the distances to the pixels around give the new coverage. FreeType's stroker is exact, but takes eight times as
/// long.
void Widen(GlyphBitmap& shape, float distance) {
  constexpr int16_t FULL = 255, OUTSIDE = -20'000;
  const int width = shape.Width, height = shape.Height, reach = int(std::ceil(distance)), pitch = width + 2 * reach;
  static std::vector<int16_t> before, after;
  before.assign(size_t(pitch) * size_t(height + 2 * reach), OUTSIDE);
  after.assign(shape.Coverage.size(), 0);
  const auto row = [&](int x, int y) { return &before[size_t((y + reach) * pitch + x + reach)]; };
  for (int y = 0; y < height; ++y) {
    std::transform(&shape.Coverage[size_t(y * width)], &shape.Coverage[size_t(y * width)] + width, row(0, y),
                   [](uint8_t cover) { return cover ? int16_t(cover) : OUTSIDE; });
  }
  for (int dy = -reach; dy <= reach; ++dy) {
    for (int dx = -reach; dx <= reach; ++dx) {
      const float away = std::hypot(float(dx), float(dy));
      if (away >= distance + 1) continue;
      const auto gain = int16_t(std::lround((distance - away) * FULL));
      for (int y = 0; y < height; ++y) {
        const int16_t* const from = row(dx, y + dy);
        int16_t* const to = &after[size_t(y * width)];
        for (int x = 0; x < width; ++x) to[x] = std::max(to[x], int16_t(from[x] + gain));
      }
    }
  }
  std::ranges::transform(after, shape.Coverage.begin(),
                         [FULL](int16_t cover) { return uint8_t(std::min(cover, FULL)); });
}

}  // namespace

GlyphBitmap DrawGlyph(const GlyphKey& key, int limit) {
  const FT_Face face = key.Face->FreeTypeFace;
  const FT_Library library = face->glyph->library;
  if (FT_Set_Char_Size(face, key.Size, key.Size, 72, 72)) return {};
  if (FT_Load_Glyph(face, key.Index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING)) return {};
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};

  FT_Outline& shape = face->glyph->outline;
  if (key.Italic) {
    const FT_Matrix slant{0x10000, 0x3600, 0, 0x10000};
    FT_Outline_Transform(&shape, &slant);
  }
  FT_Outline_Translate(&shape, key.Phase * 16, 0);

  const FT_Pos rim = key.Dilation;  // width on each side, in 64ths of a pixel like all lengths here
  FT_BBox box;
  FT_Outline_Get_CBox(&shape, &box);
  GlyphBitmap result;
  if (box.xMin >= box.xMax || box.yMin >= box.yMax) return {};
  result.Left = int((box.xMin - rim) >> 6) - 1;
  result.Bottom = int((box.yMin - rim) >> 6) - 1;
  result.Width = std::min(int((box.xMax + rim + 63) >> 6) + 1 - result.Left, limit);
  result.Height = std::min(int((box.yMax + rim + 63) >> 6) + 1 - result.Bottom, limit);
  result.Coverage.assign(size_t(result.Width) * size_t(result.Height), 0);
  Fill(library, shape, result);
  constexpr float AT_ONCE = 4;  // pixels; the work grows with the square
  for (float left = float(rim) / 64; left > 0; left -= AT_ONCE) Widen(result, std::min(left, AT_ONCE));
  return result;
}

}  // namespace Engine
