#pragma once
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

struct BbsUserData;

/// How the board writes things.
class BbsText {
 public:
  /// "&amp;" and its like become the signs that they stand for.
  static std::string DecodeHtml(std::string_view text);
  /// What a player wrote, so that it shows as it stands, whatever marks it holds.
  static std::string ToPlainMarkup(std::string_view text);
  /// "2021/04/05  09:07", in Japan.
  static std::string FormatDate(int64_t milliseconds);
  /// Number and name.
  static std::string FormatName(int32_t screenId, std::string_view name);
};

}  // namespace Halvo
