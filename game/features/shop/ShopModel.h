#pragma once
#include "game/protocol/commands/Shop.h"

namespace Halvo {

/// What a shop shows: its code, the open tab and category, and the pages that have come.
class ShopModel {
 public:
  std::string CurrentShopCode, CurrentType, CurrentCategory;
  std::shared_ptr<ShopListData> ShopData;  // the last page

  void SetShopData(std::shared_ptr<ShopListData> page);
  void ResetShopData();
  std::shared_ptr<ShopListItemData> GetItem(std::string_view code) const;  // null if no page has it

 private:
  OrderedMap<DataList<ShopListItemData>, int> _itemListData;
};

struct ShopUtility {
  /// Clothes, parts of faces, and sets with some of them can be tried on.
  static bool ContainsCloth(const ShopListItemData& item);
};

/// What it looks like when it flies into the bag.
std::shared_ptr<DropData> ToDrop(const ShopItemDetailData& item);

/// The words for what tabs and categories hold. Behind an empty key is everything.
struct ShopTabTitles {
  using Titles = OrderedMap<std::string>;
  static const Titles& Cloth();
  static const Titles& GemFurniture();
  static const Titles& DivurFurniture();
  static const Titles& Expendables();
};

}  // namespace Halvo
