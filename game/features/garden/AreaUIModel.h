#pragma once
#include <map>

#include "game/area/objects/FurnitureMetadata.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Furniture.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// What the tools of a garden remember between requests.
class AreaUIModel {
 public:
  // ---- plants
  bool IsShowedPlantTutorial = false, IsShowedWaterTutorial = false, IsShowedHarvestTutorial = false;
  bool IsFirstOpenPlantListAfterPlantMode = false;                        // its first page is on the way
  std::shared_ptr<Halvo::ItemListGardenItemData> ItemListGardenItemData;  // the last reply; its type is the tab shown

  // ---- items that act at once: one stands for each kind
  std::shared_ptr<UserItemData> GridsBoostItemMergeData, GridsLuckItemMergeData, GridsShizukusanItemMergeData;

  // ---- badges
  std::shared_ptr<NotificationBadgeData> FishingTextNotificationData;
  std::shared_ptr<Halvo::NotificationGardenMenuData> NotificationGardenMenuData;

  // ---- furniture, while the player furnishes
  bool IsNeedResetFurnitureList = false;
  std::string CurrentFurnitureTabkey, CurrentFurnitureSearchWord;
  std::shared_ptr<AreaSoilMixCheckData> EnableSoilData;  // none: not known yet
  int EnableFurnitureMax = 500;
  int EnableFurnitureNum = 0;  // how many can still be put
  bool EnableOtherPortal = false;
  std::string UseBackground, UseFoundation, UseForeground, UseLandSky;  // the scenery that the garden has
  std::shared_ptr<Halvo::UserFurnitureTargetListData> UserFurnitureTargetListData;
  std::map<std::string, int> FurnitureEditQuantityDic;  // put since the player began, less what was taken away
  std::map<std::string, FurnitureDescription> FurnitureMetaDataDic;
  DataList<FurnitureData> AreaFurnitureDataList;  // of pieces that stand in the garden

  void SetItemListGardenItemData(std::shared_ptr<Halvo::ItemListGardenItemData> data) {
    ItemListGardenItemData = std::move(data);
  }
  void ResetItemListGardenItemData() { ItemListGardenItemData = nullptr; }
  /// While an event locks things, the item of which there are most stands for its kind, else the first.
  void SetUserItemListData(const UserItemListData& data, bool isEventLock);

  void SetFurnitureListPageData(std::shared_ptr<Halvo::UserFurnitureTargetListData> data);
  /// Null for a page that was never received.
  const DataList<FurnitureData>* GetFurnitures(int page) const;
  void ResetListFurnitureListPageData();
  std::shared_ptr<FurnitureData> GetFurnitureData(const std::string& code) const;
  /// How many of them can still be put.
  int GetUsableFurnitureQuantity(const std::string& code);
  void UpdateFurnitureFavoriteData(const FurnitureData& item);

 private:
  std::string* SceneryOf(std::string_view category);

  OrderedMap<DataList<FurnitureData>, int> _furnitureListData;  // by page
};

}  // namespace Halvo
