#pragma once
#include <optional>

#include "engine/render/text/Font.h"
#include "engine/render/text/Markup.h"

namespace Engine {

/// Alignment of a text in its rectangle.
enum class TextAnchor { UpperLeft, Upper, UpperRight, Left, Middle, Right, LowerLeft, Lower, LowerRight };
constexpr auto EnumNames(TextAnchor) {
  return std::to_array<std::string_view>(
      {"upperLeft", "upper", "upperRight", "left", "middle", "right", "lowerLeft", "lower", "lowerRight"});
}

/// Size, spacing and alignment of a text.
struct TextFormat {
  float FontSize = 14;
  TextAnchor Align = TextAnchor::UpperLeft;
  float LineSpacing = 1;       // factor for the line height of the font
  float CharacterSpacing = 0;  // additional space between characters, in hundredths of the font size
  bool Wrap = true;            // breaks lines at the width of the rectangle
  // Shrinks the text if it doesn't fit; if it then still doesn't, cuts it and ends with an ellipsis.
  bool BestFit = false;
  bool operator==(const TextFormat&) const = default;
};

/// Glyphs and lines of a text. Characters are turned into glyphs only once; another size or width only moves these.
/// Results are kept until others are asked for.
class TextLayout {
 public:
  struct Glyph {
    char32_t Character;       // 0: the glyph belongs to the same character as the one before it
    unsigned CharacterIndex;  // index of the character in the text without tags
    unsigned Index;           // index of the glyph in its face
    unsigned short Face, Style;
    float Advance, X, Y;  // in fractions of the glyph's size
  };
  struct Line {
    size_t First, Last;  // range of glyphs, without `Last`
    float Width;         // without spaces at the end
    float Largest;       // largest font size in the line
    Vec2 Start;          // start of the baseline, from the upper left corner of the rectangle
  };

  void Set(std::string_view text, const Font& font, bool markup);

  /// Returns the width without line breaks, and the height with line breaks at `width`.
  Vec2 PreferredSize(const TextFormat& format, float width) const;
  /// Returns the lines, placed in a rectangle of this size.
  const std::vector<Line>& Arrange(const TextFormat& format, Vec2 size) const;
  /// Returns the factor by which the text was shrunk to fit when it was last arranged.
  float FitScale() const { return _fitScale; }

  /// Position of an input field's caret: its lower end on the baseline, and the font size there.
  struct Caret {
    Vec2 Base;
    float Size;
  };
  Caret CaretAt(const TextFormat& format, Vec2 size, size_t character) const;
  /// Returns the rectangles behind the characters from `first` to `last`, one for each line, relative to the upper left
  /// corner of the text's rectangle.
  std::vector<Box> SelectionBoxes(const TextFormat& format, Vec2 size, size_t first, size_t last) const;
  /// Returns the index of the character in front of which a caret at this point stands.
  size_t CharacterAt(const TextFormat& format, Vec2 size, Vec2 point) const;

  const Font& GetFont() const { return *_font; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const TextStyle& Style(size_t style) const { return _styles[style]; }
  const TextStyle& StyleOf(const Glyph& glyph) const { return _styles[glyph.Style]; }
  float SizeOf(const Glyph& glyph, const TextFormat& format) const {
    const float own = StyleOf(glyph).Size;
    return (own > 0 ? own : format.FontSize) * _fitScale;
  }
  /// Returns the distance from this glyph to the next one.
  float Step(const Glyph& glyph, const TextFormat& format) const {
    const float spacing = glyph.Character ? format.CharacterSpacing / 100 : 0;
    return (glyph.Advance + spacing) * SizeOf(glyph, format);
  }

 private:
  /// Sets the glyphs without shaping, which is faster. Returns false if a character's glyph depends on its neighbours.
  bool SetWithoutShaping(const StyledText& text);
  /// Adds the glyphs of these characters. Returns false if the face lacks any of them.
  bool Shape(const StyledText& text, size_t first, size_t last, size_t face);
  /// Breaks the text into lines, at `width` if the format says so. Returns false if a word had to be divided.
  bool Break(const TextFormat& format, float width) const;
  size_t LineStartBefore(size_t first, size_t glyph) const;
  Line Measure(const TextFormat& format, size_t first, size_t last) const;
  Vec2 Size(const TextFormat& format) const;
  size_t StartOf(const Line& line) const;
  void Fit(const TextFormat& format, Vec2 size) const;
  /// Removes the part of the text that doesn't fit.
  void Truncate(const TextFormat& format, Vec2 size) const;
  void TruncateLine(Line& line, const TextFormat& format, float width) const;
  void RestoreGlyphs() const;

  const Font* _font = nullptr;
  mutable std::vector<Glyph> _glyphs;
  std::vector<TextStyle> _styles;
  mutable std::vector<bool>
      _lineStarts;  // for each character, whether a line may start with it; empty until first needed
  mutable std::vector<std::pair<size_t, Glyph>> _truncated;  // glyphs that an ellipsis replaces, with their indices

  // Kept results, and the arguments that they belong to.
  struct Arguments {
    TextFormat Format;
    Vec2 Size;
    bool operator==(const Arguments&) const = default;
  };
  mutable std::optional<Arguments> _measured, _arranged;
  mutable Vec2 _preferred;
  mutable std::vector<Line> _lines;
  mutable float _fitScale = 1;
};

}  // namespace Engine
