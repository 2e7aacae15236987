#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace Engine {

/// What markup asks for.
struct TextStyle {
  float Size = 0;  // 0: the text's own
  bool Strong = false, Slanted = false;
  bool Tinted = false;  // else the text's own colour
  Colour Tint;
  bool operator==(const TextStyle&) const = default;
};

/// A text as it is read: characters without tags, and what they look like.
struct StyledText {
  struct Run {
    size_t Start;
    unsigned Style;
  };
  std::u32string Characters;      // line ends are '\n', other control characters are left away
  std::vector<TextStyle> Styles;  // the first one is the text's own
  std::vector<Run> Runs;          // where another style begins; the first at 0
};

/// Understands <color=#RRGGBB>, <color=#RRGGBBAA>, <size=n>, <b>, <i>, their ends and <br>. All else stays as written.
/// An open tag goes on to the end.
void ReadMarkup(std::string_view text, bool tags, StyledText& result);

/// The text so that it is shown as it stands, whatever tags it holds. For what players typed.
std::string EscapeMarkup(std::string_view text);

}  // namespace Engine
