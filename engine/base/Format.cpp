#include "engine/base/Format.h"

#include <charconv>
#include <cstring>

namespace Engine {
namespace Format {
namespace {

constexpr int MAX_DECIMALS = 100;

std::string NotFinite(double value) { return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity"; }

char* Copy(std::string_view text, char* to) { return std::copy(text.begin(), text.end(), to); }

/// Writes plain digits for exponents from -5 to 14, otherwise scientific notation.
template <class T> char* Write(T value, char* place) {
  if (!std::isfinite(value)) return Copy(NotFinite(value), place);
  if (value == 0) return *place = '0', place + 1;
  char text[32];
  char* const end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific).ptr;
  char* const mark = std::find(text, end, 'e');
  int exponent = 0;
  std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
  if (exponent >= -5 && exponent < 15) {
    return std::to_chars(place, place + 32, value, std::chars_format::fixed).ptr;
  }
  *mark = 'E';
  return Copy({text, end}, place);
}

}  // namespace

std::string Fixed(double value, int decimals) {
  if (!std::isfinite(value)) return NotFinite(value);
  char text[320 + MAX_DECIMALS];
  decimals = std::clamp(decimals, 0, MAX_DECIMALS);
  const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals).ptr;
  const std::string_view all(text, end);
  return std::string(all[0] == '-' && all.find_first_not_of("-0.") == all.npos ? all.substr(1) : all);
}

std::string Fixed(int64_t value, int decimals) {
  std::string text = std::to_string(value);
  return decimals > 0 ? text + '.' + std::string(std::min(decimals, MAX_DECIMALS), '0') : text;
}

std::string Grouped(std::string number) {
  const size_t start = number.starts_with('-'), end = number.find_first_not_of("0123456789", start);
  for (size_t at = std::min(end, number.size()); at > start + 3;) number.insert(at -= 3, 1, ',');
  return number;
}

std::string Padded(int64_t value, int digits) {
  std::string text = std::to_string(value);
  const size_t sign = value < 0, length = text.size() - sign;
  if (digits > 0 && length < size_t(digits)) text.insert(sign, digits - length, '0');
  return text;
}

std::string Hex(uint64_t value, int digits) {
  char text[16];
  char* const end = std::to_chars(text, text + sizeof text, value, 16).ptr;
  std::transform(text, end, text, [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
  return std::string(std::max<ptrdiff_t>(0, digits - (end - text)), '0').append(text, end);
}

std::string Shortest(float value) {
  char text[32];
  return {text, Write(value, text)};
}
std::string Shortest(double value) {
  char text[32];
  return {text, Write(value, text)};
}

std::string Text(Vec2 v) { return '(' + F1(v.x) + ", " + F1(v.y) + ')'; }
std::string Text(Vec3 v) { return '(' + F1(v.x) + ", " + F1(v.y) + ", " + F1(v.z) + ')'; }

std::string Text(Colour value) {
  const auto alpha = std::lround(std::clamp(value.a, 0.f, 1.f) * 255);
  return '#' + Hex(value.Rgb(), 6) + (alpha == 255 ? "" : Hex(alpha, 2));
}

}  // namespace Format

std::optional<Colour> ParseColour(std::string_view text) {
  const char* const end = text.data() + text.size();
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
  uint32_t number = 0;
  if (std::from_chars(text.data() + 1, end, number, 16).ptr != end) return {};
  if (text.size() == 7) return Colour::Rgb(number);
  return Colour::Rgb(number >> 8, float(number & 255) / 255);
}

template <class T>
requires std::is_arithmetic_v<T>
std::optional<T> ParseNumber(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  if constexpr (std::floating_point<T>) {
    if (!std::isfinite(value)) return {};
  }
  return value;
}

template std::optional<signed char> ParseNumber(std::string_view);
template std::optional<unsigned char> ParseNumber(std::string_view);
template std::optional<short> ParseNumber(std::string_view);
template std::optional<unsigned short> ParseNumber(std::string_view);
template std::optional<int> ParseNumber(std::string_view);
template std::optional<unsigned> ParseNumber(std::string_view);
template std::optional<long> ParseNumber(std::string_view);
template std::optional<unsigned long> ParseNumber(std::string_view);
template std::optional<long long> ParseNumber(std::string_view);
template std::optional<unsigned long long> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

}  // namespace Engine
