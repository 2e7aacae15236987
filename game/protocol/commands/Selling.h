#pragma once
// Commands for selling to buyers what the player has grown and made.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Payment for one piece.
struct SellListItemRewardData : ResponseData {
  std::string Type, Name;
  int32_t Value = 0, Divide = 0;  // amount, and number of icons that show it

  void Describe(auto& field) { FIELDS(field, Type, Name, Value, Divide); }
};
struct SellListItemData : BaseItemData {
  DataList<SellListItemRewardData> Reward;
  int32_t QuestTaskCount = 0;
  bool HideQuestTaskCountValue = false;
  DataList<LockData> Conditions;
  bool IsLocked = false;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    field("rewards", Reward);
    FIELDS(field, QuestTaskCount, HideQuestTaskCountValue, Conditions, IsLocked);
  }
};
struct SellListData : ResponseData {
  DataList<SellListItemData> List;
  int32_t Size = 0, Max = 0, Maxpage = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, List, Size, Max, Maxpage, Page); }
  /// Returns a page with `listSize` items of the list. Throws std::out_of_range if there aren't as many.
  std::shared_ptr<SellListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};
struct SellListCommand : Command<"sell.list", SellListData> {
  std::optional<std::string> Sell;  // code of the buyer
  int32_t Page = 0, Size = 0, UserX = 0, UserY = 0, UserZ = 0;

  void Describe(auto& field) { FIELDS(field, Sell, Page, Size, UserX, UserY, UserZ); }
};

struct SellItemCoinData : ResponseData {
  int32_t Before = 0, After = 0, Add = 0;

  void Describe(auto& field) { FIELDS(field, Before, After, Add); }
};
/// Answer that is also sent as a push.
struct SellItemData : ResponseData, WithDrops {
  std::shared_ptr<SellItemCoinData> Coin;

  void Describe(auto& field) { FIELDS(field, Coin, Drops); }
};
struct SellItemCommand : Command<"sell.item", SellItemData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Sell, Code;
  int32_t Quantity = 0, Sequence = 0;

  void Describe(auto& field) { FIELDS(field, Sell, Code, Quantity, Sequence); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::SellListItemData)
