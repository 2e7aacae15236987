#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Values.h"

typedef struct FT_FaceRec_* FT_Face;
struct hb_font_t;

namespace Engine {

/// An open font file. All lengths are fractions of the font size.
class FontFace {
 public:
  FT_Face FreeTypeFace = nullptr;
  hb_font_t* HarfBuzzFont = nullptr;
  float HarfBuzzScale = 0;                        // converts HarfBuzz's units to fractions of the font size
  float Ascent = 0, Descent = 0, LineHeight = 0;  // above and below the baseline, and from line to line

  /// Returns null if the file is damaged.
  static std::shared_ptr<FontFace> From(Bytes file);
  FontFace() = default;
  FontFace(const FontFace&) = delete;
  ~FontFace();

  /// Returns the character's glyph index, or 0.
  unsigned Find(char32_t character) const;

  /// Glyph that doesn't depend on the characters beside it. That holds for nearly all text in this game.
  struct SimpleGlyph {
    unsigned Index = 0;  // 0: the character has to be shaped together with its neighbours
    float Advance = 0;
  };
  const SimpleGlyph& FindSimpleGlyph(char32_t character) const;

 private:
  static constexpr size_t PAGE = 256;
  using SimpleGlyphPage = std::array<SimpleGlyph, PAGE>;
  const SimpleGlyphPage& MakeSimpleGlyphs(size_t page) const;

  Bytes _file;
  bool _needsNoShaping = false;  // no rule of the font changes or moves glyphs in horizontal text
  mutable std::array<std::unique_ptr<SimpleGlyphPage>, 0x10000 / PAGE> _simpleGlyphs;  // filled when first needed
};

/// A font by name: its files and how they are used. The resource "texts/fonts" defines the names.
struct Font {
  std::string Name;
  std::vector<std::shared_ptr<const FontFace>> Faces;       // a character is shown by the first face that has it
  std::vector<std::pair<char32_t, char32_t>> Replacements;  // characters that are replaced by others
  bool Bold = false;                                        // all text is as bold as with <b>
  bool Effects = false;                                     // whether materials can add an outline, a shadow and weight
  float Ascent = 0.88f, Descent = 0.12f, LineHeight = 1.2f;  // as in FontFace

  /// Returns the font of this name, or the default font if it can't be loaded. Fonts are never unloaded.
  static const Font& Named(std::string_view name);
};

}  // namespace Engine
