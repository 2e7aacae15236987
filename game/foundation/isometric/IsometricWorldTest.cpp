#include "game/foundation/isometric/IsometricWorld.h"

#include <gmock/gmock.h>

#include <deque>
#include <map>
#include <random>
#include <set>

#include "engine/base/Log.h"

namespace TobuKit::Isometric {

void PrintTo(const Cell& cell, std::ostream* out) { *out << cell.ToString(); }

namespace {

using testing::ElementsAre;
using testing::Optional;

constexpr float SPACING = 96, JUMP = 50, DIAGONAL = 1.4142135f;

std::vector<Vec2> Area(int width, int depth) {
  std::vector<Vec2> area;
  for (int x = 0; x < width; ++x) {
    for (int y = 0; y < depth; ++y) area.push_back({float(x), float(y)});
  }
  return area;
}

struct WorldTest : testing::Test {
  World world{Grid({64, 32}, 2), 896, SPACING, JUMP};

  WorldTest() { Engine::Log::SetConsole(false); }
  ~WorldTest() override { Engine::Log::SetConsole(true); }

  CellRef Add(Vec3 coord, Cell cell) {
    const auto placed = std::make_shared<Cell>(cell);
    world.Add(coord, placed);
    return placed;
  }
  /// Returns the cost of a step between two places, or 0 if there is none.
  float Cost(Vec3 from, Vec3 to) const {
    const auto& graph = world.WalkGraph();
    for (int i = 0; i < graph.Numbers().Size(); ++i) {
      if (world.CoordOf(i) != from) continue;
      for (const auto& step : graph.EqualRange(i)) {
        if (world.CoordOf(step.Tail) == to) return step.Cost;
      }
    }
    return 0;
  }
};

TEST_F(WorldTest, StepsNeedAReachablePlaceWithRoomAbove) {
  struct Case {
    const char* what;
    float bottom;
    Cell cell;
    float place;        // height in column (1, 0) that is entered from (0, 0, 0)
    float there, back;  // costs
  };
  const Cell flat{.Height = 20, .Walkable = true}, block{.Height = 20};
  const Case cases[] = {
      {"a step up", 0, {.Height = 30, .Walkable = true}, 30, DIAGONAL, DIAGONAL},
      {"too high", 0, {.Height = 60, .Walkable = true}, 60, 0, 0},
      {"not walkable", 0, {.Height = 30}, 30, 0, 0},
      {"a seat lets everybody go", 0, {.Height = 30, .Sittable = true}, 30, DIAGONAL, DIAGONAL},
      {"ground below an object", 0, flat, 0, 0, 0},
      {"ground below a high object", 150, block, 0, 1, 1},
      {"room to leave but not to enter", 90, block, 0, 0, 1},
      {"closed towards the place", 0, {.Height = 30, .Walkable = true, .Wall = {.West = true}}, 30, 0, 0},
      {"closed behind the place", 0, {.Height = 30, .Walkable = true, .Wall = {.East = true}}, 30, DIAGONAL, DIAGONAL},
  };
  for (const auto& [what, bottom, cell, place, there, back] : cases) {
    world.Clear();
    Add({1, 0, bottom}, cell);
    world.UpdateAreaSize(Area(2, 1));
    EXPECT_EQ(Cost({0, 0, 0}, {1, 0, place}), there) << what;
    EXPECT_EQ(Cost({1, 0, place}, {0, 0, 0}), back) << what;
  }
}

TEST_F(WorldTest, AvatarsSitDownDirectly) {
  world.UpdateArea(Area(4, 1));
  const CellRef seat = Add({1, 0, 0}, {.Height = 20, .Sittable = true});
  world.Connect();
  EXPECT_THAT(world.FindPath({0, 0, 0}, {1, 0, 20}), Optional(ElementsAre(Vec3(1, 0, 20))));
  EXPECT_THAT(world.FindPath({3, 0, 0}, {1, 0, 20}), Optional(testing::SizeIs(3)));
  seat->Wall = {true, true, true, true};
  world.Connect();
  EXPECT_FALSE(world.FindPath({0, 0, 0}, {1, 0, 20}));
  EXPECT_FALSE(world.FindPath({0, 0, 0}, {1, 0, 0.5f}));
  EXPECT_THAT(world.FindPath({2, 0, 0}, {2, 0, 0}), Optional(ElementsAre()));

  // Under a low roof the graph has no step to the seat. A seat that can carry objects needs one.
  *seat = {.Height = 20, .Sittable = true};
  Add({1, 0, 60}, {.Height = 10});
  world.Connect();
  EXPECT_TRUE(world.FindPath({0, 0, 0}, {1, 0, 20}));
  seat->Attachable = true;
  EXPECT_FALSE(world.FindPath({0, 0, 0}, {1, 0, 20}));
  *seat = {.Height = 55, .Sittable = true};
  world.Connect();
  EXPECT_FALSE(world.FindPath({0, 0, 0}, {1, 0, 55})) << "too high";
}

TEST_F(WorldTest, FindsCeilingsInAColumn) {
  world.UpdateArea(Area(4, 4));
  Add({3, 3, 150}, {.Height = 30, .Walkable = true});
  Add({1, 1, 0}, {.Height = 30, .Walkable = true});
  world.Connect();
  EXPECT_EQ(world.FindLandingCoord({3, 3, 185}), Vec3(3, 3, 180));
  EXPECT_EQ(world.FindLandingCoord({3, 3, 175}), Vec3(3, 3, 0));
  for (const Vec3 coord : {Vec3(9, 9), Vec3(3.4f, 3)})
    EXPECT_EQ(world.FindLandingCoord(coord + Vec3(0, 0, 185)), coord);
  EXPECT_EQ(world.FindZNearestWalkableCoord({3, 3, 180}), Vec3(3, 3, 180));
  EXPECT_EQ(world.FindZNearestWalkableCoord({3, 3, 179}), Vec3(3, 3, 0)) << "the lowest, not the nearest";
  EXPECT_FALSE(world.FindZNearestWalkableCoord({9, 9, 0}));
  EXPECT_THAT(world.FindZNearestStandingCoord({0, 0, 0}, {3, 3, 180}), Optional(testing::Contains(Vec3(3, 3, 0))));
  EXPECT_THAT(world.FindNeighborSquareCeilingCoords({1, 2, 0}),
              ElementsAre(Vec3(0, 2, 0), Vec3(2, 2, 0), Vec3(1, 3, 0)))
      << "but the higher one";
  EXPECT_THAT(world.FindNeighborSquareCeilingCoords({1, 2, 5}), ElementsAre());
}

TEST_F(WorldTest, PositionsFindTheFrontmostCeiling) {
  world.UpdateArea(Area(4, 4));
  const CellRef box = Add({2, 2, 0}, {.Height = 32});
  world.Connect();
  const Vec3 top(2, 2, 32), hidden(1, 1), tap = world.Grid().CoordToPosition(top);
  EXPECT_THAT(world.FindCeilingCoordsByPosition(tap), ElementsAre(top, hidden));
  EXPECT_EQ(world.FindDestinationableCoordByPosition(tap), hidden);
  EXPECT_EQ(world.FindAttachableCeilingCoordByPosition(tap), hidden);
  box->Walkable = box->Attachable = true;
  world.Connect();
  EXPECT_EQ(world.FindDestinationableCoordByPosition(tap), top);
  EXPECT_EQ(world.FindAttachableCeilingCoordByPosition(tap), top);
  EXPECT_EQ(world.FindZDestinationableCoord(hidden), hidden) << "only in its own column";
}

TEST_F(WorldTest, QueriesUseTheLastConnectedState) {
  world.UpdateAreaSize(Area(5, 5));
  const CellRef cell = Add({4, 4, 0}, {.Height = 30, .Walkable = true});
  EXPECT_FALSE(world.CanMove({4, 4, 30}));
  world.Connect();
  EXPECT_FALSE(world.Remove({4, 4, 0}, std::make_shared<Cell>(*cell)));
  EXPECT_TRUE(world.Remove({4, 4, 0}, cell));
  world.UpdateArea(Area(2, 1));
  EXPECT_EQ(world.GetGround({4, 4, 30}), cell);
  EXPECT_EQ(world.FindCeilingCoordByPosition(world.Grid().CoordToPosition(4, 4, 30)), Vec3(4, 4, 30));
  EXPECT_FALSE(world.IsPlacablePortalObject({4, 4, 30}));
  world.Connect();
  EXPECT_FALSE(world.GetGround({4, 4, 30}));
  world.Clear();
  EXPECT_FALSE(world.CanMove({0, 0, 0}));
  EXPECT_FALSE(world.FindZNearestStandingCoord({0, 0, 0}, {0, 0, 0}));
}

TEST_F(WorldTest, TheGroundStaysBelowAFlatCell) {
  std::vector<std::string> warnings;
  const auto listening = Engine::Log::Listen([&](auto& entry) { warnings.emplace_back(entry.Text); });
  world.UpdateArea(Area(3, 4));
  const CellRef flat = Add({2, 3, 0}, {.Attachable = true});
  world.Connect();
  EXPECT_THAT(warnings, ElementsAre("[World] Duplicated object: (2.0, 3.0, 0.0)"));
  EXPECT_NE(world.GetGround({2, 3, 0}), flat);
  EXPECT_THROW(world.Add({2, 3, -0.f}, flat), std::invalid_argument);
  EXPECT_THROW(world.Set({2, 3, 0}, nullptr), std::invalid_argument);
}

TEST_F(WorldTest, ChecksTheAreaBorder) {
  world.UpdateArea({{0, 0}, {1, 0}, {0, 0}});
  EXPECT_THROW(world.UpdateArea({{5, 0}, {0, 3e9f}}), std::invalid_argument);
  EXPECT_FALSE(world.IsValid({5, 0, 0}));
  EXPECT_EQ(world.AreaFootprints().size(), 2u);
  world.UpdateArea(Area(28, 28));
  EXPECT_EQ(world.EdgeForFootprint({0, 0}), (Wall{.East = true, .North = true, .West = true}));
  EXPECT_EQ(world.EdgeForFootprint({27, 5}), (Wall{.South = true, .East = true}));
  EXPECT_EQ(world.GetNearestValidFootprint(-3, 5.5f), (Vec2{0, 5})) << "the first of two";
  EXPECT_FALSE(world.IsValid({28, 0, 0}));
  EXPECT_FALSE(world.IsValid({0, 0, 896}));
  EXPECT_FALSE(world.IsValid({0.5f, 0, 0}));
}

/// Simple reference implementation of the same rules, with linear searches.
struct ReferenceWorld {
  struct Place {
    Vec3 coord;
    Cell cell;
    Vec3 top = coord + Vec3(0, 0, cell.Height);
  };
  using Column = std::vector<Place>;
  struct Node {
    Vec3 at;
    float h = -1, g = -1, f = -1;
    enum { NEW, OPEN, CLOSED } state = NEW;
    Node* parent = nullptr;
  };

