#pragma once
#include "game/core/names/PartialEnum.h"

namespace Halvo {

/// Ways to edit the furniture of an area.
class EditModeType : public PartialEnum<EditModeType> {
 public:
  static EditModeType& Init() { return GetValue("init"); }
  static EditModeType& Place() { return GetValue("place"); }
  static EditModeType& ContinuousPut() { return GetValue("continuousPut"); }
  static EditModeType& HorizontalMove() { return GetValue("horizontalMove"); }
  static EditModeType& VerticalMove() { return GetValue("verticalMove"); }
  static EditModeType& FreeMove() { return GetValue("freeMove"); }
  static EditModeType& BulkRemove() { return GetValue("bulkRemove"); }
  static constexpr std::array DECLARED{Declaration{"Init", "init"},
                                       Declaration{"Place", "place"},
                                       Declaration{"ContinuousPut", "continuousPut"},
                                       Declaration{"HorizontalMove", "horizontalMove"},
                                       Declaration{"VerticalMove", "verticalMove"},
                                       Declaration{"FreeMove", "freeMove"},
                                       Declaration{"BulkRemove", "bulkRemove"}};
};

/// Kind of things that a piece of furniture can produce.
class ProductionType : public PartialEnum<ProductionType> {
 public:
  static ProductionType& Cooking() { return GetValue("cooking"); }
  static ProductionType& Craft() { return GetValue("craft"); }
  static constexpr std::array DECLARED{Declaration{"Cooking", "cooking"}, Declaration{"Craft", "craft"}};
};

/// Currency in which a shop sells.
class ShopType : public PartialEnum<ShopType> {
 public:
  static ShopType& Divur() { return GetValue("divur"); }
  static ShopType& Gem() { return GetValue("gem"); }
  static constexpr std::array DECLARED{Declaration{"Divur", "divur"}, Declaration{"Gem", "gem"}};
};

/// Paths of the game's web API.
class HttpsRequestType : public PartialEnum<HttpsRequestType> {
 public:
  static HttpsRequestType& UserLogin() { return GetValue("/login"); }
  static constexpr std::array DECLARED{Declaration{"UserLogin", "/login"}};
};

}  // namespace Halvo
