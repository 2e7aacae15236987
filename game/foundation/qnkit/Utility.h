#pragma once
// Helper functions for times, texts, colours and lists.
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"

namespace QNKit {

/// Conversions between Unix time in milliseconds, UTC and Japan Standard Time.
namespace TimeUtility {
/// Returns the Unix time. In spite of the name, that doesn't depend on the time zone.
uint64_t GetLocalUnix();
uint64_t ConvertUTCToUnix(Engine::DateTime time);
Engine::DateTime ConvertUnixToUTC(uint64_t unix);
Engine::LocalDateTime ConvertUTCToJST(Engine::DateTime utc);
Engine::DateTime ConvertJSTToUTC(Engine::LocalDateTime jst);
inline Engine::LocalDateTime ConvertUnixToJST(uint64_t unix) { return ConvertUTCToJST(ConvertUnixToUTC(unix)); }
inline uint64_t ConvertJSTToUnix(Engine::LocalDateTime jst) { return ConvertUTCToUnix(ConvertJSTToUTC(jst)); }
/// Formats a time. Letters are replaced by its parts: yy or yyyy, M, d, H, h, m and s (one letter or two), f (fractions
/// of a second), tt (AM or PM). Other characters are copied.
std::string ChangeDateTimeToString(Engine::LocalDateTime time, std::string_view format = "yyyy-MM-dd HH:mm:ss.fff");
/// Parses the default format of ChangeDateTimeToString().
std::optional<Engine::LocalDateTime> ChangeStringToDateTime(std::string_view time);
}  // namespace TimeUtility

namespace TextUtility {
/// Returns 0xRRGGBBAA.
uint32_t ColorToInt(Engine::Colour colour);
std::string GetColorTagString(Engine::Colour colour, std::string_view text);
std::string GetColorTagString(std::string_view code, std::string_view text);
}  // namespace TextUtility

namespace StringExtension {
inline bool FastStartsWith(std::string_view str, std::string_view value) { return str.starts_with(value); }
inline bool FastEndsWith(std::string_view str, std::string_view value) { return str.ends_with(value); }
}  // namespace StringExtension

namespace Utility {
/// Throws if the text isn't a number.
int ConvertString2ID(std::string_view str);
std::string ConvertID2String(int id, int digit);
std::string ConvertCommaNumberString(int num);
/// Returns minutes and seconds, or without `drawSeconds` hours and minutes.
std::string ConvertMillisecondsToString(int64_t time, bool drawSeconds, bool hasZero = true);
/// Throws if the text isn't an even number of hexadecimal digits.
std::string HexToByteArray(std::string_view hexString);

template <class List> void Shuffle(List& list) {
  for (size_t n = std::size(list); n > 1; --n) std::swap(list[Engine::Random::Between(0, int64_t(n) - 1)], list[n - 1]);
}
}  // namespace Utility

/// Colour as hue (in degrees, -1 for greys), saturation, value and alpha.
struct ColorHSV {
  float h, s, v, a = 1;

  ColorHSV(float h, float s, float v, float a = 1) : h(h), s(s), v(v), a(a) {}
  ColorHSV(Engine::Colour colour);
  Engine::Colour ToColor() const;
  operator Engine::Colour() const { return ToColor(); }
  std::string ToString() const;
};

}  // namespace QNKit