  std::vector<Vec2> area;
  std::map<int, std::map<int, Column>> columns;  // by y, then x
  std::vector<Place> ceilings;                   // frontmost first
  std::vector<Graph::Edge<Vec3>> edges;

  bool IsGround(int x, int y) const { return std::ranges::count(area, Vec2(x, y)) > 0; }

  ReferenceWorld(std::vector<Vec2> footprints, const World::PlacedCells& cells) : area(std::move(footprints)) {
    int width = 0, depth = 0;
    for (const Vec2 cell : area) {
      width = std::max(width, int(cell.x) + 1);
      depth = std::max(depth, int(cell.y) + 1);
    }
    for (int y = 0; y < depth; ++y) {
      for (int x = 0; x < width; ++x) columns[y][x] = {{Vec3(x, y), Cell{.Walkable = IsGround(x, y)}}};
    }
    for (auto& [coord, cell] : cells) {
      if (IsGround(coord.x, coord.y)) columns[coord.y][coord.x].push_back({coord, *cell});
    }
    std::set<std::tuple<float, float, float>> tops;
    for (auto& [y, row] : columns) {
      for (auto& [x, column] : row) {
        std::ranges::stable_sort(column, std::greater(), [](auto& p) { return std::pair(p.coord.z, p.top.z); });
        for (auto& place : column) {
          if (tops.emplace(place.top.x, place.top.y, place.top.z).second) ceilings.push_back(place);
        }
      }
    }
    std::ranges::stable_sort(ceilings, std::greater(), [](auto& p) { return std::pair(p.top.x + p.top.y, p.top.z); });
    for (auto& [y, row] : columns) {
      for (auto& [x, column] : row) {
        for (size_t i = 0; i < column.size(); ++i) {
          const Cell& cell = column[i].cell;
          if (!cell.Walkable && !cell.Sittable) continue;
          if (i == 0 || column[i - 1].top.z - column[i].top.z > SPACING) ConnectAround(column[i], x, y);
        }
      }
    }
  }

