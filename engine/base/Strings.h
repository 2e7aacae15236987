#pragma once
// Functions for UTF-8 texts. The game limits lengths in UTF-16 units, in a few places in code points. Each invalid byte
// counts as U+FFFD, so no function here fails.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

namespace Utf8 {
/// Returns the code point at byte `at`, which must lie before the end, and advances `at` behind it.
char32_t Next(std::string_view text, size_t& at);
void Add(std::string& text, char32_t codePoint);
size_t Length(std::string_view text);
/// Returns the first `codePoints` code points.
std::string_view Cut(std::string_view text, size_t codePoints);
bool Valid(std::string_view text);
}  // namespace Utf8

namespace Utf16 {
size_t Length(std::string_view text);
/// Returns at most the first `units` UTF-16 units. Never splits a surrogate pair.
std::string_view Cut(std::string_view text, size_t units);
std::u16string From(std::string_view text);
std::string ToUtf8(std::u16string_view units);
}  // namespace Utf16

namespace Strings {
/// Returns at least one piece. Pieces may be empty.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Splits at whitespace. Never returns empty pieces.
std::vector<std::string_view> Words(std::string_view text);
std::string_view Trim(std::string_view text);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
/// Escapes line breaks and control characters, for log messages.
std::string OneLine(std::string_view text);
/// Returns whether the pattern matches the whole text. `*` matches any number of characters.
bool Matches(std::string_view text, std::string_view pattern);
}  // namespace Strings

namespace Base64 {
std::string Encode(std::string_view bytes);
/// Returns null if the text isn't valid Base64 with padding.
std::optional<std::string> Decode(std::string_view text);
}  // namespace Base64

}  // namespace Engine
