#include "engine/base/Strings.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;
constexpr std::string_view WHITESPACE = " \t\r\n\v\f";

size_t UnitsOf(char32_t codePoint) { return codePoint > 0xFFFF ? 2 : 1; }

template <class Measure> size_t Sum(std::string_view text, Measure measure) {
  size_t sum = 0;
  for (size_t at = 0; at < text.size();) sum += measure(Utf8::Next(text, at));
  return sum;
}

template <class Measure> std::string_view CutBy(std::string_view text, size_t limit, Measure measure) {
  if (text.size() <= limit) return text;  // a text never has more UTF-16 units than bytes
  size_t sum = 0;
  for (size_t at = 0; at < text.size();) {
    const size_t start = at;
    sum += measure(Utf8::Next(text, at));
    if (sum > limit) return text.substr(0, start);
  }
  return text;
}

}  // namespace

namespace Utf8 {

char32_t Next(std::string_view text, size_t& at) {
  const auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
  const char32_t first = byte(at++);
  if (first < 0x80) return first;
  const size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return REPLACEMENT;
  char32_t codePoint = first & (0x3F >> more);
  for (size_t i = 0; i < more; ++i) {
    if ((byte(at + i) & 0xC0) != 0x80) return REPLACEMENT;
    codePoint = codePoint << 6 | (byte(at + i) & 0x3F);
  }
  constexpr char32_t MIN[] = {0, 0x80, 0x800, 0x10000};
  const bool surrogate = codePoint >= 0xD800 && codePoint < 0xE000;
  if (codePoint < MIN[more] || codePoint > 0x10FFFF || surrogate) return REPLACEMENT;
  at += more;
  return codePoint;
}

void Add(std::string& text, char32_t c) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  const auto rest = [&](int shift) { add(0x80 | (c >> shift & 0x3F)); };
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = REPLACEMENT;
  if (c < 0x80) return add(c);
  if (c < 0x800) return add(0xC0 | c >> 6), rest(0);
  if (c < 0x10000) return add(0xE0 | c >> 12), rest(6), rest(0);
  add(0xF0 | c >> 18), rest(12), rest(6), rest(0);
}

size_t Length(std::string_view text) {
  return Sum(text, [](char32_t) { return 1; });
}

std::string_view Cut(std::string_view text, size_t codePoints) {
  return CutBy(text, codePoints, [](char32_t) { return 1; });
}

bool Valid(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    const size_t start = at;
    if (Next(text, at) == REPLACEMENT && at - start != 3) return false;  // a real U+FFFD has three bytes
  }
  return true;
}

}  // namespace Utf8

namespace Utf16 {

size_t Length(std::string_view text) { return Sum(text, UnitsOf); }

std::string_view Cut(std::string_view text, size_t units) { return CutBy(text, units, UnitsOf); }

std::u16string From(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (size_t at = 0; at < text.size();) {
    const char32_t c = Utf8::Next(text, at);
    if (c > 0xFFFF) units += {static_cast<char16_t>(0xD7C0 + (c >> 10)), static_cast<char16_t>(0xDC00 | (c & 0x3FF))};
    else units += static_cast<char16_t>(c);
  }
  return units;
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    const bool pair = (units[i] & 0xFC00) == 0xD800 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
    if (pair) Utf8::Add(text, 0x10000 + ((units[i] & 0x3FF) << 10) + (units[i + 1] & 0x3FF)), ++i;
    else Utf8::Add(text, units[i]);
  }
  return text;
}

}  // namespace Utf16

namespace Strings {

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (;;) {
    const size_t end = text.find(separator);
    pieces.push_back(text.substr(0, end));
    if (end == text.npos) return pieces;
    text.remove_prefix(end + 1);
  }
}

std::vector<std::string_view> Words(std::string_view text) {
  std::vector<std::string_view> words;
  for (size_t at = text.find_first_not_of(WHITESPACE); at != text.npos;) {
    const size_t end = std::min(text.find_first_of(WHITESPACE, at), text.size());
    words.push_back(text.substr(at, end - at));
    at = text.find_first_not_of(WHITESPACE, end);
  }
  return words;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view WIDE = "　";  // the full-width space of Japanese keyboards
  for (;;) {
    const size_t size = text.size();
    text.remove_prefix(std::min(text.find_first_not_of(WHITESPACE), size));
    text = text.substr(0, text.find_last_not_of(WHITESPACE) + 1);
    if (text.starts_with(WIDE)) text.remove_prefix(WIDE.size());
    if (text.ends_with(WIDE)) text.remove_suffix(WIDE.size());
    if (text.size() == size) return text;
  }
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (auto& piece : pieces) {
    if (&piece != &pieces.front()) text += separator;
    text += piece;
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string result;
  for (size_t found; !what.empty() && (found = text.find(what)) != text.npos;) {
    result.append(text.substr(0, found)).append(with);
    text.remove_prefix(found + what.size());
  }
  return result.append(text);
}

std::string OneLine(std::string_view text) {
  constexpr char HEX[] = "0123456789abcdef";
  std::string line;
  line.reserve(text.size());
  for (const char c : text) {
    if (c == '\n') line += "\\n";
    else if (static_cast<unsigned char>(c) >= 0x20 && c != 0x7F) line += c;
    else line += {'\\', 'x', HEX[c >> 4 & 15], HEX[c & 15]};
  }
  return line;
}

bool Matches(std::string_view text, std::string_view pattern) {
  size_t t = 0, p = 0, star = pattern.npos, retry = 0;
  while (t < text.size()) {
    if (p < pattern.size() && pattern[p] == '*') star = p++, retry = t;
    else if (p < pattern.size() && pattern[p] == text[t]) ++p, ++t;
    else if (star != pattern.npos) p = star + 1, t = ++retry;  // lets the last star match one more character
    else return false;
  }
  return pattern.find_first_not_of('*', p) == pattern.npos;
}

}  // namespace Strings

namespace Base64 {

constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Encode(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    const auto byte = [&](size_t at) { return at < bytes.size() ? static_cast<unsigned char>(bytes[at]) : 0u; };
    const uint32_t group = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
    for (int shift = 18; shift >= 0; shift -= 6) text += DIGITS[group >> shift & 63];
  }
  const size_t missing = (3 - bytes.size() % 3) % 3;
  std::fill(text.end() - ptrdiff_t(missing), text.end(), '=');
  return text;
}

std::optional<std::string> Decode(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  const size_t missing = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t group = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const size_t digit = i < text.size() - missing ? DIGITS.find(text[i]) : 0;
    if (digit == DIGITS.npos) return {};
    group = group << 6 | uint32_t(digit);
    if (i % 4 == 3) bytes += {char(group >> 16), char(group >> 8), char(group)};
  }
  bytes.erase(bytes.size() - missing);
  return bytes;
}

}  // namespace Base64
}  // namespace Engine
