#pragma once
#include <optional>
#include <vector>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Where a picture of the scenery lies: {"x": 0, "y": -302}, in half units of the world from the upper corner of the
/// lawn's middle.
struct ReplaceFurnitureImageMetadata {
  int32_t X = 0, Y = 0;

  ReplaceFurnitureImageMetadata() = default;
  explicit ReplaceFurnitureImageMetadata(const Json& rectangle);
};

/// {"base": {"x": 0, "y": -132}, "front": {"x": 0, "y": -212}}
struct FoundationMetadata {
  std::optional<ReplaceFurnitureImageMetadata> Base, Front;

  explicit FoundationMetadata(const Json& document);
};

/// The picture of a sky by day and by night, and the colours behind it, which run from stop to stop up to the top:
///
///   {"am": {"x": 0, "y": 955, "color": [{"r": 87, "g": 180, "b": 230, "rampPoint": 100}, {..., "rampPoint": 40},
///                                       {..., "rampPoint": 0}]}, "pm": {...}}
struct SkyMetadata {
  struct SkyColor {
    float R = 0, G = 0, B = 0;  // 0 to 255
    float RampPoint = 0;        // per cent of the height
  };
  struct SkyTimeMetadata : ReplaceFurnitureImageMetadata {
    std::vector<SkyColor> ColorList;

    explicit SkyTimeMetadata(const Json& slot);
  };
  std::optional<SkyTimeMetadata> Am, Pm;

  explicit SkyMetadata(const Json& document);
};

}  // namespace Halvo