  void ConnectAround(const Place& head, int x, int y) {
    for (int dy = -1; dy <= 1; ++dy) {
      for (int dx = -1; dx <= 1; ++dx) {
        const bool isForward = dx > 0 || (dx == 0 && dy > 0);
        if ((!dx && !dy) || x + dx < 0 || y + dy < 0 || (isForward && !IsGround(x + dx, y + dy))) continue;
        if (dy > 0 && !IsGround(x, y + 1)) continue;
        ConnectInto(head, columns[y + dy][x + dx], dx, dy);
      }
    }
  }

  void ConnectInto(const Place& head, const Column& column, int dx, int dy) {
    const Wall& from = head.cell.Wall;
    for (size_t i = 0; i < column.size(); ++i) {
      const auto& [coord, cell, top] = column[i];
      const bool isClosed = (dx > 0 && (from.East || cell.Wall.West)) || (dx < 0 && (from.West || cell.Wall.East)) ||
                            (dy > 0 && (from.South || cell.Wall.North)) || (dy < 0 && (from.North || cell.Wall.South));
      const bool isPlace = cell.Walkable || (head.cell.Walkable && cell.Sittable);
      const bool hasRoom = i == 0 || column[i - 1].coord.z - top.z > SPACING;
      if (isPlace && hasRoom && !isClosed && std::abs(head.top.z - top.z) <= JUMP) {
        edges.push_back({head.top, top, (dx && dy) || head.top.z != top.z ? DIAGONAL : 1});
      }
      if (top.z < head.top.z - JUMP) return;
    }
  }

