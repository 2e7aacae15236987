#pragma once
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// What the tools of a garden remember between requests.
class AreaUIModel {
 public:
  // ---- plants
  bool IsShowedPlantTutorial = false, IsShowedWaterTutorial = false, IsShowedHarvestTutorial = false;
  bool IsFirstOpenPlantListAfterPlantMode = false;                        // none recommended: vegetables
  std::shared_ptr<Halvo::ItemListGardenItemData> ItemListGardenItemData;  // the last reply; its type is the tab shown
  int PlantPrice = 0;                                                     // of the one that is chosen

  // ---- items that act at once: one stands for each kind
  std::shared_ptr<UserItemData> GridsBoostItemMergeData, GridsLuckItemMergeData, GridsShizukusanItemMergeData;

  // ---- badges
  std::shared_ptr<NotificationBadgeData> FishingTextNotificationData;
  std::shared_ptr<Halvo::NotificationGardenMenuData> NotificationGardenMenuData;

  void SetItemListGardenItemData(std::shared_ptr<Halvo::ItemListGardenItemData> data) {
    ItemListGardenItemData = std::move(data);
  }
  void ResetItemListGardenItemData() { ItemListGardenItemData = nullptr; }
  /// While an event locks things, the item of which there are most stands for its kind, else the first.
  void SetUserItemListData(const UserItemListData& data, bool isEventLock);
};

}  // namespace Halvo
