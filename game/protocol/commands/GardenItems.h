#pragma once
// Commands for seeds and plants that the player can put into soil.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/PlantData.h"

namespace Halvo {

struct GardeningItemPriceData : ResponseData {
  int32_t Coin = 0, TesselCoin = 0, OriginalPrice = 0;

  void Describe(auto& field) { FIELDS(field, Coin, TesselCoin, OriginalPrice); }
};

/// Plant that grows from a seed.
struct GardeningItemPlantData : ResponseData {
  std::vector<std::string> Tags;
  std::shared_ptr<PlantTimeData> Time;
  std::shared_ptr<GardeningItemPlantData> Plant;

  void Describe(auto& field) { FIELDS(field, Tags, Time, Plant); }
};

struct GardeningItemCondition : Record {
  std::string Type, Description, Quest;

  void Describe(auto& field) { FIELDS(field, Type, Description, Quest); }
};

struct GardeningItemData : BaseItemData {
  std::shared_ptr<GardeningItemPriceData> Price;
  std::vector<std::string> Flags;
  std::shared_ptr<GardeningItemPlantData> Plant;
  bool IsLocked = false;
  std::string Category;
  DataList<GardeningItemCondition> Conditions;  // conditions that unlock the item

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Price, Flags, Plant, IsLocked, Category, Conditions);
  }
  std::string ToString() const;
};

/// Answer to all three list commands.
struct ItemListGardenItemData : ResponseData {
  std::string Type;  // type of the list, for example "recommend_plant"
  int32_t Page = 0, Size = 0, Maxpage = 0, Max = 0, Total = 0;
  DataList<GardeningItemData> List;

  void Describe(auto& field) { FIELDS(field, Type, Page, Size, Maxpage, Max, Total, List); }
};

struct ItemListGardenItemCommand : Command<"item.garden.list", ItemListGardenItemData> {
  int32_t Size = 0;
  std::optional<std::string> Type;
  int32_t Page = 0;

  void Describe(auto& field) { FIELDS(field, Size, Type, Page); }
};

struct ItemGardenTargetListCommand : Command<"item.garden.target.list", ItemListGardenItemData> {
  struct Filter {
    std::vector<std::string> ItemCodeList;
    std::string Search;

    void Describe(auto& field) {
      field("itemList", ItemCodeList, OmitEmpty);
      field("search", Search, OmitEmpty);
    }
  };
  int32_t Size = 0, Page = 0;
  Filter Narrow;

  void Describe(auto& field) { FIELDS(field, Size, Page, Narrow); }
};

struct ItemGardenRecommendListCommand : Command<"item.garden.recommend.list", ItemListGardenItemData> {
  std::optional<std::string> Type;
  int32_t Page = 0, Size = 0;

  void Describe(auto& field) { FIELDS(field, Type, Page, Size); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::ItemListGardenItemData)
