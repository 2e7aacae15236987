#include "game/area/model/AreaObjectVolume.h"

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "game/area/model/AreaUtility.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

bool VolumeUnit::Intersects(const VolumeUnit& other) const {
  return AreaUtility::IsVolumeIntersected(Coord, other.Coord, Height, other.Height);
}

std::string VolumeUnit::ToString() const {
  return StringUtility::join("{coord: ", Format::Text(Coord), ", height: ", Height, "}");
}

void AreaObjectVolume::Merge(const AreaObjectVolume& other) {
  const size_t count = other.Units.size();  // `other` may be *this
  Units.reserve(Units.size() + count);
  std::copy_n(other.Units.begin(), count, std::back_inserter(Units));
}

std::optional<Vec3> AreaObjectVolume::GetIntersection(const AreaObjectVolume& other, float ownOffset,
                                                      float otherOffset) const {
  for (const VolumeUnit& own : Units) {
    for (const VolumeUnit& one : other.Units) {
      if (AreaUtility::IsVolumeIntersected(own.Coord, one.Coord, own.Height + ownOffset, one.Height + otherOffset)) {
        return own.Coord;
      }
    }
  }
  return std::nullopt;
}

std::string AreaObjectVolume::ToString() const {
  std::vector<std::string> units;
  for (const VolumeUnit& unit : Units) units.push_back(unit.ToString());
  return "[ " + Strings::Join(units, ", ") + " ]";
}

}  // namespace Halvo
