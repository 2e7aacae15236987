/*
 * Models a half-open interval of ordered values that can be hashed, and iterated if the values are
 * integers.
 */
#pragma once
#include <functional>
#include <ranges>
#include <stdexcept>

namespace TobuKit {

/// Values from First to before Last.
template <class T> struct Range {
  T First{}, Last{};

  Range() = default;
  Range(T first, T last) : First(std::move(first)), Last(std::move(last)) {
    // Equal ends are allowed and make an empty range.
    if (Last < First) {
      throw std::invalid_argument("last: The last value must be equal to or greater than the first value");
    }
  }
  bool Contains(const T& value) const { return !(value < First) && value < Last; }
  bool operator==(const Range&) const = default;

  /// Iterate over the integers in the range.
  auto begin() const
  requires std::integral<T>
  {
    return std::views::iota(First, Last).begin();
  }
  // The iterators of iota hold their value themselves, so they outlive the temporary view.
  auto end() const
  requires std::integral<T>
  {
    return std::views::iota(First, Last).end();
  }
};

using IntRange = Range<int>;

}  // namespace TobuKit

template <class T> struct std::hash<TobuKit::Range<T>> {
  size_t operator()(const TobuKit::Range<T>& range) const {
    // The shift binds tighter than ^, so it moves only the hash of Last. Without it, all ranges
    // with equal ends would hash to 0.
    return std::hash<T>()(range.First) ^ std::hash<T>()(range.Last) << 2;
  }
};
