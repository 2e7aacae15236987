#pragma once
#include <map>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How the pictures of a plant stand on its cell. From its description on the content host:
///
///   {"level2": {"x": 0, "y": -90, "width": 60, "height": 80}, "level3": {...}}
///
/// "level2" belongs to the picture of that name, which the plant shows at its third level, and "level3" to its fourth.
struct PlantMetadata {
  struct PlantImageMetadata {
    float X = 0;
    float Y = 0;                  // of its upper edge, down from the middle of the cell
    float Width = 0, Height = 0;  // from the lower left corner of the picture
  };
  std::map<int, PlantImageMetadata> ImageMetadata;

  PlantMetadata() = default;
  /// Throws a JsonError if it makes no sense.
  explicit PlantMetadata(const Json& document);
  /// Of a growth level. The sprouts of the first two are the same for all plants. Throws if it is missing.
  const PlantImageMetadata& GetImageMetadataForLevel(int level) const;
};

}  // namespace Halvo
