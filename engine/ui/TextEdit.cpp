#include "engine/ui/TextEdit.h"

#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"

namespace Engine {

void TextEdit::SetText(std::string_view text) {
  _text.clear();
  _caret = _anchor = 0;
  Insert(text);
}

std::string_view TextEdit::Selected() const {
  const auto [from, to] = std::minmax(_caret, _anchor);
  return std::string_view(_text).substr(from, to - from);
}

bool TextEdit::Insert(std::string_view typed) {
  std::string fit;
  for (size_t at = 0; at < typed.size();) {
    const char32_t c = Utf8::Next(typed, at);
    if (c >= ' ' ? c != 0x7F : c == '\n' && Multiline) Utf8::Add(fit, c);
  }
  if (MaxLength > 0) {
    const size_t kept = Utf16::Length(_text) - Utf16::Length(Selected());
    const size_t room = Utf16::Cut(fit, size_t(MaxLength) > kept ? size_t(MaxLength) - kept : 0).size();
    if (room < fit.size())
      fit.resize(Unicode::PreviousGrapheme(fit, Unicode::NextGrapheme(fit, room)));  // doesn't cut a character in half
  }
  return Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), fit);
}

bool TextEdit::Erase(int way) {
  const size_t other = _caret == _anchor ? Beside(_caret, way) : _anchor;
  return Replace(std::min(_caret, other), std::max(_caret, other), {});
}

bool TextEdit::Replace(size_t from, size_t to, std::string_view by) {
  if (from == to && by.empty()) return false;
  _text.replace(from, to - from, by);
  _caret = _anchor = from + by.size();
  return true;
}

size_t TextEdit::Beside(size_t place, int way) const {
  return way > 0 ? Unicode::NextGrapheme(_text, place) : Unicode::PreviousGrapheme(_text, place);
}

void TextEdit::SetCaret(size_t place, bool select) {
  _caret = std::min(place, _text.size());
  if (!select) _anchor = _caret;
}

void TextEdit::MoveCaret(int way, bool select) {
  if (select || _caret == _anchor) SetCaret(Beside(_caret, way), select);
  else SetCaret(way > 0 ? std::max(_caret, _anchor) : std::min(_caret, _anchor));
}

void TextEdit::SelectWord() { std::tie(_anchor, _caret) = Unicode::WordAt(_text, _caret); }

void TextEdit::SelectAll() {
  _anchor = 0;
  _caret = _text.size();
}

}  // namespace Engine
