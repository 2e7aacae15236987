#pragma once
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// Checks for kinds of furniture that the garden treats specially.
struct FurnitureCategories {
  /// Whether it is scenery: a garden has one piece of each such category, and another replaces it.
  static bool IsScenery(std::string_view category) {
    return category == "landsky" || category == "background" || category == "foreground" || category == "foundation";
  }
  static bool IsScenery(const FurnitureData& item) { return IsScenery(item.Category); }
  static bool IsSoil(std::string_view code) { return code.starts_with("soil_"); }
  static bool IsPortal(std::string_view code) { return code.starts_with("furniture_portal_garden"); }
  static bool IsOtherPortal(std::string_view code) { return code.starts_with("furniture_otherportal_garden"); }
  /// Returns whether the piece can be placed in gardens. Some pieces are only for other areas.
  static bool FitsGarden(const FurnitureData& item) {
    return item.PlaceAreas.empty() || std::ranges::find(item.PlaceAreas, "land") != item.PlaceAreas.end();
  }
};

}  // namespace Halvo
