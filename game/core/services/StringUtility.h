#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Format.h"
#include "game/core/Halvo.h"

namespace Halvo {

enum class YRColor : uint32_t;

/// How values read in joined texts and log lines: "True", 3, 0.5; what is absent reads as nothing.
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

  // Marks for texts that the screen shows.
  static std::string ColorTag(YRColor color, std::string_view target);
  static std::string SizeTag(uint32_t size, std::string_view target);
  static std::string BTag(std::string_view target) { return join("<b>", target, "</b>"); }
  static std::string ITag(std::string_view target) { return join("<i>", target, "</i>"); }

  /// Shortens texts that are as long as the limit or longer. Lengths count UTF-16 units; no character is split.
  static std::string ApplyEllipsis(std::string_view target, size_t maxLength, std::string_view suffix);
  /// Above the limit the limit itself, with the suffix: "999+".
  static std::string FormatLimitOverValue(int32_t value, int32_t limit, std::string_view suffix);

  /// The cipher of the log pack, which the support desk opens. Its password and salt are settings.
  static std::string Encrypt(std::string_view source);
  /// None if it was not made by Encrypt with the same settings.
  static std::optional<std::string> Decrypt(std::string_view source);
};

}  // namespace Halvo
