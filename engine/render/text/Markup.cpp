#include "engine/render/text/Markup.h"

#include <charconv>
#include <optional>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"

namespace Engine {
namespace {

constexpr size_t DEEPEST = 32;
constexpr float MAX_SIZE = 500;
constexpr char32_t JOINER = 0x2060;  // invisible; after a '<' it prevents a tag

struct Tag {
  enum Kind { Tint, Size, Bold, Italic } What;
  Colour Shade;
  float Number = 0;
};

std::optional<Colour> ReadColour(std::string_view digits) {
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (error != std::errc() || end != digits.data() + digits.size()) return {};
  if (digits.size() == 6) return Colour::Rgb(value);
  if (digits.size() == 8) return Colour::Rgb(value >> 8, float(value & 255) / 255);
  return {};
}

std::optional<Tag> ReadOpening(std::string_view tag) {
  if (tag == "b") return Tag{Tag::Bold, {}};
  if (tag == "i") return Tag{Tag::Italic, {}};
  if (tag.starts_with("color=#")) {
    if (const auto colour = ReadColour(tag.substr(7))) return Tag{Tag::Tint, *colour};
  }
  if (tag.starts_with("size=")) {
    const auto size = ParseNumber<float>(tag.substr(5));
    if (size && *size > 0 && *size <= MAX_SIZE) return Tag{Tag::Size, {}, *size};
  }
  return {};
}

std::optional<Tag::Kind> ReadClosing(std::string_view tag) {
  if (tag == "/color") return Tag::Tint;
  if (tag == "/size") return Tag::Size;
  if (tag == "/b") return Tag::Bold;
  if (tag == "/i") return Tag::Italic;
  return {};
}

class Reader {
 public:
  explicit Reader(StyledText& result) : _result(result) {
    result.Characters.clear();
    result.Styles.assign(1, {});
    result.Runs.assign(1, {0, 0});
  }

  /// Applies a tag. Returns false if it isn't valid here.
  bool Take(std::string_view tag) {
    if (tag == "br") return _result.Characters += U'\n', true;
    if (const auto closing = ReadClosing(tag)) {
      const auto same = std::find_if(_open.rbegin(), _open.rend(), [&](auto& open) { return open.What == *closing; });
      if (same == _open.rend()) return false;
      _open.erase(std::next(same).base());
    } else {
      const auto opening = ReadOpening(tag);
      if (!opening || _open.size() == DEEPEST) return false;
      _open.push_back(*opening);
    }
    Switch();
    return true;
  }

 private:
  void Switch() {
    TextStyle style;
    for (auto& tag : _open) {
      if (tag.What == Tag::Tint) style.Tinted = true, style.Tint = tag.Shade;
      if (tag.What == Tag::Size) style.Size = tag.Number;
      if (tag.What == Tag::Bold) style.Bold = true;
      if (tag.What == Tag::Italic) style.Italic = true;
    }
    auto& styles = _result.Styles;
    const auto known = _open.empty() ? styles.begin() : styles.end() - 1;
    if (known->operator==(style)) return Begin(unsigned(known - styles.begin()));
    styles.push_back(style);
    Begin(unsigned(styles.size() - 1));
  }
  void Begin(unsigned style) { _result.Runs.push_back({_result.Characters.size(), style}); }

  StyledText& _result;
  std::vector<Tag> _open;
};

/// Returns the character to show for a control character, or 0 for none.
char32_t Printable(char32_t c) {
  if (c == '\t') return ' ';
  if (c == '\n' || c == '\v' || c == '\f' || c == 0x85 || c == 0x2028 || c == 0x2029) return '\n';
  const bool silent = c < 0x20 || (c >= 0x7F && c < 0xA0) || c == JOINER || c == 0xFEFF;
  return silent ? 0 : c;
}

}  // namespace

void ReadMarkup(std::string_view text, bool tags, StyledText& result) {
  constexpr size_t MAX_TAG_LENGTH = 24;
  Reader reader(result);
  for (size_t at = 0; at < text.size();) {
    if (tags && text[at] == '<') {
      const std::string_view rest = text.substr(at + 1, MAX_TAG_LENGTH);
      const size_t end = rest.find('>');
      if (end != rest.npos && reader.Take(rest.substr(0, end))) {
        at += end + 2;
        continue;
      }
    }
    const char32_t c = Utf8::Next(text, at);
    if (c == '\r') {
      if (at == text.size() || text[at] != '\n') result.Characters += U'\n';
    } else if (const char32_t shown = c >= 0x20 && c < 0x7F ? c : Printable(c)) {
      result.Characters += shown;
    }
  }
}

std::string EscapeMarkup(std::string_view text) {
  std::string joined = "<";
  Utf8::Add(joined, JOINER);
  return Strings::Replace(text, "<", joined);
}

}  // namespace Engine
