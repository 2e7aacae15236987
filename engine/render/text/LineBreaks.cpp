#include "engine/render/text/LineBreaks.h"

#include <array>
#include <string_view>

namespace Engine {
namespace {

/// One bit for each character up to U+FFFF.
struct CharacterSet {
  std::array<uint64_t, 1024> bits{};
  constexpr explicit CharacterSet(std::u32string_view characters) {
    for (const char32_t c : characters) bits[c / 64] |= uint64_t(1) << c % 64;
  }
  bool Has(char32_t c) const { return c < 0x10000 && (bits[c / 64] >> c % 64 & 1); }
};

constexpr CharacterSet BEGIN_NO_LINE(
    U"!%),.:;?]}¢°·»’”…‥‰′″℃"
    U"、。々〉》」』】〕〗〙〛〜〟ぁぃぅぇぉっゃゅょゎゕゖ゛゜ゝゞ゠ァィゥェォッャュョヮヵヶ・ーヽヾ"
    U"ㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿ！％），．：；？］｝～｠｡｣､･ｧｨｩｪｫｬｭｮｯｰﾞﾟ￠");
constexpr CharacterSet END_NO_LINE(U"#$([{£¥«‘“〈《「『【〔〖〘〚〝＃＄（［｛｟｢￡￥");

/// Of a script that parts words by spaces.
bool IsLetter(char32_t c) { return c < 0x1100 && c != '\n'; }

}  // namespace

bool IsSpace(char32_t c) { return c == ' ' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007); }

bool MayBreak(char32_t before, char32_t after) {
  if (IsSpace(after)) return false;
  if (IsSpace(before)) return true;
  if (IsLetter(before) && IsLetter(after)) return false;
  if (before == after && (before == U'―' || before == U'—')) return false;
  return !BEGIN_NO_LINE.Has(after) && !END_NO_LINE.Has(before);
}

}  // namespace Engine
