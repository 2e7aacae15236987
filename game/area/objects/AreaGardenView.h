#pragma once
#include <boost/container/static_vector.hpp>
#include <map>
#include <unordered_map>

#include "game/area/objects/AreaObjectGroup.h"

namespace Halvo {

class AreaAvatarView;
class PathLineRenderer;

/// Index of all views in one Isometric::World of an area (furniture, soils, plants, avatars), by id and by cell. Adding
/// and removing objects also updates the cells of that world. An area has two of these: one for its contents, one for
/// the objects being moved in edit mode.
///
/// A plant stands on the cell of its soil. Functions that return one object per cell return the plant.
class AreaGardenView {
 public:
  using Objects = boost::container::static_vector<IPlaceChangableObject*, 2>;
  using Path = Isometric::World::Path;

  AreaGardenView(Isometric::World& world, Node& soilLayer, Node& objectsLayer);
  ~AreaGardenView();
  Isometric::World& World() const { return _world; }

  // ---- Adding and removing. Avatars find paths over new objects after the world's next Connect().
  /// Returns false and logs an error if one of the cells is occupied. The object is added anyway, behind the one that
  /// was there first, so that players never lose anything they own.
  bool Add(Vec3 coord, IPlaceChangableObject& object);
  /// Frees exactly the cells that the object had when it was added. Does not destroy the object.
  void RemoveObjectById(uint64_t id);
  /// Destroys all objects, and the avatars too if `isResetAvatar` is set.
  void ResetObjects(bool isResetAvatar);

  // ---- Looking up objects
  IPlaceChangableObject* GetObjectById(uint64_t id) const;
  template <class T> T* GetObjectById(uint64_t id) const { return dynamic_cast<T*>(GetObjectById(id)); }
  /// Returns the plant or furniture of this cell, followed by its soil.
  Objects GetObjectsByCoord(Vec3 coord) const;
  IPlaceChangableObject* GetObjectByCoord(Vec3 coord) const;
  template <class T> T* GetObjectByCoord(Vec3 coord) const {
    for (IPlaceChangableObject* const object : GetObjectsByCoord(coord)) {
      if (T* const found = dynamic_cast<T*>(object)) return found;
    }
    return nullptr;
  }
  /// Returns the frontmost object whose picture covers this world position, or null.
  IPlaceChangableObject* GetObjectByPosition(Vec3 position) const;
  CellType GetCellType(Vec3 coord) const;
  /// Returns all objects with their cells, soils last.
  std::vector<std::pair<Vec3, IPlaceChangableObject*>> All() const;
  /// Returns the first object that overlaps the group, with the cell of the group where it does. The object is null if
  /// there is none.
  std::pair<Vec3, IPlaceChangableObject*> GetObjectIntersection(const AreaObjectGroup& target) const;

  // ---- Ground
  bool IsInAvailableArea(Vec3 coord) const { return _world.IsValid(coord); }
  Isometric::Wall EdgeForFootprint(Vec2 footprint) const { return _world.EdgeForFootprint(footprint); }
  Vec2 GetNearestValidFootprint(float x, float y) const { return _world.GetNearestValidFootprint(x, y); }

  // ---- Avatars
  void AddAvatar(const std::string& id, AreaAvatarView& avatar, Vec3 coord);
  /// Destroys the avatar, or keeps it in a cache if it is the player's own or expensive to build. `isForceRemove`
  /// always destroys it. Returns false if no avatar has this id.
  bool RemoveAvatar(const std::string& id, bool isForceRemove);
  /// Removes an avatar from the cache and returns it. Null if the cache doesn't have it in the current quality.
  AreaAvatarView* TakeCacheAvatar(const std::string& code);
  AreaAvatarView* GetAvatar(const std::string& id) const;
  bool IsSomebodyAt(Vec3 coord) const;
  std::vector<AreaAvatarView*> GetAnimalAvatars() const;
  void ShowAllNpcNameLabel() { SetNameLabels(true); }
  void HideAllNpcNameLabel() { SetNameLabels(false); }
  void OnMoveCamera();

  // ---- Paths
  /// Returns an empty path if `from` and `to` are the same cell, nullopt if there is no way.
  std::optional<Path> FindAvaterMovablePath(Vec3 from, Vec3 to) const;
  /// Returns the path to the first of the candidates that can be reached.
  std::optional<Path> FindReachablePath(Vec3 from, const std::vector<Vec3>& toCandidates) const;
  /// Debugging: draws the latest paths of avatars.
  void EnablePathLineRendering();
  void DisablePathLineRendering();
  void DrawPath(const Path& path);

 private:
  /// An object with the cells it had when it was added.
  struct Entry {
    WeakRef<IPlaceChangableObject> Object;
    std::vector<Isometric::CellRef> Cells;
    Vec3 Coord;
    bool IsSoil;
  };
  /// One cell of an entry, in the column above its ground cell.
  struct Occupant {
    const Entry* Owner;
    Isometric::CellRef Cell;
    int32_t Z;
  };

  std::vector<Occupant>& Column(Vec3 coord);
  void AddHiddenObject(Vec3 coord);
  const std::vector<Occupant>* FindColumn(Vec3 coord) const;
  void ResetAvatars();
  void SetNameLabels(bool on);

  Isometric::World& _world;
  Node &_soilLayer, &_objectsLayer;
  std::map<uint64_t, Entry> _objects;
  std::unordered_map<Coordinate, std::vector<Occupant>> _columns;  // cells of all entries by ground cell
  std::map<std::string, WeakRef<AreaAvatarView>> _avatars;
  std::unique_ptr<PathLineRenderer> _pathRenderer;
};

}  // namespace Halvo
