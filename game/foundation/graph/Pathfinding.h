#pragma once
#include <cmath>
#include <optional>
#include <vector>

#include "game/foundation/collections/BinaryHeap.h"
#include "game/foundation/graph/AdjacencyList.h"

namespace TobuKit::Graph {

enum class NavigationState { Unexplored, Open, Close };

/// State of a node during a search.
struct NavigationNode {
  float H = -1, G = -1, F = -1;  // estimated remaining cost, cost so far, and their sum
  NavigationState State = NavigationState::Unexplored;
  int Parent = -1;
  int HeapIndex = -1;  // index in the heap of open nodes
};

/// A* search. All searches with the same T share memory, so they can't run at the same time.
///
/// The heuristic may overestimate, and closed nodes are never reopened. So the path that is found depends on the order
/// of edges and of equal nodes, which is deterministic.
template <class T> class Pathfinding {
 public:
  /// Returns the path from the goal back to the start, including both. Null if the goal can't be reached.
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
  /// Orders by the lowest F; NaN comes first.
  struct LowerCost {
    bool operator()(int a, int b) const {
      const float x = _nodes[a].F, y = _nodes[b].F;
      return x < y || (std::isnan(x) && !std::isnan(y));
    }
    int& PlaceOf(int node) const { return _nodes[node].HeapIndex; }
  };

  static inline std::vector<NavigationNode> _nodes;
  static inline Collections::BinaryHeap<int, LowerCost> _open;
};

}  // namespace TobuKit::Graph
