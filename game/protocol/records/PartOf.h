#pragma once
#include <algorithm>
#include <stdexcept>
#include <vector>

namespace Halvo {

/// The elements from `start` on. Throws if there are fewer.
template <class T> std::vector<T> PartOf(const std::vector<T>& list, int start, int count) {
  if (start < 0 || count < 0 || size_t(start) + size_t(count) > list.size()) throw std::out_of_range("no such page");
  return {list.begin() + start, list.begin() + start + count};
}

}  // namespace Halvo
