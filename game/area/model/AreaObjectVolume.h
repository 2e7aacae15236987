#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Column above one cell: `Height` units, starting at the cell's z.
struct VolumeUnit {
  Vec3 Coord;
  float Height = 0;

  bool operator==(const VolumeUnit&) const = default;
  bool Intersects(const VolumeUnit& other) const;
  std::string ToString() const;
};

/// Space that an object occupies.
class AreaObjectVolume {
 public:
  std::vector<VolumeUnit> Units;

  AreaObjectVolume() = default;
  AreaObjectVolume(Vec3 coord, float height) : Units{{coord, height}} {}
  explicit AreaObjectVolume(std::vector<VolumeUnit> units) : Units(std::move(units)) {}

  void Add(Vec3 coord, float height) { Units.push_back({coord, height}); }
  void Merge(const AreaObjectVolume& other);

  /// Returns the cell of the first own unit that overlaps a unit of `other`, or nullopt. `ownOffset` raises the units
  /// of this object, `otherOffset` those of `other`.
  std::optional<Vec3> GetIntersection(const AreaObjectVolume& other, float ownOffset = 0, float otherOffset = 0) const;
  bool Intersects(const AreaObjectVolume& other, float ownOffset = 0, float otherOffset = 0) const {
    return GetIntersection(other, ownOffset, otherOffset).has_value();
  }
  std::string ToString() const;
};

}  // namespace Halvo
