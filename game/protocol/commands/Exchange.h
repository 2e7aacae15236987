#pragma once
// Commands for exchanging materials for items, and rune fragments for runes.
#include "game/protocol/commands/Gacha.h"

namespace Halvo {

/// Material for one exchange: `Value` is the number needed, `Quantity` the number that the player has.
struct ExchangeListItemMaterialData : BaseItemData {};

struct ExchangeListItemData : BaseItemData {
  std::string Category;
  int32_t QuestTaskCount = 0;
  int32_t Limit = 0, Count = 0;  // remaining and completed exchanges
  DataList<ExchangeListItemMaterialData> Materials;
  DataList<LockData> Conditions;
  std::shared_ptr<TermData> Term;
  bool IsLocked = false;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Category, QuestTaskCount, Limit, Count, Materials, Conditions, Term, IsLocked);
  }
};
struct ExchangeListData : ResponseData {
  DataList<ExchangeListItemData> List;
  int32_t Size = 0, Max = 0, Maxpage = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, List, Size, Max, Maxpage, Page); }
  /// Returns a page with `listSize` items of the list. Throws std::out_of_range if there aren't as many.
  std::shared_ptr<ExchangeListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};
struct ExchangeListCommand : Command<"exchange.list", ExchangeListData> {
  std::optional<std::string> Exchange;
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Exchange, Size, Page); }
};

struct ExchangeItemData : ExchangeListItemData, WithDrops {
  void Describe(auto& field) {
    ExchangeListItemData::Describe(field);
    FIELDS(field, Drops);
  }
};
struct ExchangeItemCommand : Command<"exchange.item", ExchangeItemData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Exchange, Code;
  int32_t Quantity = 0;

  void Describe(auto& field) { FIELDS(field, Exchange, Code, Quantity); }
};

// ---- runes

struct ExchangeLunepartDetailData : IResponse {
  int32_t LunePart = 0;   // fragments that the player has
  int32_t NeedParts = 0;  // fragments needed for one rune

  void Describe(auto& field) {
    field("lunepart", LunePart);
    field("needparts", NeedParts);
  }
};
struct ExchangeLunepartDetailCommand : Command<"exchange.lunepart.detail", ExchangeLunepartDetailData> {};

struct ExchangeLunepartCommand : Command<"exchange.lunepart", GachaListLuneData> {
  static constexpr bool ONCE = true;
  int32_t Num = 0;

  void Describe(auto& field) { FIELDS(field, Num); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::ExchangeListItemData)
