#pragma once
#include <optional>

#include "engine/render/text/Font.h"
#include "engine/render/text/Markup.h"

namespace Engine {

/// Where a text stands in its rectangle.
enum class TextAnchor { UpperLeft, Upper, UpperRight, Left, Middle, Right, LowerLeft, Lower, LowerRight };
constexpr auto EnumNames(TextAnchor) {
  return std::to_array<std::string_view>(
      {"upperLeft", "upper", "upperRight", "left", "middle", "right", "lowerLeft", "lower", "lowerRight"});
}

/// How a text is set.
struct TextFormat {
  float FontSize = 14;
  TextAnchor Align = TextAnchor::UpperLeft;
  float LineSpacing = 1;       // times the distance that the font wants
  float CharacterSpacing = 0;  // between characters, in hundredths of the font size
  bool Wrap = true;            // at the width of its rectangle
  bool BestFit = false;        // takes a smaller size if it does not fit otherwise; what then is too much ends in dots
  bool operator==(const TextFormat&) const = default;
};

/// The glyphs of a text and their lines. Characters become glyphs once for each text; size, width and place only move
/// them. What was worked out is kept until something else is asked for.
class TextLayout {
 public:
  struct Glyph {
    char32_t Character;       // 0: belongs to the one before it
    unsigned CharacterIndex;  // of that character in the text as it is read
    unsigned Index;           // in its face
    unsigned short Face, Style;
    float Advance, X, Y;  // in parts of its size
  };
  struct Line {
    size_t First, Last;  // glyphs, the last one not included
    float Width;         // without spaces at its end
    float Largest;       // size in it
    Vec2 Start;          // on its base, from the upper left corner of the rectangle
  };

  void Set(std::string_view text, const Font& font, bool markup);

  /// As wide as it is without wrapping, as high as it is when wrapped to this width.
  Vec2 PreferredSize(const TextFormat& format, float width) const;
  /// Places the lines in a rectangle.
  const std::vector<Line>& Arrange(const TextFormat& format, Vec2 size) const;
  /// What the text's sizes are multiplied with since it was last arranged. Below 1 where it would not fit.
  float Shrunk() const { return _shrunk; }

  /// For those who write: where a caret stands before a character, on the base of its line.
  struct Caret {
    Vec2 Base;
    float Size;
  };
  Caret CaretAt(const TextFormat& format, Vec2 size, size_t character) const;
  /// What these characters cover, line by line, from the upper left corner of the rectangle.
  std::vector<Box> SelectionBoxes(const TextFormat& format, Vec2 size, size_t first, size_t last) const;
  /// The character that a caret at this point stands before.
  size_t CharacterAt(const TextFormat& format, Vec2 size, Vec2 point) const;

  const Font& GetFont() const { return *_font; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const TextStyle& Style(size_t style) const { return _styles[style]; }
  const TextStyle& StyleOf(const Glyph& glyph) const { return _styles[glyph.Style]; }
  float SizeOf(const Glyph& glyph, const TextFormat& format) const {
    const float own = StyleOf(glyph).Size;
    return (own > 0 ? own : format.FontSize) * _shrunk;
  }
  /// From a glyph to the next one.
  float Step(const Glyph& glyph, const TextFormat& format) const {
    const float spacing = glyph.Character ? format.CharacterSpacing / 100 : 0;
    return (glyph.Advance + spacing) * SizeOf(glyph, format);
  }

 private:
  /// The quick way, for texts of letters that no neighbour changes. False if it holds others.
  bool SetLetters(const StyledText& text);
  /// Adds the glyphs of these characters. False if the face lacks some.
  bool Shape(const StyledText& text, size_t first, size_t last, size_t face);
  /// Breaks it into lines; the width counts only if they are wrapped. Gives whether all words stayed whole.
  bool Break(const TextFormat& format, float width) const;
  size_t LineStartBefore(size_t first, size_t glyph) const;
  Line Measure(const TextFormat& format, size_t first, size_t last) const;
  Vec2 Size(const TextFormat& format) const;
  size_t StartOf(const Line& line) const;
  void Fit(const TextFormat& format, Vec2 size) const;
  /// Takes away what does not fit.
  void Cut(const TextFormat& format, Vec2 size) const;
  void CutLine(Line& line, const TextFormat& format, float width) const;
  void Mend() const;

  const Font* _font = nullptr;
  mutable std::vector<Glyph> _glyphs;
  std::vector<TextStyle> _styles;
  mutable std::vector<bool> _starts;                       // of lines, by character; empty until somebody asks
  mutable std::vector<std::pair<size_t, Glyph>> _covered;  // by dots, while the text is cut

  // Answers, and what they were given for.
  struct Question {
    TextFormat Format;
    Vec2 Size;
    bool operator==(const Question&) const = default;
  };
  mutable std::optional<Question> _measured, _arranged;
  mutable Vec2 _preferred;
  mutable std::vector<Line> _lines;
  mutable float _shrunk = 1;
};

}  // namespace Engine
