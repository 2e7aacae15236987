#pragma once
#include <array>
#include <type_traits>
#include <utility>

namespace TobuKit {

/// Values of an enum T for which EnumNames(T) exists.
template <class T> struct EnumUtil {
  static constexpr int Size() { return int(EnumNames(T()).size()); }
  static constexpr auto Values = [] {
    std::array<T, EnumNames(T()).size()> values;
    for (size_t i = 0; i < values.size(); ++i) values[i] = T(i);
    return values;
  }();
  /// Converts a number without checking whether the enum has such a value.
  static constexpr T From(int64_t number) { return T(number); }
};

namespace EnumExtension {
/// Returns whether all bits of `flag` are set.
template <class T>
requires std::is_enum_v<T>
constexpr bool HasFlag(T value, T flag) {
  using Bits = std::underlying_type_t<T>;
  return (Bits(value) & Bits(flag)) == Bits(flag);
}
}  // namespace EnumExtension

template <class T, class U> struct Pair {
  T First;
  U Second;

  bool operator==(const Pair&) const = default;
};

}  // namespace TobuKit
