#pragma once
#include <optional>
#include <vector>

namespace Engine {

/// Allocates rectangles on a square page, in rows of similar height (shelf packing).
class ShelfAllocator {
 public:
  explicit ShelfAllocator(int size) : _size(size), _rows{{0, size, 0, {{0, size}}}} {}

  struct Position {
    int x, y;
  };
  /// Returns nothing if there is no space. Rows that are much too high are used only if `any` is set.
  std::optional<Position> Allocate(int width, int height, bool any = false);
  void Free(Position position, int width);
  bool Empty() const { return _rows.size() == 1 && _rows[0].used == 0; }

 private:
  struct Span {
    int from, to;
  };
  struct Row {
    int y, height, used;
    std::vector<Span> free;  // from left to right
  };
  int _size;
  std::vector<Row> _rows;  // from bottom to top; together they cover the page
};

}  // namespace Engine
