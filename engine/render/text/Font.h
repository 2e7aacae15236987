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

/// A font file that is open. Its measures are parts of the font size.
class FontFace {
 public:
  FT_Face Outlines = nullptr;
  hb_font_t* Shapes = nullptr;
  float Unit = 0;                                 // the one in which the shapes count
  float Ascent = 0, Descent = 0, LineHeight = 0;  // above and below the base of a line, and from line to line

  /// Null if the file is damaged.
  static std::shared_ptr<FontFace> From(Bytes file);
  FontFace() = default;
  FontFace(const FontFace&) = delete;
  ~FontFace();

  /// The glyph of a character, or 0.
  unsigned Find(char32_t character) const;

  /// A character with a glyph that no neighbour changes or moves, as nearly all that players read.
  struct Letter {
    unsigned Index = 0;  // 0: it has to be shaped
    float Advance = 0;
  };
  const Letter& FindLetter(char32_t character) const;

 private:
  static constexpr size_t PAGE = 256;
  using Letters = std::array<Letter, PAGE>;
  const Letters& MakeLetters(size_t page) const;

  Bytes _file;
  bool _steady = false;  // nothing in the file changes or moves glyphs while a line is set from left to right
  mutable std::array<std::unique_ptr<Letters>, 0x10000 / PAGE> _letters;  // as they are asked for
};

/// What texts ask for by name: font files and how they are used. The names stand in the resource "texts/fonts".
struct Font {
  std::string Name;
  std::vector<std::shared_ptr<const FontFace>> Faces;  // the first one that has a character shows it
  std::vector<std::pair<char32_t, char32_t>> Signs;    // characters that stand for others
  bool Strong = false;                                 // all of it is as bold as <b>
  bool Effects = false;  // its material may give it an outline, a shadow and another weight
  float Ascent = 0.88f, Descent = 0.12f, LineHeight = 1.2f;  // as in a face

  /// Never fails: what there is not is replaced by the house font. Fonts stay for the rest of the run.
  static const Font& Named(std::string_view name);
};

}  // namespace Engine
