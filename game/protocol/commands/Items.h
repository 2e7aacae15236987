#pragma once
// The player's bag: things that are used up.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct UserItemData : BaseItemData {
  std::string Category;
  std::string Target;     // what it acts on
  std::string PlantCode;  // what grows from a seed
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
      Category;                // of instant ones "heal", of materials "craft", "food", "crystal", "harvest" ...
  int32_t Page = 0, Size = 0;  // from page 1; -1 is everything at once

  void Describe(auto& field) { FIELDS(field, Type, Category, Page, Size); }
};

struct ItemEffectData : ResponseData {
  std::string Type;
  int32_t Power = 0;  // of the first effect: the stamina that it gives back

  void Describe(auto& field) { FIELDS(field, Type, Power); }
};
/// Also a push about others.
struct UserItemUseData : ResponseData {
  std::string Motion, Item;
  DataList<ItemEffectData> Effects;
  std::string Code;  // of the player

  void Describe(auto& field) { FIELDS(field, Motion, Item, Effects, Code); }
};
struct UserItemUseCommand : Command<"user.item.use", UserItemUseData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;
  std::optional<std::string> Type;  // the item's category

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
