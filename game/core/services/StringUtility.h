#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Format.h"
#include "game/core/Halvo.h"

namespace Halvo {

enum class YRColor : uint32_t;

/// Converts values to text for messages and logs, for example to "True", "3" or "0.5". Null and unset values become an
/// empty string.
inline std::string TextOf(std::string_view value) { return std::string(value); }
inline std::string TextOf(const char* value) { return value ? value : ""; }
inline std::string TextOf(const std::string& value) { return value; }
inline std::string TextOf(std::nullptr_t) { return {}; }
inline std::string TextOf(char value) { return {value}; }
inline std::string TextOf(bool value) { return value ? "True" : "False"; }
template <std::integral T> std::string TextOf(T value) { return std::to_string(value); }
template <std::floating_point T> std::string TextOf(T value) { return Format::Shortest(value); }
template <class T> std::string TextOf(const std::optional<T>& value) { return value ? TextOf(*value) : ""; }

class StringUtility {
 public:
  template <class... A> static std::string join(const A&... parts) { return (std::string() + ... + TextOf(parts)); }

  static std::string Digit3Separator(int32_t target) { return Format::N0(target); }
  static std::string Stuff0(int32_t target, int size) { return Format::D(target, size); }

  // Rich-text tags for texts on the screen.
  static std::string ColorTag(YRColor color, std::string_view target);
  static std::string SizeTag(uint32_t size, std::string_view target);
  static std::string BTag(std::string_view target) { return join("<b>", target, "</b>"); }
  static std::string ITag(std::string_view target) { return join("<i>", target, "</i>"); }

  /// Shortens texts of `maxLength` or more UTF-16 units and appends `suffix`. Never splits a character.
  static std::string ApplyEllipsis(std::string_view target, size_t maxLength, std::string_view suffix);
  /// Returns the limit with the suffix if the value is larger, for example "999+".
  static std::string FormatLimitOverValue(int32_t value, int32_t limit, std::string_view suffix);

  /// Encrypts a text for the support desk. Password and salt are settings.
  static std::string Encrypt(std::string_view source);
  /// Returns none if `source` wasn't encrypted with the current password and salt.
  static std::optional<std::string> Decrypt(std::string_view source);
};

}  // namespace Halvo
