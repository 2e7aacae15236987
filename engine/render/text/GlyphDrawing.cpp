#include "engine/render/text/GlyphDrawing.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace Engine {
namespace {

struct GlyphEnd {
  void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};
using GlyphOwner = std::unique_ptr<FT_GlyphRec_, GlyphEnd>;

FT_Outline& OutlineOf(const GlyphOwner& glyph) { return reinterpret_cast<FT_OutlineGlyph>(glyph.get())->outline; }

FT_Stroker Stroker(FT_Library library, int radius) {
  static const FT_Stroker stroker = [&] {
    FT_Stroker made;
    if (FT_Stroker_New(library, &made)) throw std::bad_alloc();
    return made;
  }();
  FT_Stroker_Set(stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  return stroker;
}

/// Adds the pixels that an outline covers.
void Fill(FT_Library library, FT_Outline& outline, GlyphBitmap& result) {
  static std::vector<uint8_t> cover;
  cover.assign(result.Coverage.size(), 0);
  FT_Bitmap bitmap{};
  bitmap.width = unsigned(result.Width);
  bitmap.rows = unsigned(result.Height);
  bitmap.pitch = -result.Width;  // the bottom row comes first
  bitmap.buffer = cover.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  FT_Outline_Translate(&outline, -result.Left * 64, -result.Bottom * 64);
  if (FT_Outline_Get_Bitmap(library, &outline, &bitmap)) return;
  std::ranges::transform(result.Coverage, cover, result.Coverage.begin(),
                         [](uint8_t a, uint8_t b) { return std::max(a, b); });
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

  GlyphOwner rim;
  if (key.Dilation) {
    FT_Glyph glyph;
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (FT_Glyph_Stroke(&glyph, Stroker(library, key.Dilation), true)) return FT_Done_Glyph(glyph), GlyphBitmap();
    rim.reset(glyph);
  }

  FT_BBox box;
  FT_Outline_Get_CBox(rim ? &OutlineOf(rim) : &shape, &box);
  GlyphBitmap result;
  if (box.xMin >= box.xMax || box.yMin >= box.yMax) return {};
  result.Left = int(box.xMin >> 6) - 1;
  result.Bottom = int(box.yMin >> 6) - 1;
  result.Width = std::min(int((box.xMax + 63) >> 6) + 1 - result.Left, limit);
  result.Height = std::min(int((box.yMax + 63) >> 6) + 1 - result.Bottom, limit);
  result.Coverage.assign(size_t(result.Width) * size_t(result.Height), 0);
  Fill(library, shape, result);
  if (rim) Fill(library, OutlineOf(rim), result);
  return result;
}

}  // namespace Engine
