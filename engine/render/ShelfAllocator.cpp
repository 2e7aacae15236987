#include "engine/render/ShelfAllocator.h"

#include <algorithm>

namespace Engine {

std::optional<ShelfAllocator::Position> ShelfAllocator::Allocate(int width, int height, bool any) {
  const auto fits = [&](const Row& row) {
    if (row.height < height || (!any && row.used && row.height > height + height / 4 + 8)) return false;
    return std::ranges::any_of(row.free, [&](Span span) { return span.to - span.from >= width; });
  };
  Row* best = nullptr;
  for (Row& row : _rows) {
    if (!fits(row)) continue;
    // Rows in use are preferred to empty ones, then lower rows to higher ones.
    if (!best || std::pair(!row.used, row.height) < std::pair(!best->used, best->height)) best = &row;
  }
  if (!best) return {};
  const int rounded = std::min((height + 7) / 8 * 8, best->height);
  if (!best->used && best->height > rounded) {
    const Row rest{best->y + rounded, best->height - rounded, 0, {{0, _size}}};
    best->height = rounded;
    const auto place = best - _rows.data();
    _rows.insert(_rows.begin() + place + 1, rest);
    best = &_rows[size_t(place)];
  }
  const auto span = std::ranges::find_if(best->free, [&](Span free) { return free.to - free.from >= width; });
  const Position position{span->from, best->y};
  span->from += width;
  if (span->from == span->to) best->free.erase(span);
  ++best->used;
  return position;
}

void ShelfAllocator::Free(Position position, int width) {
  const auto row = std::ranges::find(_rows, position.y, &Row::y);
  auto& free = row->free;
  auto span =
      free.insert(std::ranges::lower_bound(free, position.x, {}, &Span::from), {position.x, position.x + width});
  if (span + 1 != free.end() && span->to == (span + 1)->from) {
    span->to = (span + 1)->to;
    free.erase(span + 1);
  }
  if (span != free.begin() && (span - 1)->to == span->from) {
    (span - 1)->to = span->to;
    free.erase(span);
  }
  if (--row->used > 0) return;

  // Merges adjacent empty rows.
  const auto join = [&](auto lower) {
    if (lower->used || (lower + 1)->used) return;
    lower->height += (lower + 1)->height;
    _rows.erase(lower + 1);
  };
  const auto place = row - _rows.begin();
  if (place + 1 < std::ssize(_rows)) join(_rows.begin() + place);
  if (place > 0) join(_rows.begin() + place - 1);
}

}  // namespace Engine
