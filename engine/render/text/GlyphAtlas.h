#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/render/text/Font.h"

namespace Engine {

/// A glyph as it is drawn: at its exact size in pixels.
struct GlyphKey {
  const FontFace* Face = nullptr;
  unsigned Index = 0;
  uint16_t Size = 0;      // in 64ths of a pixel
  uint16_t Dilation = 0;  // how far its outline is moved out, in 64ths of a pixel
  uint8_t Phase = 0;      // how far it stands right of a whole pixel, in quarters
  bool Slanted = false;
  bool operator==(const GlyphKey&) const = default;
};

/// Where its picture lies, and how it stands to its place on the base of the line.
struct GlyphPicture {
  uint16_t X = 0, Y = 0, Width = 0, Height = 0;  // in its page; 0 wide if nothing is to be seen
  int16_t Left = 0, Bottom = 0;
  uint8_t Page = 0, Band = 0;
};

/// Pictures of glyphs on a few pages, which all texts share. White, so that any colour can be multiplied in.
///
/// Pages consist of bands, and a band holds glyphs of about one size. When all are full, another page is added, up to a
/// limit, or the band that was not used for the longest time is emptied. What was drawn in this frame stays.
class GlyphAtlas {
 public:
  static constexpr int PAGE = 1024, BAND = 256, MAX_PAGES = 16;
  /// One bit for each band.
  using Bands = uint64_t;

  /// The one that all texts use.
  static GlyphAtlas& Shared();

  /// Null if there is no room in this frame.
  const GlyphPicture* Find(const GlyphKey& key);
  /// Keeps them for this frame.
  void Use(Bands bands);
  void NextFrame() { ++_frame, _drawn = 0; }
  /// More glyphs would hold up this frame. Texts that have them in another size show those until the next one.
  bool HasDrawnEnough() const;
  /// Another number after glyphs have gone.
  unsigned Generation() const { return _age; }
  /// Whether these have kept all their glyphs since then.
  bool IsUnchangedSince(Bands bands, unsigned age) const;

  Texture& Page(int page) const { return *_pages[size_t(page)]; }
  size_t Pages() const { return _pages.size(); }

 private:
  struct Band {
    int Rows = 0;  // of cells; 0: empty
    int Filled = 0;
    unsigned Used = 0;   // the frame
    unsigned Since = 0;  // the age at which it was emptied
  };
  struct Hash {
    size_t operator()(const GlyphKey& key) const;
  };
  Band* FindRoom(int rows);

  std::unordered_map<GlyphKey, GlyphPicture, Hash> _glyphs;
  std::vector<Band> _bands;
  std::vector<TextureRef> _pages;
  unsigned _frame = 1, _age = 0;
  int _drawn = 0;  // in this frame; an outline counts as several letters, as long as it takes
};

}  // namespace Engine
