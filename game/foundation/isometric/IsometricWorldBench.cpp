// Measures the walk graph and its paths, compared with Boost.Graph on the same graph.
#include <boost/graph/adjacency_list.hpp>
#include <boost/graph/astar_search.hpp>
#include <random>

#include "game/foundation/isometric/IsometricWorld.h"
#include "tools/bench/Bench.h"

namespace {

using namespace TobuKit::Isometric;

constexpr int SIDE = 28;

/// Returns a garden with this number of cells at random places, stacked on each other.
World Garden(int placedCells) {
  std::vector<Vec2> area;
  for (int i = 0; i < SIDE * SIDE; ++i) area.push_back({float(i / SIDE), float(i % SIDE)});
  World world(Grid({64, 32}, 2), area, 896, 96, 50);
  std::mt19937 random(7);
  std::vector<float> tops(area.size());
  while (int(world.Count()) < placedCells) {
    const size_t column = random() % area.size();
    const float height = 10.f + random() % 4 * 10;
    world.Add(Vec3(area[column], tops[column]), std::make_shared<Cell>(Cell{.Height = height, .Walkable = true}));
    tops[column] += height;
  }
  world.Connect();
  return world;
}

using Reference = boost::adjacency_list<boost::vecS, boost::vecS, boost::directedS, Vec3,
                                        boost::property<boost::edge_weight_t, float>>;

Reference Build(const World& world) {
  const auto& graph = world.WalkGraph();
  const int size = graph.Numbers().Size();
  Reference reference(size);
  for (int head = 0; head < size; ++head) {
    reference[head] = world.CoordOf(head);
    for (const auto& link : graph.Links(head)) boost::add_edge(head, link.Tail, link.Cost, reference);
  }
  return reference;
}

struct Found {};

/// Stops the search at the goal.
struct Goal : boost::default_astar_visitor {
  size_t goal;
  explicit Goal(size_t node) : goal(node) {}
  void examine_vertex(size_t node, const Reference&) const {
    if (node == goal) throw Found();
  }
};

std::vector<Vec3> Search(const Reference& graph, size_t from, size_t to) {
  std::vector<size_t> parents(num_vertices(graph));
  const Vec3 goal = graph[to];
  const auto estimate = [&](size_t node) {
    const Vec3 at = graph[node];
    return std::abs(at.z - goal.z) + std::abs(at.x - goal.x) + std::abs(at.y - goal.y);
  };
  std::vector<Vec3> path;
  try {
    boost::astar_search(graph, from, estimate, boost::visitor(Goal(to)).predecessor_map(parents.data()));
  } catch (Found) {
    for (size_t node = to;; node = parents[node]) {
      path.push_back(graph[node]);
      if (node == from) break;
    }
  }
  return path;
}

const Bench::Row CONNECT("world-connect", 1, [] {
  World world = Garden(1500);
  return Bench::Compare([&] { world.Connect(); }, [&] { Build(world); });
});

const Bench::Row CONNECT_ALLOCATIONS("world-connect-allocations", 0, [] {
  World world = Garden(1500);
  return Bench::Result{double(Bench::Allocations([&] { world.Connect(); })), 0};
});

Bench::Result ComparePaths(const World& world, Vec3 from, Vec3 to) {
  const Reference reference = Build(world);
  const auto node = [&](Vec3 coord) {
    size_t i = 0;
    while (reference[i] != coord) ++i;
    return i;
  };
  const size_t start = node(from), goal = node(to);
  return Bench::Compare([&] { world.FindPath(from, to); }, [&] { Search(reference, start, goal); });
}

const Bench::Row PATH("path", 0.5, [] { return ComparePaths(Garden(0), {0, 0, 0}, {SIDE - 1, SIDE - 1, 0}); });

const Bench::Row PATH_NONE("path-none", 0.5, [] {
  // The goal is a plateau that is too high to climb.
  World world = Garden(0);
  for (const Vec3 coord : {Vec3(SIDE - 1, SIDE - 1), Vec3(SIDE - 2, SIDE - 1)}) {
    world.Add(coord, std::make_shared<Cell>(Cell{.Height = 60, .Walkable = true}));
  }
  world.Connect();
  return ComparePaths(world, {0, 0, 0}, {SIDE - 1, SIDE - 1, 60});
});

}  // namespace
