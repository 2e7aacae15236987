#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/render/text/Font.h"

namespace Engine {

/// Key of a rasterised glyph.
struct GlyphKey {
  const FontFace* Face = nullptr;
  unsigned Index = 0;
  uint16_t Size = 0;      // in 64ths of a pixel
  uint16_t Dilation = 0;  // how far the outline is moved outwards, in 64ths of a pixel
  uint8_t Phase = 0;      // horizontal offset from a whole pixel, in quarters
  bool Italic = false;
  bool operator==(const GlyphKey&) const = default;
};

/// Position of a rasterised glyph in the atlas, and its offset from the pen position on the baseline.
struct GlyphPicture {
  uint16_t X = 0, Y = 0, Width = 0, Height = 0;  // position on the atlas page; Width is 0 for blank glyphs
  int16_t Left = 0, Bottom = 0;
  uint8_t Page = 0, Band = 0;
};

/// Pages of rasterised glyphs that all texts share. Glyphs are white, so that they can be drawn in any colour.
///
/// Pages consist of bands, each for glyphs of similar size. If all bands are full, a page is added, or the least
/// recently used band is emptied. Glyphs that were drawn in the current frame are never evicted.
class GlyphAtlas {
 public:
  static constexpr int PAGE = 1024, BAND = 256, MAX_PAGES = 16;
  /// One bit for each band.
  using Bands = uint64_t;

  /// Returns the atlas that all texts use.
  static GlyphAtlas& Shared();

  /// Returns the glyph, after rasterising it if necessary. Returns null if there is no space in this frame.
  const GlyphPicture* Find(const GlyphKey& key);
  /// Keeps these bands from being emptied in this frame.
  void MarkUsed(Bands bands);
  void NextFrame() { ++_frame, _drawn = 0; }
  /// Returns whether rasterising more glyphs would delay this frame. Texts that already have their glyphs in a similar
  /// size draw those until the next frame.
  bool IsBudgetSpent() const;
  /// Returns a number that rises whenever glyphs are evicted.
  unsigned Generation() const { return _age; }
  /// Returns whether no glyph was evicted from these bands since Generation() returned `age`.
  bool IsUnchangedSince(Bands bands, unsigned age) const;

  Texture& Page(int page) const { return *_pages[size_t(page)]; }
  size_t Pages() const { return _pages.size(); }

 private:
  struct Band {
    int Rows = 0;  // number of rows of glyphs; 0: the band is empty
    int Filled = 0;
    unsigned Used = 0;   // number of the last frame that used the band
    unsigned Since = 0;  // Generation() when the band was last emptied
  };
  struct Hash {
    size_t operator()(const GlyphKey& key) const;
  };
  Band* FindRoom(int rows);

  std::unordered_map<GlyphKey, GlyphPicture, Hash> _glyphs;
  std::vector<Band> _bands;
  std::vector<TextureRef> _pages;
  unsigned _frame = 1, _age = 0;
  int _drawn = 0;  // glyphs rasterised in this frame; one with an outline counts as four, since it takes as long
};

}  // namespace Engine
