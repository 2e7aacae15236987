#pragma once
#include <boost/container/flat_map.hpp>
#include <memory>
#include <optional>
#include <vector>

#include "game/foundation/graph/AdjacencyList.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace TobuKit::Isometric {

using CellRef = std::shared_ptr<Cell>;

/// The cells that objects have placed in an area, and the ways that avatars walk over them.
///
/// Placing and removing cells changes nothing but the placed cells. Connect then finds the standing places anew: the
/// tops of all placed cells and of the ground, called ceilings, with the steps between neighbours. All queries but
/// those for placed cells and the area answer as the last Connect found the world.
class World {
 public:
  /// Column by column, each from its highest cell down.
  struct ByColumn {
    bool operator()(Vec3 a, Vec3 b) const { return a.y != b.y ? a.y < b.y : a.x != b.x ? a.x < b.x : a.z > b.z; }
  };
  using PlacedCells = boost::container::flat_map<Vec3, CellRef, ByColumn>;
  /// From the goal back to the start: walkers take it from the end.
  using Path = std::vector<Vec3>;

  /// Avatars need more than minZSpacingToEnter of free height above a place, and climb or fall up to maxJump in a step.
  World(Isometric::Grid grid, float maxHeight, float minZSpacingToEnter, float maxJump);
  World(Isometric::Grid grid, const std::vector<Vec2>& areaFootprints, float maxHeight, float minZSpacingToEnter,
        float maxJump);

  const Isometric::Grid& Grid() const { return _grid; }

  // The area: the ground cells that exist, at least one.
  void UpdateArea(const std::vector<Vec2>& footprints);
  /// The same, and connects.
  void UpdateAreaSize(const std::vector<Vec2>& footprints);
  const std::vector<Vec2>& AreaFootprints() const { return _areaFootprints; }
  bool IsInValidArea(float x, float y) const;
  bool IsValid(Vec3 coord) const;
  Vec2 GetNearestValidFootprint(float x, float y) const;
  /// Each neighbour that is missing closes the two sides named after its corner of the diamond.
  Wall EdgeForFootprint(Vec2 footprint) const;

  // The placed cells.
  const PlacedCells& Cells() const { return _placedCells; }
  size_t Count() const { return _placedCells.size(); }
  bool ContainsKey(Vec3 coord) const { return _placedCells.contains(coord); }
  /// None if nothing is placed there.
  CellRef TryGetValue(Vec3 coord) const;
  /// Throws if there is one already.
  void Add(Vec3 coord, CellRef cell);
  /// Adds or replaces.
  void Set(Vec3 coord, CellRef cell);
  bool Remove(Vec3 coord) { return _placedCells.erase(coord) > 0; }
  // Of this very cell, not of another one at the same place.
  bool Contains(Vec3 coord, const CellRef& cell) const { return cell && TryGetValue(coord) == cell; }
  bool Remove(Vec3 coord, const CellRef& cell) { return Contains(coord, cell) && Remove(coord); }
  /// Takes away all cells and standing places and keeps the area.
  void Clear();

  void Connect();
  /// The steps between ceilings. CoordOf tells where one lies.
  const Graph::AdjacencyList<int>& WalkGraph() const { return _graph; }
  Vec3 CoordOf(int ceiling) const { return {_placements[ceiling].Footprint, _placements[ceiling].Top}; }

  // Standing places under a point of the screen, front-most first.
  /// The cell on the ground if there is none.
  Vec3 FindCeilingCoordByPosition(Vec3 position) const;
  std::vector<Vec3> FindCeilingCoordsByPosition(Vec3 position) const;
  /// The cell on the ground unless the front-most one carries objects.
  Vec3 FindAttachableCeilingCoordByPosition(Vec3 position) const;
  std::optional<Vec3> FindDestinationableCoordByPosition(Vec3 position) const;
  /// One of the same column, found where the coordinate is drawn.
  std::optional<Vec3> FindZDestinationableCoord(Vec3 coord) const;
  /// None if the front-most thing there is the ground.
  std::optional<std::pair<Vec3, CellRef>> FindMostForwardPlacedCellByPosition(Vec3 position) const;

  // Standing places by coordinate.
  /// Somebody may stand or sit there.
  bool CanMove(Vec3 coord) const;
  bool IsPlacablePortalObject(Vec3 coord) const { return IsValid(coord) && CanMove(coord); }
  /// The cell whose top it is, or none.
  CellRef TryGetValueByCeilingCoord(Vec3 coord) const;
  CellRef GetGround(Vec3 coord) const { return TryGetValueByCeilingCoord(coord); }
  /// The highest one at or below the coordinate.
  Vec3 FindLandingCoord(Vec3 coord) const;
  /// The coordinate itself, or else the lowest place of its column where somebody may stand.
  std::optional<Vec3> FindZNearestWalkableCoord(Vec3 coord) const;
  /// Those one straight and nearly level step away.
  std::vector<Vec3> FindNeighborSquareCeilingCoords(Vec3 coord) const;

  /// Empty if the two are the same, none if there is no way. Of a step onto a seat it holds only the seat.
  std::optional<Path> FindPath(Vec3 from, Vec3 to) const;
  /// If there is no way: one to the lowest place of the goal's column that can be reached.
  std::optional<Path> FindZNearestStandingCoord(Vec3 from, Vec3 to) const;
  static float CalcEdgeCost(Vec3 from, Vec3 to);

 private:
  /// A placed cell, or the ground of a column. Its top is a standing place, a ceiling.
  struct Placement {
    Vec2 Footprint;
    float Bottom = 0, Top = 0;
    CellRef Cell;
    int Ceiling = 0;  // the place of the first one with this top, which is its number in the walk graph
    bool Walkable = false, Sittable = false;
    uint8_t Walls = 0;

    Vec3 Standing() const { return {Footprint, Top}; }
    bool CanHold() const { return Walkable || Sittable; }
  };

  // Connect's steps
  void ArrangePlacements();
  void NameCeilings();
  void ConnectNeighbors(const Placement& head, int x, int y);
  void ConnectNeighbor(const Placement& head, int column, int dx, int dy);

  bool IsGround(int x, int y) const;
  std::span<const Placement> ColumnAt(Vec2 footprint) const;
  const Placement* CeilingAt(Vec3 coord) const;
  std::vector<Vec3> CeilingsOfColumn(Vec2 footprint) const;
  void VisitUnder(Vec3 position, float Placement::*height, const auto& visit) const;
  /// Null if there is none that counts.
  const Placement* FrontMostUnder(Vec3 position, float Placement::*height, const auto& counts) const;

  Isometric::Grid _grid;
  float _maxHeight, _minZSpacingToEnter, _maxJump;

  std::vector<Vec2> _areaFootprints;
  int _maxWidth = 0, _maxDepth = 0;
  std::vector<char> _isGround;  // by column
  PlacedCells _placedCells;

  // As the last Connect found them
  std::vector<Placement> _placements;  // column by column, each from its highest object down to the ground
  std::vector<int> _columns;           // where each begins, and the end
  int _connectedWidth = 0;             // columns of a row
  Graph::AdjacencyList<int> _graph;
};

}  // namespace TobuKit::Isometric
