#pragma once
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// What the garden treats in a way of its own.
struct FurnitureCategories {
  /// There is one of each kind, and choosing another replaces it.
  static bool IsScenery(std::string_view category) {
    return category == "landsky" || category == "background" || category == "foreground" || category == "foundation";
  }
  static bool IsScenery(const FurnitureData& item) { return IsScenery(item.Category); }
  static bool IsSoil(std::string_view code) { return code.starts_with("soil_"); }
  static bool IsPortal(std::string_view code) { return code.starts_with("furniture_portal_garden"); }
  static bool IsOtherPortal(std::string_view code) { return code.starts_with("furniture_otherportal_garden"); }
  /// Some pieces belong only into other places.
  static bool FitsGarden(const FurnitureData& item) {
    return item.PlaceAreas.empty() || std::ranges::find(item.PlaceAreas, "land") != item.PlaceAreas.end();
  }
};

}  // namespace Halvo
