#pragma once
// Converts numbers to text and back, independently of the locale. Rounds halves to even.
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Geometry.h"

namespace Engine {

namespace Format {

std::string Fixed(double value, int decimals);
std::string Fixed(int64_t value, int decimals);
/// Inserts a comma between groups of three digits.
std::string Grouped(std::string number);
std::string Padded(int64_t value, int digits);
std::string Hex(uint64_t value, int digits);

/// Formats a number with `decimals` decimal places. N also groups thousands. D pads a whole number with zeros to at
/// least `digits` digits, X does so in hexadecimal. Zero never has a minus sign.
template <class T>
requires std::is_arithmetic_v<T>
std::string F(T value, int decimals) {
  return Fixed(std::conditional_t<std::integral<T>, int64_t, double>(value), decimals);
}
template <class T>
requires std::is_arithmetic_v<T>
std::string N(T value, int decimals) {
  return Grouped(F(value, decimals));
}
inline std::string D(std::integral auto value, int digits) { return Padded(value, digits); }
template <std::integral T> std::string X(T value, int digits) { return Hex(std::make_unsigned_t<T>(value), digits); }

std::string N0(auto value) { return N(value, 0); }
std::string N2(auto value) { return N(value, 2); }
std::string F1(auto value) { return F(value, 1); }
std::string D2(auto value) { return D(value, 2); }
std::string X6(auto value) { return X(value, 6); }

/// Returns the shortest text that parses back to the same value, such as "0.1", "2" or "1E+20". Also "NaN", "Infinity"
/// and "-Infinity".
std::string Shortest(float value);
std::string Shortest(double value);

/// Returns "(1.0, 2.0, 3.0)".
std::string Text(Vec2 value);
std::string Text(Vec3 value);
/// Returns "#RRGGBB", or "#RRGGBBAA" if the colour isn't opaque.
std::string Text(Colour value);

}  // namespace Format

/// Parses a text that is nothing but a number. Null if it has spaces, a plus sign or other characters, or if the number
/// isn't finite or doesn't fit the type.
template <class T>
requires std::is_arithmetic_v<T>
std::optional<T> ParseNumber(std::string_view text);
/// Parses "#RRGGBB" or "#RRGGBBAA".
std::optional<Colour> ParseColour(std::string_view text);

}  // namespace Engine
