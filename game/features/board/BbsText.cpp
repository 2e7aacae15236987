#include "game/features/board/BbsText.h"

#include <charconv>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/render/text/Markup.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {
namespace {

/// Returns the character of an HTML entity such as "amp" or "#x41", or 0 if it is unknown.
char32_t CharacterOfEntity(std::string_view name) {
  static constexpr std::pair<std::string_view, char32_t> NAMES[]{{"amp", '&'},  {"lt", '<'},    {"gt", '>'},
                                                                 {"quot", '"'}, {"apos", '\''}, {"nbsp", 0xA0}};
  for (auto& [known, sign] : NAMES) {
    if (name == known) return sign;
  }
  if (!name.starts_with('#')) return 0;
  const bool isHex = name.size() > 1 && (name[1] == 'x' || name[1] == 'X');
  name.remove_prefix(isHex ? 2 : 1);
  uint32_t sign = 0;
  const auto [end, fault] = std::from_chars(name.data(), name.data() + name.size(), sign, isHex ? 16 : 10);
  const bool isCharacter = sign < 0xD800 || (sign > 0xDFFF && sign < 0x110000);
  return fault == std::errc() && end == name.data() + name.size() && isCharacter ? sign : 0;
}

}  // namespace

std::string BbsText::DecodeHtml(std::string_view text) {
  constexpr size_t MAX_LENGTH = 10;
  std::string result;
  for (size_t at = 0; at < text.size();) {
    const size_t end = text[at] == '&' ? text.substr(0, at + MAX_LENGTH).find(';', at) : std::string_view::npos;
    const char32_t sign = end == std::string_view::npos ? 0 : CharacterOfEntity(text.substr(at + 1, end - at - 1));
    if (sign) Utf8::Add(result, sign);
    else result += text[at];
    at = sign ? end + 1 : at + 1;
  }
  return result;
}

std::string BbsText::ToPlainMarkup(std::string_view text) { return EscapeMarkup(DecodeHtml(text)); }

std::string BbsText::FormatDate(int64_t milliseconds) {
  const Time::Parts time = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(milliseconds));
  const auto two = [](int value) { return Format::D2(value); };
  return StringUtility::join(time.Year, "/", two(time.Month), "/", two(time.Day), "  ", two(time.Hour), ":",
                             two(time.Minute));
}

std::string BbsText::FormatName(int32_t screenId, std::string_view name) {
  return StringUtility::join("<color=#BBD6D2>", Format::D(screenId, 4), "</color>：", EscapeMarkup(name), "さん");
}

}  // namespace Halvo
