#pragma once
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// State that the garden's tools keep between requests.
class AreaUIModel {
 public:
  // ---- Planting
  bool IsShowedPlantTutorial = false, IsShowedWaterTutorial = false, IsShowedHarvestTutorial = false;
  bool IsFirstOpenPlantListAfterPlantMode = false;  // whether to open the tab "vegetable" if no plant is recommended
  /// Latest page of the plant list; its type is the shown tab.
  std::shared_ptr<Halvo::ItemListGardenItemData> ItemListGardenItemData;
  int PlantPrice = 0;  // price of each chosen plant in zoru

  std::shared_ptr<UserItemData> ItemInUse;  // item that SelectMode::Item uses on plants

  // ---- Items with an immediate effect on plants; each field holds the item that its button uses
  std::shared_ptr<UserItemData> GridsBoostItemMergeData, GridsLuckItemMergeData, GridsShizukusanItemMergeData;

  // ---- Notification badges
  std::shared_ptr<NotificationBadgeData> FishingTextNotificationData;
  std::shared_ptr<Halvo::NotificationGardenMenuData> NotificationGardenMenuData;

  void SetItemListGardenItemData(std::shared_ptr<Halvo::ItemListGardenItemData> data) {
    ItemListGardenItemData = std::move(data);
  }
  void ResetItemListGardenItemData() { ItemListGardenItemData = nullptr; }
  /// Picks one item of each kind: the most numerous one while `isEventLock` (only what the current quest needs can be
  /// used), otherwise the first. Expired items are ignored.
  void SetUserItemListData(const UserItemListData& data, bool isEventLock);
};

}  // namespace Halvo
