#pragma once
// Finds characters, words and line breaks in texts of any language.
#include <string_view>
#include <utility>
#include <vector>

namespace Engine::Unicode {

/// Returns the byte where the next or the previous grapheme starts. A grapheme is what readers see as one character,
/// such as a letter with its accents or an emoji of several code points.
size_t NextGrapheme(std::string_view text, size_t position);
size_t PreviousGrapheme(std::string_view text, size_t position);
size_t GraphemeCount(std::string_view text);
/// Returns whether a text has no visible character. Full-width spaces count as invisible.
bool IsBlank(std::string_view text);
/// Returns the first byte of the word at `position`, and the byte behind its end.
std::pair<size_t, size_t> WordAt(std::string_view text, size_t position);
/// Returns for each character whether a line break is allowed before it.
std::vector<bool> LineStarts(std::u32string_view text);

}  // namespace Engine::Unicode
