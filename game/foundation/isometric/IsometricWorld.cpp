#include "game/foundation/isometric/IsometricWorld.h"

#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "game/foundation/graph/Pathfinding.h"

namespace TobuKit::Isometric {

using Engine::Log;
namespace Format = Engine::Format;

namespace {

/// Returns the closed sides as bits.
uint8_t Sides(Wall wall) { return wall.South | wall.East << 1 | wall.North << 2 | wall.West << 3; }

/// Returns whether a step crosses no closed side: neither of the first cell on leaving it, nor of the second on
/// entering it. The other two cells at a diagonal step are ignored.
bool CanEnter(uint8_t from, uint8_t to, float dx, float dy) {
  const auto passed = [](float dx, float dy) { return Sides({dy > 0, dx > 0, dy < 0, dx < 0}); };
  return !(from & passed(dx, dy)) && !(to & passed(-dx, -dy));
}

}  // namespace

World::World(Isometric::Grid grid, float maxHeight, float minZSpacingToEnter, float maxJump)
    : World(grid, {{0, 0}}, maxHeight, minZSpacingToEnter, maxJump) {}

World::World(Isometric::Grid grid, const std::vector<Vec2>& areaFootprints, float maxHeight, float minZSpacingToEnter,
             float maxJump)
    : _grid(grid), _maxHeight(maxHeight), _minZSpacingToEnter(minZSpacingToEnter), _maxJump(maxJump) {
  UpdateArea(areaFootprints);
}

void World::UpdateArea(const std::vector<Vec2>& footprints) {
  if (footprints.empty()) throw std::invalid_argument("footprints: an area needs at least one");
  const auto end = [&](float Vec2::*side) {
    constexpr float MAX_SIDE = 4096;
    const float last = std::ranges::max(footprints, {}, side).*side;
    if (!(last < MAX_SIDE)) throw std::invalid_argument("footprints: the area is too large");
    return int(std::max(last, -1.f)) + 1;
  };
  const int width = end(&Vec2::x), depth = end(&Vec2::y);
  _maxWidth = width;
  _maxDepth = depth;
  _isGround.assign(_maxWidth * _maxDepth, false);
  std::vector<Vec2> cells;  // without duplicates
  for (const Vec2 cell : footprints) {
    const bool isInside = cell.x >= 0 && cell.y >= 0;
    if (isInside && std::exchange(_isGround[int(cell.y) * _maxWidth + int(cell.x)], true)) continue;
    cells.push_back(cell);
  }
  _areaFootprints = std::move(cells);
}

void World::UpdateAreaSize(const std::vector<Vec2>& footprints) {
  UpdateArea(footprints);
  Connect();
}

bool World::IsInValidArea(float x, float y) const {
  if (!(x >= 0 && x < _maxWidth && y >= 0 && y < _maxDepth)) return false;
  const int column = int(x), row = int(y);
  return column == x && row == y && _isGround[row * _maxWidth + column];
}

bool World::IsValid(Vec3 coord) const {
  return IsInValidArea(coord.x, coord.y) && coord.z >= 0 && coord.z < _maxHeight;
}

Vec2 World::GetNearestValidFootprint(float x, float y) const {
  return *std::ranges::min_element(_areaFootprints, {}, [&](Vec2 cell) { return (cell - Vec2{x, y}).Length(); });
}

Wall World::EdgeForFootprint(Vec2 c) const {
  const auto isMissing = [&](float x, float y) { return !IsValid({x, y, 0}); };
  const bool left = isMissing(c.x - 1, c.y), back = isMissing(c.x, c.y - 1);
  const bool right = isMissing(c.x + 1, c.y), front = isMissing(c.x, c.y + 1);
  return {.South = right || front, .East = back || right, .North = left || back, .West = left || front};
}

CellRef World::TryGetValue(Vec3 coord) const {
  const auto index = _placedCells.find(coord);
  return index == _placedCells.end() ? nullptr : index->second;
}

void World::Add(Vec3 coord, CellRef cell) {
  if (ContainsKey(coord)) throw std::invalid_argument("coord: there is a cell already at " + Format::Text(coord));
  Set(coord, std::move(cell));
}

void World::Set(Vec3 coord, CellRef cell) {
  if (!cell) throw std::invalid_argument("cell: null at " + Format::Text(coord));
  _placedCells[coord] = std::move(cell);
}

void World::Clear() {
  _graph.Clear();
  _placements.clear();
  _columns.clear();
  _placedCells.clear();
}

void World::Connect() {
  SortPlacements();
  NumberCeilings();
  _graph.Clear();
  for (int y = 0, column = 0; y < _maxDepth; ++y) {
    for (int x = 0; x < _maxWidth; ++x, ++column) {
      const Placement* above = nullptr;
      for (int i = _columns[column]; i < _columns[column + 1]; ++i) {
        const Placement& head = _placements[i];
        const bool hasRoom = !above || above->Top - head.Top > _minZSpacingToEnter;
        if (hasRoom && (head.Walkable || head.Sittable)) ConnectNeighbors(head, x, y);
        above = &head;
      }
    }
  }
}

void World::SortPlacements() {
  static const CellRef GROUND = std::make_shared<Cell>(Cell{.Walkable = true}), NOTHING = std::make_shared<Cell>();

  _connectedWidth = _maxWidth;
  _columns.clear();
  _placements.resize(_maxWidth * _maxDepth + _placedCells.size());
  int count = 0;
  const auto add = [&](Vec3 coord, const CellRef& cell) {
    Placement& placement = _placements[count];
    placement.Footprint = coord.Flat();
    placement.Bottom = coord.z;
    placement.Top = coord.z + cell->Height;
    if (placement.Cell != cell) placement.Cell = cell;  // usually equal, and comparing is faster than copying
    placement.Walkable = cell->Walkable;
    placement.Sittable = cell->Sittable;
    placement.Walls = Sides(cell->Wall);
    ++count;
  };

  auto next = _placedCells.begin();
  for (int y = 0; y < _maxDepth; ++y) {
    for (int x = 0; x < _maxWidth; ++x) {
      _columns.push_back(count);
      const Vec3 ground(x, y, 0);
      for (; next != _placedCells.end() && !ByColumn()(ground, next->first); ++next) {
        if (IsValid(next->first)) add(next->first, next->second);
      }
      add(ground, IsGround(x, y) ? GROUND : NOTHING);
      // Sorts the ground above an object without height that stands directly on it.
      if (count - _columns.back() < 2) continue;
      Placement& above = _placements[count - 2];
      if (above.Bottom == 0 && above.Top <= 0) std::swap(above, _placements[count - 1]);
    }
  }
  _columns.push_back(count);
  _placements.resize(count);
}

void World::NumberCeilings() {
  for (size_t column = 0; column + 1 < _columns.size(); ++column) {
    for (int i = _columns[column]; i < _columns[column + 1]; ++i) {
      int& ceiling = _placements[i].Ceiling = _columns[column];
      while (ceiling != i && _placements[ceiling].Top != _placements[i].Top) ++ceiling;
      if (ceiling != i) Log::Warning("[World] Duplicated object: " + Format::Text(CoordOf(i)));
    }
  }
}

void World::ConnectNeighbors(const Placement& head, int x, int y) {
  const auto connect = [&](int dx, int dy) { ConnectNeighbor(head, (y + dy) * _maxWidth + x + dx, dx, dy); };
  if (y > 0) {
    if (x > 0) connect(-1, -1);
    connect(0, -1);
    if (IsGround(x + 1, y - 1)) connect(1, -1);
  }
  if (x > 0) connect(-1, 0);
  if (IsGround(x + 1, y)) connect(1, 0);
  if (!IsGround(x, y + 1)) return;
  if (x > 0) connect(-1, 1);
  connect(0, 1);
  if (IsGround(x + 1, y + 1)) connect(1, 1);
}

void World::ConnectNeighbor(const Placement& head, int column, int dx, int dy) {
  const Placement* above = nullptr;
  for (int i = _columns[column]; i < _columns[column + 1]; ++i) {
    const Placement& tail = _placements[i];
    const bool isPlace = tail.Walkable || (head.Walkable && tail.Sittable);
    const bool hasRoom = !above || above->Bottom - tail.Top > _minZSpacingToEnter;
    if (isPlace && hasRoom && std::abs(head.Top - tail.Top) <= _maxJump && CanEnter(head.Walls, tail.Walls, dx, dy)) {
      _graph.Connect(head.Ceiling, tail.Ceiling, CalcEdgeCost({0, 0, head.Top}, Vec3(dx, dy, tail.Top)));
    }
    if (tail.Top < head.Top - _maxJump) break;
    above = &tail;
  }
}

float World::CalcEdgeCost(Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  const bool isDiagonal = Approximately(std::abs(way.x), std::abs(way.y)), isLevel = Approximately(way.z, 0);
  return isDiagonal || !isLevel ? 1.4142135f : 1;
}

bool World::IsGround(int x, int y) const {
  return x < _maxWidth && y < _maxDepth && _isGround[y * _maxWidth + x] && _maxHeight > 0;
}

std::span<const World::Placement> World::ColumnAt(Vec2 footprint) const {
  const auto isBefore = [](Vec2 a, Vec2 b) { return a.y != b.y ? a.y < b.y : a.x < b.x; };
  return std::ranges::equal_range(_placements, footprint, isBefore, &Placement::Footprint);
}

const World::Placement* World::CeilingAt(Vec3 coord) const {
  for (const Placement& placement : ColumnAt(coord.Flat())) {
    if (placement.Top == coord.z) return &placement;
  }
  return nullptr;
}

/// Returns the ceilings of a column, from bottom to top.
std::vector<Vec3> World::CeilingsOfColumn(Vec2 footprint) const {
  std::vector<Vec3> tops;
  for (const Placement& placement : ColumnAt(footprint)) tops.push_back({footprint, placement.Top});
  std::ranges::sort(tops, {}, &Vec3::z);
  return tops;
}

/// Calls `visit` for each ceiling whose top, or bottom if `height` says so, is drawn at this position.
void World::VisitAt(Vec3 position, float Placement::*height, const auto& visit) const {
  const Vec3 ground = _grid.PositionToCoord(position, 0);
  Vec3 cell = ground;
  const auto check = [&](int i) {
    const Placement& placement = _placements[i];
    const Vec3 coord(placement.Footprint, placement.*height);
    if (coord.z != cell.z) cell = _grid.PositionToCoord(position, coord.z);
    if (placement.Ceiling == i && ApproxEqual(coord, cell)) visit(placement);
  };
  // Greater heights are drawn further up in the same screen column. So each row has only a few columns that can cover
  // the position, and each of these only a small range of heights.
  constexpr float MARGIN = 2;
  const float half = _grid.HalfCellSize().y + MARGIN;
  const float aside = ground.x - ground.y, end = float(_connectedWidth);
  const auto column = [&](float x) { return int(std::max(0.f, std::min(end, x))); };
  const int rows = (int(_columns.size()) - 1) / std::max(1, _connectedWidth);
  for (int row = 0; row < rows; ++row) {
    const int last = column(float(row) + aside + 3);
    for (int x = column(float(row) + aside - 2); x < last; ++x) {
      const float above = position.y - _grid.CoordToPosition(float(x), float(row)).y;
      const float least = (above - half) / _grid.Scale(), most = (above + half) / _grid.Scale();
      if (most < 0) continue;
      const int index = row * _connectedWidth + x;
      for (int i = _columns[index]; i < _columns[index + 1]; ++i) {
        if (const float z = _placements[i].*height; z >= least && z <= most) check(i);
      }
    }
  }
}

/// Orders from the lowest row on the screen to the highest, and within a row from top to bottom.
static bool IsInFront(Vec3 a, Vec3 b) {
  const float rowA = a.x + a.y, rowB = b.x + b.y;
  return rowA != rowB ? rowA > rowB : a.z > b.z;
}

const World::Placement* World::FrontmostAt(Vec3 position, float Placement::*height, const auto& isCandidate) const {
  const Placement* front = nullptr;
  VisitAt(position, height, [&](const Placement& placement) {
    const auto coord = [&](const Placement& one) { return Vec3(one.Footprint, one.*height); };
    if (isCandidate(placement) && (!front || IsInFront(coord(placement), coord(*front)))) front = &placement;
  });
  return front;
}

static bool Any(const auto&) { return true; }

std::vector<Vec3> World::FindCeilingCoordsByPosition(Vec3 position) const {
  std::vector<Vec3> found;
  VisitAt(position, &Placement::Top, [&](const Placement& ceiling) { found.push_back(ceiling.Standing()); });
  std::ranges::sort(found, IsInFront);
  return found;
}

Vec3 World::FindCeilingCoordByPosition(Vec3 position) const {
  const Placement* const ceiling = FrontmostAt(position, &Placement::Top, Any<Placement>);
  return ceiling ? ceiling->Standing() : _grid.PositionToCoord(position, 0);
}

Vec3 World::FindAttachableCeilingCoordByPosition(Vec3 position) const {
  const Placement* const ceiling = FrontmostAt(position, &Placement::Top, Any<Placement>);
  return ceiling && ceiling->Cell->Attachable ? ceiling->Standing() : _grid.PositionToCoord(position, 0);
}

std::optional<Vec3> World::FindDestinationableCoordByPosition(Vec3 position) const {
  const Placement* const ceiling = FrontmostAt(position, &Placement::Top, std::mem_fn(&Placement::CanHold));
  return ceiling ? std::optional(ceiling->Standing()) : std::nullopt;
}

std::optional<Vec3> World::FindZDestinationableCoord(Vec3 coord) const {
  const Vec3 position = _grid.CoordToPosition(coord);
  std::optional<Vec3> highest;
  for (const Placement& placement : ColumnAt(coord.Flat())) {
    const Vec3 top = placement.Standing();
    const bool isHigher = !highest || top.z > highest->z;
    if (isHigher && CanMove(top) && _grid.Contains(top, position)) highest = top;
  }
  return highest;
}

std::optional<std::pair<Vec3, CellRef>> World::FindMostForwardPlacedCellByPosition(Vec3 position) const {
  const Placement* const front = FrontmostAt(position, &Placement::Bottom, Any<Placement>);
  if (!front) return std::nullopt;
  const Vec3 coord(front->Footprint, front->Bottom);
  const CellRef cell = TryGetValue(coord);
  if (!cell) return std::nullopt;
  return std::pair(coord, cell);
}

bool World::CanMove(Vec3 coord) const {
  const Placement* ceiling = CeilingAt(coord);
  return ceiling && ceiling->CanHold();
}

CellRef World::TryGetValueByCeilingCoord(Vec3 coord) const {
  const Placement* ceiling = CeilingAt(coord);
  return ceiling ? ceiling->Cell : nullptr;
}

Vec3 World::FindLandingCoord(Vec3 coord) const {
  const Vec2 column(std::nearbyint(coord.x), std::nearbyint(coord.y));
  const bool isWhole = Approximately(column.x, coord.x) && Approximately(column.y, coord.y);
  for (const Vec3 ceiling : std::views::reverse(CeilingsOfColumn(column))) {
    if (isWhole && ceiling.z <= coord.z) return ceiling;
  }
  return coord.Flat();
}

std::optional<Vec3> World::FindZNearestWalkableCoord(Vec3 coord) const {
  if (CanMove(coord)) return coord;
  for (const Vec3 ceiling : CeilingsOfColumn(coord.Flat())) {
    if (CanMove(ceiling)) return ceiling;
  }
  return std::nullopt;
}

std::vector<Vec3> World::FindNeighborSquareCeilingCoords(Vec3 coord) const {
  constexpr float NEIGHBOR_Z_THRESHOLD = 10;
  std::vector<Vec3> found;
  const Placement* ceiling = CeilingAt(coord);
  if (!ceiling) return found;
  for (const auto& step : _graph.EqualRange(ceiling->Ceiling)) {
    const Vec3 tail = CoordOf(step.Tail);
    const bool isStraight = tail.x == coord.x || tail.y == coord.y;
    if (isStraight && std::abs(tail.z - coord.z) < NEIGHBOR_Z_THRESHOLD) found.push_back(tail);
  }
  return found;
}

std::optional<World::Path> World::FindPath(Vec3 from, Vec3 to) const {
  if (ApproxEqual(from, to)) return Path();
  const Placement *start = CeilingAt(from), *goal = CeilingAt(to);
  if (!start || !goal) return std::nullopt;

  // Avatars sit down directly, even if the graph has no step to the seat. A seat that can carry objects also requires a
  // path.
  const Vec3 way = to - from;
  const bool canSit = goal->Sittable && std::abs(way.x) <= 1 && std::abs(way.y) <= 1 && std::abs(way.z) <= _maxJump &&
                      CanEnter(start->Walls, goal->Walls, way.x, way.y);
  if (canSit && !goal->Cell->Attachable) return Path{to};

  const auto manhattanDistance = [&](int a, int b) {
    const Placement &p = _placements[a], &q = _placements[b];
    return std::abs(p.Top - q.Top) +
           (std::abs(p.Footprint.x - q.Footprint.x) + std::abs(p.Footprint.y - q.Footprint.y));
  };
  const auto ceilings = Graph::Pathfinding<int>::AstarSearch(_graph, start->Ceiling, goal->Ceiling, manhattanDistance);
  if (!ceilings) return std::nullopt;
  if (canSit) return Path{to};
  Path path;
  for (const int ceiling : *ceilings) path.push_back(CoordOf(ceiling));
  return path;
}

std::optional<World::Path> World::FindZNearestStandingCoord(Vec3 from, Vec3 to) const {
  if (_placements.empty()) return std::nullopt;
  if (auto path = FindPath(from, to)) return path;
  for (const Vec3 ceiling : CeilingsOfColumn(to.Flat())) {
    if (auto path = FindPath(from, ceiling)) return path;
  }
  return std::nullopt;
}

}  // namespace TobuKit::Isometric
