#pragma once
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

struct BbsUserData;

/// Formats texts, dates and names for the board.
class BbsText {
 public:
  /// Replaces HTML entities such as "&amp;" by their characters.
  static std::string DecodeHtml(std::string_view text);
  /// Decodes a player's text and escapes our own markup in it, so that it is shown literally.
  static std::string ToPlainMarkup(std::string_view text);
  /// Returns the date and time in Japan, like "2021/04/05  09:07".
  static std::string FormatDate(int64_t milliseconds);
  /// Returns a post's number and its writer's name.
  static std::string FormatName(int32_t screenId, std::string_view name);
};

}  // namespace Halvo
