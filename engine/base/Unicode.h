#pragma once
// Where a text may be parted, in any language.
#include <string_view>
#include <utility>
#include <vector>

namespace Engine::Unicode {

/// The start of the next sign behind a place, or of the one before it. A sign is what people see as one: a letter with
/// its accents, or a family that is written with seven characters.
size_t NextGrapheme(std::string_view text, size_t place);
size_t PreviousGrapheme(std::string_view text, size_t place);
/// So many signs stand there.
size_t GraphemeCount(std::string_view text);
/// Whether nobody would see any of them, like full-width spaces.
bool IsBlank(std::string_view text);
/// From where to where the word at a place goes.
std::pair<size_t, size_t> WordAt(std::string_view text, size_t place);
/// For each character, whether a line may begin with it.
std::vector<bool> LineStarts(std::u32string_view text);

}  // namespace Engine::Unicode
