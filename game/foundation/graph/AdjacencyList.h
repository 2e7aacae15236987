#pragma once
#include <algorithm>
#include <ranges>
#include <span>
#include <unordered_map>
#include <vector>

namespace TobuKit::Graph {

/// Assigns consecutive numbers from 0 to values.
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

/// Integers are their own numbers, which avoids the lookup.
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

/// Directed graph with edge costs. Keeps the order in which the edges of a node were added. Clear() keeps the memory
/// for building the next graph.
template <class T> class AdjacencyList {
 public:
  /// Edge as stored with its head: the number of its tail, and its cost.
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
  /// Removes the first edge from `head` to `tail`.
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

  /// Returns the edges that start at a value. Valid until the graph changes.
  auto EqualRange(const T& head) const {
    const int from = _numbers.Find(head);
    const auto edge = [this, from](Link link) { return Edge<T>{_numbers[from], _numbers[link.Tail], link.Cost}; };
    return std::views::transform(Links(from), edge);
  }
  /// Returns the number of edges.
  size_t CountNodes() const {
    size_t count = 0;
    for (const Node& node : _nodes) count += node.Links.size();
    return count;
  }
  /// Returns the values from which edges start or once started.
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
  std::vector<Node> _nodes;  // indexed by number; may be longer than the graph, to reuse memory
};

}  // namespace TobuKit::Graph
