#pragma once
// Numbers as texts and back, whatever the locale. Rounding is exact, halves go to the even neighbour.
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
/// A comma after each third digit from the right.
std::string Grouped(std::string number);
std::string Padded(int64_t value, int digits);
std::string Hex(uint64_t value, int digits);

/// N: with thousands, F: without, both with so many decimals. D: whole, at least so many digits. X: hexadecimal.
/// A zero has no sign.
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

/// As few digits as read back to the same value: 0.1, 2, 1E+20. What is no number reads "NaN", "Infinity", "-Infinity".
std::string Shortest(float value);
std::string Shortest(double value);

/// (1.0, 2.0, 3.0)
std::string Text(Vec2 value);
std::string Text(Vec3 value);
/// #RRGGBB, or #RRGGBBAA if it is not opaque.
std::string Text(Colour value);

}  // namespace Format

/// The number that the whole text is: no blanks, no plus sign, nothing behind it, in the type's range, finite.
template <class T>
requires std::is_arithmetic_v<T>
std::optional<T> ParseNumber(std::string_view text);
/// #RRGGBB or #RRGGBBAA
std::optional<Colour> ParseColour(std::string_view text);

}  // namespace Engine
