#pragma once
#include <boost/container/static_vector.hpp>
#include <map>
#include <unordered_map>

#include "game/area/objects/AreaObjectGroup.h"

namespace Halvo {

class AreaAvatarView;
class PathLineRenderer;

/// All that stands in one world of an area: furniture, plots, plants and characters, by id and by cell. It keeps the
/// cells of the world like those of the furniture and plots here. The area has two of them: one for what stands there,
/// and one for what is being moved.
///
/// A plant stands on the cell of its plot. Where only one of them is asked for, it is the plant.
class AreaGardenView {
 public:
  using Objects = boost::container::static_vector<IPlaceChangableObject*, 2>;
  using Path = Isometric::World::Path;

  AreaGardenView(Isometric::World& world, Node& soilLayer, Node& objectsLayer);
  ~AreaGardenView();
  Isometric::World& World() const { return _world; }

  // ---- what comes and goes. The walkable world follows with its next Connect.
  /// False, and a line in the log, if one of its cells is taken. It is there all the same and hides behind what came
  /// first, so that nothing that a player owns gets lost.
  bool Add(Vec3 coord, IPlaceChangableObject& object);
  /// Takes away just the cells that it had when it came. It stays alive.
  void RemoveObjectById(uint64_t id);
  /// Destroys all things.
  void ResetObjects(bool isResetAvatar);

  // ---- what is where
  IPlaceChangableObject* GetObjectById(uint64_t id) const;
  template <class T> T* GetObjectById(uint64_t id) const { return dynamic_cast<T*>(GetObjectById(id)); }
  /// The plant or the furniture of the cell, then the plot.
  Objects GetObjectsByCoord(Vec3 coord) const;
  IPlaceChangableObject* GetObjectByCoord(Vec3 coord) const;
  template <class T> T* GetObjectByCoord(Vec3 coord) const {
    for (IPlaceChangableObject* const object : GetObjectsByCoord(coord)) {
      if (T* const found = dynamic_cast<T*>(object)) return found;
    }
    return nullptr;
  }
  /// The front-most thing whose picture is seen at this point of the world, or null.
  IPlaceChangableObject* GetObjectByPosition(Vec3 position) const;
  CellType GetCellType(Vec3 coord) const;
  /// With the cells where they stand. Plots come last.
  std::vector<std::pair<Vec3, IPlaceChangableObject*>> All() const;
  /// The first thing that shares some room with the group, and the group's cell there. Null if there is none.
  std::pair<Vec3, IPlaceChangableObject*> GetObjectIntersection(const AreaObjectGroup& target) const;

  // ---- the ground
  bool IsInAvailableArea(Vec3 coord) const { return _world.IsValid(coord); }
  Isometric::Wall EdgeForFootprint(Vec2 footprint) const { return _world.EdgeForFootprint(footprint); }
  Vec2 GetNearestValidFootprint(float x, float y) const { return _world.GetNearestValidFootprint(x, y); }

  // ---- characters
  void AddAvatar(const std::string& id, AreaAvatarView& avatar, Vec3 coord);
  /// Some are kept for the next time. False if nobody has this id.
  bool RemoveAvatar(const std::string& id, bool isForceRemove);
  /// One that was kept, or null. It is no longer kept then.
  AreaAvatarView* TakeCacheAvatar(const std::string& code);
  AreaAvatarView* GetAvatar(const std::string& id) const;
  bool IsSomebodyAt(Vec3 coord) const;
  std::vector<AreaAvatarView*> GetAnimalAvatars() const;
  void ShowAllNpcNameLabel() { SetNameLabels(true); }
  void HideAllNpcNameLabel() { SetNameLabels(false); }
  void OnMoveCamera();

  // ---- their ways
  /// Empty if it is there, none if it can't get there.
  std::optional<Path> FindAvaterMovablePath(Vec3 from, Vec3 to) const;
  /// To the first of the cells that it can get to.
  std::optional<Path> FindReachablePath(Vec3 from, const std::vector<Vec3>& toCandidates) const;
  /// For developers: shows the last ways that were drawn.
  void EnablePathLineRendering();
  void DisablePathLineRendering();
  void DrawPath(const Path& path);

 private:
  /// A thing with the cells that it had when it came.
  struct Entry {
    WeakRef<IPlaceChangableObject> Object;
    std::vector<Isometric::CellRef> Cells;
    Vec3 Coord;
    bool IsSoil;
  };
  /// What an entry has above one cell of the ground.
  struct Occupant {
    const Entry* Owner;
    Isometric::CellRef Cell;
    int32_t Z;
  };

  std::vector<Occupant>& Column(Vec3 coord);
  void ShowHidden(Vec3 coord);
  const std::vector<Occupant>* FindColumn(Vec3 coord) const;
  void ResetAvatars();
  void SetNameLabels(bool on);

  Isometric::World& _world;
  Node &_soilLayer, &_objectsLayer;
  std::map<uint64_t, Entry> _objects;
  std::unordered_map<Coordinate, std::vector<Occupant>> _columns;  // by the cell on the ground
  std::map<std::string, WeakRef<AreaAvatarView>> _avatars;
  std::unique_ptr<PathLineRenderer> _pathRenderer;
};

}  // namespace Halvo
