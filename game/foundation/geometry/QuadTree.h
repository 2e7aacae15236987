#pragma once
#include <cstdint>
#include <list>
#include <vector>

#include "game/foundation/values/Enum.h"

namespace TobuKit {

namespace Morton {
/// Moves the low 16 bits apart, so that a 0 follows each.
constexpr uint32_t BitSeparate32(uint32_t n) {
  n &= 0xFFFF;
  n = (n | n << 8) & 0x00FF00FF;
  n = (n | n << 4) & 0x0F0F0F0F;
  n = (n | n << 2) & 0x33333333;
  return (n | n << 1) & 0x55555555;
}
/// Interleaves the bits of x and y.
constexpr uint32_t Morton2d(uint32_t x, uint32_t y) { return BitSeparate32(x) | BitSeparate32(y) << 1; }
}  // namespace Morton

/// Quadtree that finds rectangles which may overlap. Each rectangle is stored in the smallest cell that contains it
/// completely. The children of cell s are the cells 4s + 1 to 4s + 4.
template <class T> class QuadTree {
 public:
  struct Cell;
  struct Node {
    T Data;
    QuadTree::Cell* Cell = nullptr;
    typename std::list<Node>::iterator Place = {};
  };
  struct Cell {
    int Space;
    std::list<Node> Nodes = {};  // newest first
  };
  static constexpr int MAX_LEVEL = 8;

  QuadTree(int level, float left, float top, float width, float height) { Init(level, left, top, width, height); }
  QuadTree(const QuadTree&) = delete;

  /// Returns false and changes nothing if `level` is too large.
  bool Init(int level, float left, float top, float width, float height) {
    if (level < 0 || level > MAX_LEVEL) return false;
    _cells.clear();
    for (int i = 0; i < FirstOf(level + 1); ++i) _cells.push_back({i});
    _level = level;
    _left = left;
    _top = top;
    _unitWidth = width / float(1 << level);
    _unitHeight = height / float(1 << level);
    return true;
  }
  int Count() const { return int(_cells.size()); }
  Cell& operator[](int space) { return _cells.at(space); }

  /// Add(), Move() and GetCell() fail if the rectangle lies outside of the tree's area.
  Node* Add(float left, float top, float width, float height, T data) {
    Cell* cell = GetCell(left, top, width, height);
    if (!cell) return nullptr;
    cell->Nodes.push_front({std::move(data), cell});
    Node& node = cell->Nodes.front();
    node.Place = cell->Nodes.begin();
    return &node;
  }
  bool Move(Node& node, float left, float top, float width, float height) {
    Cell* cell = GetCell(left, top, width, height);
    if (!cell) return false;
    cell->Nodes.splice(cell->Nodes.begin(), node.Cell->Nodes, node.Place);
    node.Cell = cell;
    return true;
  }
  void Remove(Node& node) { node.Cell->Nodes.erase(node.Place); }

  Cell* GetCell(float left, float top, float width, float height) {
    const auto at = [&](float x, float y) {
      return Morton::Morton2d(uint32_t(int((x - _left) / _unitWidth)), uint32_t(int((y - _top) / _unitHeight)));
    };
    const uint32_t first = at(left, top), last = at(left + width, top + height);
    int up = 0;  // levels up to the cell that contains both corners
    for (int i = 0; i < _level; ++i) {
      if ((first ^ last) >> (2 * i) & 3) up = i + 1;
    }
    const int space = (int(last) >> (2 * up)) + FirstOf(_level - up);
    return space >= 0 && space < Count() ? &_cells[space] : nullptr;
  }
  Cell& ParentOf(const Cell& cell) { return _cells[(cell.Space - 1) / 4]; }

  /// Returns pairs of rectangles of which one lies in the other's cell or in a cell around it.
  std::vector<Pair<Node*, Node*>> FindCollisions(int space = 0) {
    std::vector<Pair<Node*, Node*>> found;
    std::vector<Node*> around;
    if (space < Count()) Collect(_cells[space], around, found);
    return found;
  }

 private:
  /// index of the first cell of a level
  static int FirstOf(int level) { return ((1 << 2 * level) - 1) / 3; }

  void Collect(Cell& cell, std::vector<Node*>& around, std::vector<Pair<Node*, Node*>>& found) {
    for (auto node = cell.Nodes.begin(); node != cell.Nodes.end(); ++node) {
      for (auto older = std::next(node); older != cell.Nodes.end(); ++older) found.push_back({&*node, &*older});
      for (Node* other : around) found.push_back({&*node, other});
    }
    const size_t before = around.size();
    for (Node& node : cell.Nodes) around.push_back(&node);
    for (int child = 4 * cell.Space + 1; child <= 4 * cell.Space + 4 && child < Count(); ++child) {
      Collect(_cells[child], around, found);
    }
    around.resize(before);
  }

  std::vector<Cell> _cells;
  int _level = 0;
  float _left = 0, _top = 0, _unitWidth = 1, _unitHeight = 1;
};

}  // namespace TobuKit
