#pragma once
#include <boost/container/flat_map.hpp>
#include <memory>
#include <optional>
#include <vector>

#include "game/foundation/graph/AdjacencyList.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace TobuKit::Isometric {

using CellRef = std::shared_ptr<Cell>;

/// The cells of all objects in an area, and the paths on which avatars can walk over them.
///
/// After adding or removing cells, call Connect(). It determines the ceilings, which are the tops of all cells and of
/// the ground, and the steps between neighbouring ones. Functions that deal with ceilings and paths use the state of
/// the last Connect().
class World {
 public:
  /// Orders cells by y, x and then from top to bottom.
  struct ByColumn {
    bool operator()(Vec3 a, Vec3 b) const { return a.y != b.y ? a.y < b.y : a.x != b.x ? a.x < b.x : a.z > b.z; }
  };
  using PlacedCells = boost::container::flat_map<Vec3, CellRef, ByColumn>;
  /// Path from the goal back to the start, so that walkers remove steps from the end.
  using Path = std::vector<Vec3>;

  /// Avatars can enter a place if more than `minZSpacingToEnter` of height is free above it. They climb and jump down
  /// at most `maxJump` per step.
  World(Isometric::Grid grid, float maxHeight, float minZSpacingToEnter, float maxJump);
  World(Isometric::Grid grid, const std::vector<Vec2>& areaFootprints, float maxHeight, float minZSpacingToEnter,
        float maxJump);

  const Isometric::Grid& Grid() const { return _grid; }

  // ---- The area: the ground cells that exist, at least one.
  void UpdateArea(const std::vector<Vec2>& footprints);
  /// Like UpdateArea(), but also calls Connect().
  void UpdateAreaSize(const std::vector<Vec2>& footprints);
  const std::vector<Vec2>& AreaFootprints() const { return _areaFootprints; }
  bool IsInValidArea(float x, float y) const;
  bool IsValid(Vec3 coord) const;
  Vec2 GetNearestValidFootprint(float x, float y) const;
  /// Returns the border of the area at this cell. Each missing neighbour closes two sides, those on its corner of the
  /// diamond.
  Wall EdgeForFootprint(Vec2 footprint) const;

  // ---- Cells of objects
  const PlacedCells& Cells() const { return _placedCells; }
  size_t Count() const { return _placedCells.size(); }
  bool ContainsKey(Vec3 coord) const { return _placedCells.contains(coord); }
  /// Returns null if there is no cell.
  CellRef TryGetValue(Vec3 coord) const;
  /// Throws if there is a cell already.
  void Add(Vec3 coord, CellRef cell);
  /// Replaces an existing cell.
  void Set(Vec3 coord, CellRef cell);
  bool Remove(Vec3 coord) { return _placedCells.erase(coord) > 0; }
  // Check for this very cell object, not for any cell with the same coordinate.
  bool Contains(Vec3 coord, const CellRef& cell) const { return cell && TryGetValue(coord) == cell; }
  bool Remove(Vec3 coord, const CellRef& cell) { return Contains(coord, cell) && Remove(coord); }
  /// Removes all cells, ceilings and steps, but keeps the area.
  void Clear();

  void Connect();
  /// Steps between ceilings. CoordOf() returns the coordinate of a ceiling.
  const Graph::AdjacencyList<int>& WalkGraph() const { return _graph; }
  Vec3 CoordOf(int ceiling) const { return {_placements[ceiling].Footprint, _placements[ceiling].Top}; }

  // ---- Ceilings at a screen position, frontmost first
  /// Returns the frontmost ceiling, or the ground cell if there is none.
  Vec3 FindCeilingCoordByPosition(Vec3 position) const;
  std::vector<Vec3> FindCeilingCoordsByPosition(Vec3 position) const;
  /// Returns the frontmost ceiling if objects can be placed on it, otherwise the ground cell.
  Vec3 FindAttachableCeilingCoordByPosition(Vec3 position) const;
  std::optional<Vec3> FindDestinationableCoordByPosition(Vec3 position) const;
  /// Returns the ceiling in the same column that is drawn where `coord` is.
  std::optional<Vec3> FindZDestinationableCoord(Vec3 coord) const;
  /// Returns null if the frontmost object at the position is the ground.
  std::optional<std::pair<Vec3, CellRef>> FindMostForwardPlacedCellByPosition(Vec3 position) const;

  // ---- Ceilings by coordinate
  /// Whether an avatar can stand or sit at `coord`.
  bool CanMove(Vec3 coord) const;
  bool IsPlacablePortalObject(Vec3 coord) const { return IsValid(coord) && CanMove(coord); }
  /// Returns the cell whose top is at `coord`, or null.
  CellRef TryGetValueByCeilingCoord(Vec3 coord) const;
  CellRef GetGround(Vec3 coord) const { return TryGetValueByCeilingCoord(coord); }
  /// Returns the highest ceiling at or below `coord`.
  Vec3 FindLandingCoord(Vec3 coord) const;
  /// Returns `coord` if avatars can stand there, otherwise the lowest ceiling in its column where they can.
  std::optional<Vec3> FindZNearestWalkableCoord(Vec3 coord) const;
  /// Returns the neighbouring ceilings that are one step away, not diagonal and of almost the same height.
  std::vector<Vec3> FindNeighborSquareCeilingCoords(Vec3 coord) const;

  /// Returns an empty path if both places are the same, or null if there is no path. For a step onto a neighbouring
  /// seat, the path contains only the seat.
  std::optional<Path> FindPath(Vec3 from, Vec3 to) const;
  /// Like FindPath(), but if the goal can't be reached, leads to the lowest ceiling in its column that can.
  std::optional<Path> FindZNearestStandingCoord(Vec3 from, Vec3 to) const;
  static float CalcEdgeCost(Vec3 from, Vec3 to);

 private:
  /// Cell of an object, or the ground. Its top is a ceiling.
  struct Placement {
    Vec2 Footprint;
    float Bottom = 0, Top = 0;
    CellRef Cell;
    // Number of its ceiling in `_graph`: the index of the first placement in the column with the same top.
    int Ceiling = 0;
    bool Walkable = false, Sittable = false;
    uint8_t Walls = 0;

    Vec3 Standing() const { return {Footprint, Top}; }
    bool CanHold() const { return Walkable || Sittable; }
  };

  // Steps of Connect()
  void SortPlacements();
  void NumberCeilings();
  void ConnectNeighbors(const Placement& head, int x, int y);
  void ConnectNeighbor(const Placement& head, int column, int dx, int dy);

  bool IsGround(int x, int y) const;
  std::span<const Placement> ColumnAt(Vec2 footprint) const;
  const Placement* CeilingAt(Vec3 coord) const;
  std::vector<Vec3> CeilingsOfColumn(Vec2 footprint) const;
  void VisitAt(Vec3 position, float Placement::*height, const auto& visit) const;
  /// Returns null if `isCandidate` returns false for all.
  const Placement* FrontmostAt(Vec3 position, float Placement::*height, const auto& isCandidate) const;

  Isometric::Grid _grid;
  float _maxHeight, _minZSpacingToEnter, _maxJump;

  std::vector<Vec2> _areaFootprints;
  int _maxWidth = 0, _maxDepth = 0;
  std::vector<char> _isGround;  // one entry per column
  PlacedCells _placedCells;

  // State of the last Connect()
  std::vector<Placement> _placements;  // by column, each from top to bottom
  std::vector<int> _columns;           // index of the first placement of each column, then their total number
  int _connectedWidth = 0;             // columns per row
  Graph::AdjacencyList<int> _graph;
};

}  // namespace TobuKit::Isometric
