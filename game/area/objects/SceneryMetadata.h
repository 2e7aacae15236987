#pragma once
#include <optional>
#include <vector>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Position of a scenery picture, for example {"x": 0, "y": -302}: in half world units from the upper corner of the
/// area.
struct ReplaceFurnitureImageMetadata {
  int32_t X = 0, Y = 0;

  ReplaceFurnitureImageMetadata() = default;
  explicit ReplaceFurnitureImageMetadata(const Json& rectangle);
};

/// Positions of the ground's pictures, for example {"base": {"x": 0, "y": -132}, "front": {"x": 0, "y": -212}}
struct FoundationMetadata {
  std::optional<ReplaceFurnitureImageMetadata> Base, Front;

  explicit FoundationMetadata(const Json& document);
};

/// Pictures of a sky by day ("am") and by night ("pm"), and the colour gradient behind them:
///
///   {"am": {"x": 0, "y": 955, "color": [{"r": 87, "g": 180, "b": 230, "rampPoint": 100}, {..., "rampPoint": 40},
///                                       {..., "rampPoint": 0}]}, "pm": {...}}
struct SkyMetadata {
  struct SkyColor {
    float R = 0, G = 0, B = 0;  // from 0 to 255
    float RampPoint = 0;        // position as percentage of the sky's height
  };
  struct SkyTimeMetadata : ReplaceFurnitureImageMetadata {
    std::vector<SkyColor> ColorList;

    explicit SkyTimeMetadata(const Json& slot);
  };
  std::optional<SkyTimeMetadata> Am, Pm;

  explicit SkyMetadata(const Json& document);
};

}  // namespace Halvo
