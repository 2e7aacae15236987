#pragma once
#include <map>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Sizes and offsets of the pictures of a plant, from its description on the content host:
///
///   {"level2": {"x": 0, "y": -90, "width": 60, "height": 80}, "level3": {...}}
///
/// Keys are named after the pictures, which start at level 0: "level2" is shown at growth level 3, "level3" at level 4.
struct PlantMetadata {
  struct PlantImageMetadata {
    float X = 0;
    float Y = 0;                  // upper edge of the picture, measured down from the centre of the cell
    float Width = 0, Height = 0;  // size of the drawn rectangle, at the lower left corner of the picture
  };
  std::map<int, PlantImageMetadata> ImageMetadata;

  PlantMetadata() = default;
  /// Throws JsonError if a value is invalid.
  explicit PlantMetadata(const Json& document);
  /// Returns the data for a growth level, from 1. Levels 1 and 2 are the same for all plants. Throws JsonError if the
  /// level is missing.
  const PlantImageMetadata& GetImageMetadataForLevel(int level) const;
};

}  // namespace Halvo
