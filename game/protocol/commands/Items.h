#pragma once
// Commands for the player's bag, which contains consumable items.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct UserItemData : BaseItemData {
  std::string Category;
  std::string Target;     // what the item can be used on
  std::string PlantCode;  // plant that grows from a seed
  int64_t Time = 0;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Category, Target, PlantCode, Time);
  }
};
struct UserItemListData : ResponseData {
  std::string Type, Category;
  int32_t Page = 0, Size = 0, Maxpage = 0, Total = 0;
  DataList<UserItemData> List;

  void Describe(auto& field) { FIELDS(field, Type, Category, Page, Size, Maxpage, Total, List); }
};
struct UserItemListCommand : Command<"user.item.list", UserItemListData> {
  std::optional<std::string> Type;  // "all", "cooking", "instant", "fishing" or "material"
  std::optional<std::string>
      // For the type "instant": "heal"; for "material": "craft", "food", "crystal", "harvest" ...
      Category;
  int32_t Page = 0, Size = 0;  // Page counts from 1; -1 returns all items at once

  void Describe(auto& field) { FIELDS(field, Type, Category, Page, Size); }
};

struct ItemEffectData : ResponseData {
  std::string Type;
  int32_t Power = 0;  // in the first effect: stamina that the item restores

  void Describe(auto& field) { FIELDS(field, Type, Power); }
};
/// Answer that is also sent as a push when another player uses an item.
struct UserItemUseData : ResponseData {
  std::string Motion, Item;
  DataList<ItemEffectData> Effects;
  std::string Code;  // code of the player

  void Describe(auto& field) { FIELDS(field, Motion, Item, Effects, Code); }
};
struct UserItemUseCommand : Command<"user.item.use", UserItemUseData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;
  std::optional<std::string> Type;  // category of the item

  void Describe(auto& field) { FIELDS(field, Code, Type); }
};

struct UserItemRemoveData : ResponseData {
  void Describe(auto&) {}
};
struct UserItemRemoveCommand : Command<"user.item.remove", UserItemRemoveData> {
  static constexpr bool ONCE = true;
  int32_t Quantity = 0;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Quantity, Code); }
};

}  // namespace Halvo
