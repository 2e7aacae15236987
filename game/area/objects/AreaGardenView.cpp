#include "game/area/objects/AreaGardenView.h"

#include "engine/base/Format.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/objects/PathLineRenderer.h"
#include "game/core/services/Logger.h"

namespace Halvo {

AreaGardenView::AreaGardenView(Isometric::World& world, Node& soilLayer, Node& objectsLayer)
    : _world(world), _soilLayer(soilLayer), _objectsLayer(objectsLayer) {}
AreaGardenView::~AreaGardenView() = default;

// ---- Adding and removing

static Coordinate Ground(Vec3 coord) { return {int32_t(coord.x), int32_t(coord.y)}; }

std::vector<AreaGardenView::Occupant>& AreaGardenView::Column(Vec3 coord) { return _columns[Ground(coord)]; }

const std::vector<AreaGardenView::Occupant>* AreaGardenView::FindColumn(Vec3 coord) const {
  const auto column = _columns.find(Ground(coord));
  return column == _columns.end() ? nullptr : &column->second;
}

bool AreaGardenView::Add(Vec3 coord, IPlaceChangableObject& object) {
  ILogger& log = Logger::GetLogger(LoggerType::AreaGarden);
  const bool isSoil = object.Kind() == CellType::Soil;
  object.LogicalCoord = coord;
  object.Host().SetParent(isSoil ? &_soilLayer : &_objectsLayer);
  object.SetLocalCoord(coord);
  const auto [place, isNew] = _objects.try_emplace(object.Id(), Entry{object, object.Cells(), coord, isSoil});
  if (!isNew) {
    log.Error("Duplicated Key - id: ", object.Id(), " name: ", object.Code());
    return false;
  }
  const Entry& entry = place->second;
  bool fits = true;
  for (auto& cell : entry.Cells) {
    const Vec3 at = coord + cell->Coord;
    auto& column = Column(at);
    const Occupant own{&entry, cell, int32_t(at.z)};
    fits &= std::ranges::none_of(column, [&](auto& o) { return o.Z == own.Z && o.Owner->IsSoil == isSoil; });
    column.push_back(own);
    if (object.Kind() == CellType::Plant) continue;  // avatars walk on the cell of the plant's soil
    if (_world.ContainsKey(at)) fits = false;
    else _world.Add(at, cell);
  }
  if (!fits) log.Error("Duplicated Key - coord: ", Format::Text(coord), " name: ", object.Code());
  return fits;
}

void AreaGardenView::RemoveObjectById(uint64_t id) {
  const auto found = _objects.find(id);
  if (found == _objects.end()) return;
  const Entry& entry = found->second;
  for (auto& cell : entry.Cells) {
    const Vec3 at = entry.Coord + cell->Coord;
    _world.Remove(at, cell);
    std::erase_if(Column(at), [&](auto& occupant) { return occupant.Owner == &entry; });
    AddHiddenObject(at);
  }
  _objects.erase(found);
}

/// Puts an object whose cell was occupied into the world, now that the cell is free.
void AreaGardenView::AddHiddenObject(Vec3 coord) {
  if (_world.ContainsKey(coord)) return;
  for (const Occupant& occupant : Column(coord)) {
    const auto* const object = occupant.Owner->Object.Get();
    if (occupant.Z == int32_t(coord.z) && object && object->Kind() != CellType::Plant) {
      return _world.Add(coord, occupant.Cell);
    }
  }
}

void AreaGardenView::ResetObjects(bool isResetAvatar) {
  for (auto& [id, entry] : _objects) {
    if (entry.Object) entry.Object->Destroy();
  }
  _columns.clear();
  _objects.clear();
  _world.Clear();
  if (isResetAvatar) ResetAvatars();
}

// ---- Looking up objects

IPlaceChangableObject* AreaGardenView::GetObjectById(uint64_t id) const {
  const auto found = _objects.find(id);
  return found == _objects.end() ? nullptr : found->second.Object.Get();
}

AreaGardenView::Objects AreaGardenView::GetObjectsByCoord(Vec3 coord) const {
  Objects found;
  const auto* const column = FindColumn(coord);
  if (!column) return found;
  for (const bool isSoil : {false, true}) {
    for (const Occupant& occupant : *column) {
      IPlaceChangableObject* const object = occupant.Owner->Object.Get();
      if (!object || occupant.Z != int32_t(coord.z) || occupant.Owner->IsSoil != isSoil) continue;
      found.push_back(object);
      break;
    }
  }
  return found;
}

IPlaceChangableObject* AreaGardenView::GetObjectByCoord(Vec3 coord) const {
  const Objects objects = GetObjectsByCoord(coord);
  return objects.empty() ? nullptr : objects.front();
}

IPlaceChangableObject* AreaGardenView::GetObjectByPosition(Vec3 position) const {
  IPlaceChangableObject* seen = nullptr;
  std::tuple<int, int, float> front;
  for (auto& [id, entry] : _objects) {
    auto* const object = entry.Object.Get();
    if (!object || !object->Host().Active()) continue;
    for (const auto* const sprite : object->Host().FindAllInSubtree<SpriteRenderer>()) {
      const std::tuple place(sprite->SortingLayer.Index(), sprite->Order, -sprite->Host().GetWorldTransform().Depth);
      if ((seen && place < front) || !sprite->Covers(position.Flat())) continue;
      seen = object;
      front = place;
    }
  }
  return seen;
}

CellType AreaGardenView::GetCellType(Vec3 coord) const {
  const auto* const object = GetObjectByCoord(coord);
  return object ? object->Kind() : CellType::Empty;
}

std::vector<std::pair<Vec3, IPlaceChangableObject*>> AreaGardenView::All() const {
  std::vector<std::pair<Vec3, IPlaceChangableObject*>> all;
  all.reserve(_objects.size());
  for (const bool isSoil : {false, true}) {
    for (auto& [id, entry] : _objects) {
      if (entry.IsSoil == isSoil && entry.Object) all.emplace_back(entry.Coord, entry.Object.Get());
    }
  }
  return all;
}

/// Returns the extra space that must stay free above `object`: room for an avatar above soils and plants, and above the
/// entrance unless `other` can be walked on.
static float RequiredClearance(const IPlaceChangableObject& object, const Isometric::Cell& other) {
  const bool isNeeded = object.IsSoilOrPlant() || (object.Code() == PORTAL && !other.Walkable);
  return isNeeded ? AreaConstant::AvatarHeight + 1 : 0;
}

std::pair<Vec3, IPlaceChangableObject*> AreaGardenView::GetObjectIntersection(const AreaObjectGroup& target) const {
  for (const auto* const member : target.Members()) {
    for (auto& cell : member->Cells()) {
      const Vec3 coord = member->DisplayCoord(*cell);
      const auto* const column = FindColumn(coord);
      if (!column) continue;
      for (const Occupant& occupant : *column) {
        IPlaceChangableObject* const object = occupant.Owner->Object.Get();
        if (!object) continue;
        const VolumeUnit own{coord, cell->Height + RequiredClearance(*member, *occupant.Cell)};
        const VolumeUnit other{{coord.Flat(), float(occupant.Z)},
                               occupant.Cell->Height + RequiredClearance(*object, *cell)};
        if (own.Intersects(other)) return {coord, object};
      }
    }
  }
  return {};
}

// ---- Paths

std::optional<AreaGardenView::Path> AreaGardenView::FindAvaterMovablePath(Vec3 from, Vec3 to) const {
  auto start = _world.FindZDestinationableCoord(from);
  if (!start) start = _world.FindZNearestWalkableCoord(from);
  return _world.FindPath(start.value_or(from), _world.FindZDestinationableCoord(to).value_or(to));
}

std::optional<AreaGardenView::Path> AreaGardenView::FindReachablePath(Vec3 from,
                                                                      const std::vector<Vec3>& toCandidates) const {
  for (const Vec3 to : toCandidates) {
    auto path = FindAvaterMovablePath(from, to);
    if (path && !path->empty()) return path;
  }
  return std::nullopt;
}

void AreaGardenView::EnablePathLineRendering() {
  _pathRenderer = std::make_unique<PathLineRenderer>(_world.Grid(), _objectsLayer);
}
void AreaGardenView::DisablePathLineRendering() { _pathRenderer.reset(); }
void AreaGardenView::DrawPath(const Path& path) {
  if (_pathRenderer) _pathRenderer->Render(path);
}

}  // namespace Halvo
