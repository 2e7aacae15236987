#pragma once

namespace Engine {

/// Spaces stay at the end of a line and do not count there.
bool IsSpace(char32_t character);

/// Whether a line may end between two characters. Words of letters stay whole; small kana, closing brackets and
/// punctuation begin no line, opening brackets end none.
bool MayBreak(char32_t before, char32_t after);

}  // namespace Engine
