#pragma once
// Texts are UTF-8. Limits and lengths of the game count UTF-16 units, a few of its rules code points.
// Bytes that are no UTF-8 read as U+FFFD, one for each, so nothing here fails.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

namespace Utf8 {
/// The code point at a place before the end, which moves on behind it.
char32_t Next(std::string_view text, size_t& at);
void Add(std::string& text, char32_t codePoint);
size_t Length(std::string_view text);
/// At most so many code points from the start.
std::string_view Cut(std::string_view text, size_t codePoints);
bool Valid(std::string_view text);
}  // namespace Utf8

namespace Utf16 {
size_t Length(std::string_view text);
/// At most so many units from the start. Never splits a character.
std::string_view Cut(std::string_view text, size_t units);
std::u16string From(std::string_view text);
std::string ToUtf8(std::u16string_view units);
}  // namespace Utf16

namespace Strings {
/// At least one piece; empty ones count.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Pieces between blanks, tabs and line ends. Empty ones do not count.
std::vector<std::string_view> Words(std::string_view text);
std::string_view Trim(std::string_view text);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
/// For messages: on one line, whatever the text holds.
std::string OneLine(std::string_view text);
/// `*` stands for any number of characters. The pattern covers the whole text.
bool Matches(std::string_view text, std::string_view pattern);
}  // namespace Strings

namespace Base64 {
std::string Encode(std::string_view bytes);
/// None if the text is bad. The standard alphabet with its padding, no line ends.
std::optional<std::string> Decode(std::string_view text);
}  // namespace Base64

}  // namespace Engine
