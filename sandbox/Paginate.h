#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Refused.h"

namespace Sandbox {

/// Fills in the requested page of a list, and how many items there are. Pages count from 1. With a size of 0 or less,
/// the page holds everything.
template <class Reply, class T> void Paginate(Reply& reply, Halvo::DataList<T> all, int32_t page, int32_t size) {
  constexpr int32_t MAX_SIZE = 1000;
  const auto total = int32_t(all.size());
  if (size <= 0 || size > MAX_SIZE) size = std::max(total, 1);
  if constexpr (requires { reply.Total; }) reply.Total = total;
  else reply.Max = total;
  reply.Size = size;
  reply.Page = std::max(page, 1);
  reply.Maxpage = std::max(1, (total + size - 1) / size);
  const int64_t begin = std::min<int64_t>(int64_t(reply.Page - 1) * size, total);
  const int64_t end = std::min<int64_t>(begin + size, total);
  reply.List.assign(all.begin() + begin, all.begin() + end);
}

}  // namespace Sandbox
