#pragma once
#include <type_traits>
#include <utility>

namespace TobuKit {

/// The values of an enumeration that have a name, in ascending order. An enumeration joins by specialising this.
template <class T> inline constexpr std::nullptr_t ENUM_VALUES = nullptr;

template <class T> struct EnumUtil {
  static constexpr const auto& Values = ENUM_VALUES<T>;
  static constexpr int Size() { return int(std::size(Values)); }
  /// Numbers without a name pass as they are.
  static constexpr T From(int64_t number) { return T(number); }
};

namespace EnumExtension {
/// Whether all bits of the flag are set.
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
