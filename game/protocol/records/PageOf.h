#pragma once
#include <algorithm>
#include <memory>
#include <stdexcept>
#include <vector>

namespace Halvo {

/// Returns a copy of a reply as page number `page`, with `count` elements of its list from `start` on. Throws
/// std::out_of_range if there aren't as many.
template <class Reply, class T>
std::shared_ptr<Reply> PageOf(const Reply& whole, std::vector<T> Reply::*list, int start, int count, int page) {
  const std::vector<T>& all = whole.*list;
  count = std::max(count, 0);
  if (start < 0 || size_t(start) + size_t(count) > all.size()) throw std::out_of_range("no such page");
  auto part = std::make_shared<Reply>(whole);
  (part.get()->*list).assign(all.begin() + start, all.begin() + start + count);
  part->Page = page;
  part->Lists = nullptr;  // the other lists of the reply must be handled only once
  return part;
}

}  // namespace Halvo