  /// Returns the path from the goal to the start, or an empty one.
  std::vector<Vec3> Path(Vec3 start, Vec3 goal) const {
    std::deque<Node> nodes{{start}, {goal}};
    std::vector<Node*> heap{&nodes[0]};
    const auto rise = [&](size_t i) {
      for (size_t up; i > 0 && heap[i]->f < heap[up = (i - 1) / 2]->f; i = up) std::swap(heap[i], heap[up]);
    };
    nodes[0].g = 0;
    while (!heap.empty()) {
      Node* current = heap[0];
      std::swap(heap[0], heap.back());
      heap.pop_back();
      for (size_t i = 0, next;; i = next) {
        next = i;
        for (const size_t child : {2 * i + 1, 2 * i + 2}) {
          if (child < heap.size() && heap[child]->f < heap[next]->f) next = child;
        }
        if (next == i) break;
        std::swap(heap[i], heap[next]);
      }
      if (current == &nodes[1]) break;
      current->state = Node::CLOSED;
      for (auto& edge : edges) {
        if (edge.Head != current->at) continue;
        auto node = std::ranges::find(nodes, edge.Tail, &Node::at);
        if (node == nodes.end()) node = nodes.insert(node, {edge.Tail});
        const float g = current->g + edge.Cost;
        if (node->state == Node::CLOSED || (node->state == Node::OPEN && g >= node->g)) continue;
        const Vec3 way = edge.Tail - goal;
        if (node->state == Node::NEW) {
          node->h = std::abs(way.z) + (std::abs(way.x) + std::abs(way.y));
          heap.push_back(&*node);
        }
        node->state = Node::OPEN;
        node->parent = current;
        node->g = g;
        node->f = g + node->h;
        rise(std::ranges::find(heap, &*node) - heap.begin());
      }
    }
    std::vector<Vec3> path;
    for (const Node* node = &nodes[1]; node; node = node->parent) path.push_back(node->at);
    return path.size() > 1 ? path : std::vector<Vec3>();
  }
};

TEST_F(WorldTest, AgreesWithAReferenceImplementation) {
  std::mt19937 random(3);
  const auto below = [&](int end) { return int(random() % end); };
  int found = 0;
  for (int garden = 0; garden < 30; ++garden) {
    world.Clear();
    auto area = Area(9, 7);
    for (int i = 0; i < garden % 5; ++i) area.erase(area.begin() + below(area.size()));
    for (int i = below(90); i > 0; --i) {
      const Vec3 coord(below(9), below(7), below(3) ? below(8) * 20 : 0);
      const auto wall = [&] { return below(12) == 0; };
      const Cell cell{.Height = below(4) * 15.f,
                      .Walkable = below(4) > 0,
                      .Wall = {wall(), wall(), wall(), wall()},
                      .Sittable = below(6) == 0,
                      .Attachable = true};
      if (!world.ContainsKey(coord)) Add(coord, cell);
    }
    world.UpdateAreaSize(area);
    const ReferenceWorld reference(area, world.Cells());

    EXPECT_EQ(world.WalkGraph().CountNodes(), reference.edges.size());
    for (int i = 0; i < 60; ++i) {
      const auto& start = reference.ceilings[below(reference.ceilings.size())];
      const auto& goal = reference.ceilings[below(reference.ceilings.size())];
      if (start.top == goal.top || goal.cell.Sittable) continue;
      const auto path = reference.Path(start.top, goal.top);
      ASSERT_EQ(world.FindPath(start.top, goal.top).value_or(World::Path()), path) << garden;
      found += !path.empty();
    }
    auto bottoms = reference.ceilings;
    std::ranges::stable_sort(bottoms, std::greater(),
                             [](auto& p) { return std::pair(p.coord.x + p.coord.y, p.coord.z); });
    for (int i = 0; i < 60; ++i) {
      const Vec3 position(below(1200) - 600, -below(1000));
      std::vector<Vec3> under;
      for (auto& ceiling : reference.ceilings) {
        if (world.Grid().Contains(ceiling.top, position)) under.push_back(ceiling.top);
      }
      ASSERT_EQ(world.FindCeilingCoordsByPosition(position), under);
      const auto isUnder = [&](auto& place) { return world.Grid().Contains(place.coord, position); };
      const auto first = std::ranges::find_if(bottoms, isUnder);
      const auto placed = world.FindMostForwardPlacedCellByPosition(position);
      ASSERT_EQ(placed ? placed->second : nullptr, first == bottoms.end() ? nullptr : world.TryGetValue(first->coord));
    }
  }
  EXPECT_GT(found, 300);
}

}  // namespace
}  // namespace TobuKit::Isometric
