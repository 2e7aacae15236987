#pragma once
#include <cmath>
#include <optional>
#include <vector>

#include "game/foundation/collections/BinaryHeap.h"
#include "game/foundation/graph/AdjacencyList.h"

namespace TobuKit::Graph {

enum class NavigationState { Unexplored, Open, Close };

/// What a search knows of a node.
struct NavigationNode {
  float H = -1, G = -1, F = -1;  // estimated rest, cost so far, and their sum
  NavigationState State = NavigationState::Unexplored;
  int Parent = -1;
  int Place = -1;  // in the heap of open nodes
};

/// Finds paths in graphs of one kind of value. All searches share their memory, so one ends before the next begins.
///
/// The estimate need not be a lower bound, and a closed node stays closed. So which path is found depends on the order
/// of the edges and of equal nodes in the heap, which both are fixed.
template <class T> class Pathfinding {
 public:
  /// The values from the goal back to the start, both included. None if the goal cannot be reached.
  template <class Heuristic> static std::optional<std::vector<T>> AstarSearch(const AdjacencyList<T>& graph,
                                                                              const T& start, const T& goal,
                                                                              const Heuristic& heuristic) {
    const auto& numbers = graph.Numbers();
    const int from = numbers.Find(start), to = numbers.Find(goal);
    if (from == numbers.NONE || to == numbers.NONE) return std::nullopt;
    _nodes.assign(numbers.Size(), {});
    _open.Clear();
    _nodes[from].G = 0;
    _open.Push(from);

    for (;;) {
      if (_open.Count() == 0) return std::nullopt;
      const int current = _open.Pop();
      if (current == to) break;
      _nodes[current].State = NavigationState::Close;
      for (const auto& link : graph.Links(current)) {
        NavigationNode& node = _nodes[link.Tail];
        if (node.State == NavigationState::Close) continue;
        const float cost = _nodes[current].G + link.Cost;
        const bool isOpen = node.State == NavigationState::Open;
        if (isOpen && cost >= node.G) continue;
        if (!isOpen) node.H = heuristic(numbers[link.Tail], goal);
        node.Parent = current;
        node.G = cost;
        node.F = cost + node.H;
        node.State = NavigationState::Open;
        if (isOpen) _open.Update(link.Tail);
        else _open.Push(link.Tail);
      }
    }

    std::vector<T> path;
    for (int node = to; node >= 0; node = _nodes[node].Parent) path.push_back(numbers[node]);
    return path;
  }

 private:
  /// The lowest F first, and before it what is no number.
  struct Nearer {
    bool operator()(int a, int b) const {
      const float x = _nodes[a].F, y = _nodes[b].F;
      return x < y || (std::isnan(x) && !std::isnan(y));
    }
    int& PlaceOf(int node) const { return _nodes[node].Place; }
  };

  static inline std::vector<NavigationNode> _nodes;
  static inline Collections::BinaryHeap<int, Nearer> _open;
};

}  // namespace TobuKit::Graph
