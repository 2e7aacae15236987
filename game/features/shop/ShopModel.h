#pragma once
#include "game/protocol/commands/Shop.h"

namespace Halvo {

/// State of a shop: its code, the selected tab and category, and the loaded pages.
class ShopModel {
 public:
  std::string CurrentShopCode, CurrentType, CurrentCategory;
  std::shared_ptr<ShopListData> ShopData;  // page that was loaded last

  void SetShopData(std::shared_ptr<ShopListData> page);
  void ResetShopData();
  std::shared_ptr<ShopListItemData> GetItem(std::string_view code) const;  // null if no loaded page has the item

 private:
  OrderedMap<DataList<ShopListItemData>, int> _itemListData;
};

struct ShopUtility {
  /// Returns whether the item, or a part of the set, is clothing or a face part, which can be tried on.
  static bool ContainsCloth(const ShopListItemData& item);
};

/// Returns the record with which a bought item flies into the bag.
std::shared_ptr<DropData> ToDrop(const ShopItemDetailData& item);

/// Titles of tabs and categories by code. The empty code stands for all goods.
struct ShopTabTitles {
  using Titles = OrderedMap<std::string>;
  static const Titles& Cloth();
  static const Titles& GemFurniture();
  static const Titles& DivurFurniture();
  static const Titles& Expendables();
};

}  // namespace Halvo
