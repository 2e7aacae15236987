#include "engine/base/Unicode.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>

#include <memory>
#include <stdexcept>

#include "engine/base/Strings.h"

namespace Engine::Unicode {
namespace {

/// Break iterator over one text. Each thread reuses one ICU iterator per kind, since creating them is slow.
class TextIterator {
 public:
  TextIterator(UBreakIteratorType kind, std::string_view text) : _iterator(Iterator(kind)) {
    UErrorCode error = U_ZERO_ERROR;
    UText words = UTEXT_INITIALIZER;
    utext_openUTF8(&words, text.data() ? text.data() : "", int64_t(text.size()), &error);
    ubrk_setUText(_iterator, &words, &error);  // copies the UText, but not the bytes of the text
    utext_close(&words);
  }
  operator UBreakIterator*() const { return _iterator; }

  static UBreakIterator* Iterator(UBreakIteratorType kind) {
    struct Close {
      void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
    };
    static thread_local std::unique_ptr<UBreakIterator, Close> iterators[UBRK_LINE + 1];
    auto& iterator = iterators[kind];
    if (!iterator) {
      UErrorCode error = U_ZERO_ERROR;
      iterator.reset(ubrk_open(kind, "ja@lb=strict", nullptr, 0, &error));
      if (!iterator || U_FAILURE(error)) throw std::runtime_error("ICU can't load its break rules");
    }
    return iterator.get();
  }

 private:
  UBreakIterator* const _iterator;
};

}  // namespace

size_t NextGrapheme(std::string_view text, size_t position) {
  if (position >= text.size()) return text.size();
  const int32_t next = ubrk_following(TextIterator(UBRK_CHARACTER, text), int32_t(position));
  return next == UBRK_DONE ? text.size() : size_t(next);
}

size_t PreviousGrapheme(std::string_view text, size_t position) {
  const int32_t before = ubrk_preceding(TextIterator(UBRK_CHARACTER, text), int32_t(std::min(position, text.size())));
  return before == UBRK_DONE ? 0 : size_t(before);
}

size_t GraphemeCount(std::string_view text) {
  const TextIterator iterator(UBRK_CHARACTER, text);
  size_t count = 0;
  while (ubrk_next(iterator) != UBRK_DONE) ++count;
  return count;
}

bool IsBlank(std::string_view text) {
  constexpr UChar32 EMPTY_BRAILLE = 0x2800;
  for (size_t at = 0; at < text.size();) {
    const auto c = UChar32(Utf8::Next(text, at));
    const bool isMark = U_GET_GC_MASK(c) & U_GC_M_MASK;  // a combining mark is invisible without a letter
    const bool isHidden = c == EMPTY_BRAILLE || u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    if (u_isgraph(c) && !isMark && !isHidden) return false;
  }
  return true;
}

std::pair<size_t, size_t> WordAt(std::string_view text, size_t position) {
  if (text.empty()) return {0, 0};
  const TextIterator iterator(UBRK_WORD, text);
  const int32_t at = int32_t(std::min(position, text.size() - 1)), end = ubrk_following(iterator, at),
                start = ubrk_previous(iterator);
  return {size_t(std::max(start, 0)), end == UBRK_DONE ? text.size() : size_t(end)};
}

std::vector<bool> LineStarts(std::u32string_view text) {
  std::u16string units;
  std::vector<uint32_t> indices;  // index of the character that each unit belongs to
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    // ICU breaks lines differently at these full-width characters than at their normal forms. So numbers of full-width
    // digits stay together, and no line begins with a wave dash.
    if (c >= U'０' && c <= U'９') c -= U'０' - U'0';
    if (c == U'～') c = U'〜';
    if (c > 0xFFFF) {
      units += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 | (c & 0x3FF))};
      indices.push_back(uint32_t(i));
    } else {
      units += char16_t(c);
    }
    indices.push_back(uint32_t(i));
  }
  std::vector<bool> starts(text.size());
  UErrorCode error = U_ZERO_ERROR;
  UBreakIterator* const lines = TextIterator::Iterator(UBRK_LINE);
  ubrk_setText(lines, units.data(), int32_t(units.size()), &error);
  for (int32_t at; (at = ubrk_next(lines)) != UBRK_DONE && size_t(at) < indices.size();)
    starts[indices[size_t(at)]] = true;
  return starts;
}

}  // namespace Engine::Unicode
