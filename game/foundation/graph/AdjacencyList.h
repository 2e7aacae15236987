#pragma once
#include <algorithm>
#include <ranges>
#include <span>
#include <unordered_map>
#include <vector>

namespace TobuKit::Graph {

/// Numbers values from 0, in the order in which they come.
template <class T> class Numbering {
 public:
  static constexpr int NONE = -1;

  int Size() const { return int(_values.size()); }
  int Add(const T& value) {
    const auto [place, isNew] = _numbers.try_emplace(value, Size());
    if (isNew) _values.push_back(value);
    return place->second;
  }
  int Find(const T& value) const {
    const auto place = _numbers.find(value);
    return place == _numbers.end() ? NONE : place->second;
  }
  const T& operator[](int number) const { return _values[number]; }
  void Clear() {
    _values.clear();
    _numbers.clear();
  }

 private:
  std::vector<T> _values;
  std::unordered_map<T, int> _numbers;
};

/// Who numbers his values himself saves all looking for them.
template <> class Numbering<int> {
 public:
  static constexpr int NONE = -1;

  int Size() const { return _size; }
  int Add(int number) {
    _size = std::max(_size, number + 1);
    return number;
  }
  int Find(int number) const { return number < _size ? number : NONE; }
  int operator[](int number) const { return number; }
  void Clear() { _size = 0; }

 private:
  int _size = 0;
};

template <class T> struct Edge {
  T Head, Tail;
  float Cost;
};

/// A directed graph of values with costs. The edges of a head stay in the order in which they came. Clearing keeps the
/// memory for the next build.
template <class T> class AdjacencyList {
 public:
  /// An edge as its head has it, with the number of its tail.
  struct Link {
    int Tail;
    float Cost;
  };

  void Connect(const T& head, const T& tail, float cost) {
    const int from = _numbers.Add(head), to = _numbers.Add(tail);
    while (int(_nodes.size()) < _numbers.Size()) _nodes.emplace_back().Links.reserve(8);
    _nodes[from].Links.push_back({to, cost});
    _nodes[from].IsHead = true;
  }
  /// Removes the first edge between the two.
  void Disconnect(const T& head, const T& tail) {
    const int from = _numbers.Find(head);
    if (from == _numbers.NONE) return;
    auto& links = _nodes[from].Links;
    const auto link = std::ranges::find(links, _numbers.Find(tail), &Link::Tail);
    if (link != links.end()) links.erase(link);
  }
  void DisconnectAll(const T& head) {
    const int from = _numbers.Find(head);
    if (from != _numbers.NONE) _nodes[from].Clear();
  }
  void DisconnectByTail(const T& tail) {
    const int to = _numbers.Find(tail);
    for (Node& node : _nodes) std::erase_if(node.Links, [&](Link link) { return link.Tail == to; });
  }
  bool IsConnected(const T& head, const T& tail) const {
    return std::ranges::count(Links(_numbers.Find(head)), _numbers.Find(tail), &Link::Tail) > 0;
  }

  /// The edges that leave a value. Good until the graph changes.
  auto EqualRange(const T& head) const {
    const int from = _numbers.Find(head);
    const auto edge = [this, from](Link link) { return Edge<T>{_numbers[from], _numbers[link.Tail], link.Cost}; };
    return std::views::transform(Links(from), edge);
  }
  /// The number of edges.
  size_t CountNodes() const {
    size_t count = 0;
    for (const Node& node : _nodes) count += node.Links.size();
    return count;
  }
  /// The values with a list of edges, be it empty by now.
  std::vector<T> Keys() const {
    std::vector<T> heads;
    for (int i = 0; i < _numbers.Size(); ++i) {
      if (_nodes[i].IsHead) heads.push_back(_numbers[i]);
    }
    return heads;
  }
  size_t Count() const { return std::ranges::count_if(_nodes, &Node::IsHead); }
  void Clear() {
    for (int i = 0; i < _numbers.Size(); ++i) _nodes[i].Clear();
    _numbers.Clear();
  }

  const Numbering<T>& Numbers() const { return _numbers; }
  std::span<const Link> Links(int head) const {
    return head == _numbers.NONE ? std::span<const Link>() : _nodes[head].Links;
  }

 private:
  struct Node {
    std::vector<Link> Links;
    bool IsHead = false;

    void Clear() {
      Links.clear();
      IsHead = false;
    }
  };

  Numbering<T> _numbers;
  std::vector<Node> _nodes;  // by number; those behind the last one wait for the next build
};

}  // namespace TobuKit::Graph
