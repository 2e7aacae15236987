#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace Engine {

/// Style that markup has set.
struct TextStyle {
  float Size = 0;  // 0: the size of the whole text
  bool Bold = false, Italic = false;
  bool Tinted = false;  // false: the letters have the colour of the whole text
  Colour Tint;
  bool operator==(const TextStyle&) const = default;
};

/// A text without its tags, and the styles that they have set.
struct StyledText {
  struct Run {
    size_t Start;
    unsigned Style;
  };
  std::u32string Characters;      // lines end with '\n'; there are no other control characters
  std::vector<TextStyle> Styles;  // the first one is the default
  std::vector<Run> Runs;          // where the style changes; the first one starts at 0
};

/// Reads <color=#RRGGBB>, <color=#RRGGBBAA>, <size=n>, <b>, <i>, their end tags and <br>. Everything else stays as
/// text. A tag without an end tag applies to the rest of the text.
void ReadMarkup(std::string_view text, bool tags, StyledText& result);

/// Returns the text so that its tags are shown instead of applied. For what players have typed.
std::string EscapeMarkup(std::string_view text);

}  // namespace Engine
