#pragma once
// Commands for shops: those that sell for coins, those that sell for gems, and the spot shop, which opens for a limited
// time.
#include "game/protocol/commands/Items.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct ShopListItemData : BaseItemData {
  int32_t Order = 0;
  int32_t Limit = 0;  // remaining purchases
  std::vector<std::string> Flags;
  int32_t Lot = 0;                  // number of pieces in one purchase
  std::optional<int32_t> Quantity;  // number of pieces that the player has
  std::shared_ptr<PriceData> Price;
  std::shared_ptr<TermData> Term;
  DataList<LockData> Conditions;
  bool IsLocked = false;
  int32_t QuestTaskCount = 0;
  DataList<BaseItemData> InnerItems;  // contents, if the item is a set
  double LimitTerm = 0;               // end of the period in which the limit applies
  std::string Template;               // layout of the item's card
  DataList<ItemEffectData> Effects;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Order, Limit, Flags, Lot, Quantity, Price, Term, Conditions, IsLocked, QuestTaskCount, InnerItems);
    field("limitterm", LimitTerm);
    FIELDS(field, Template, Effects);
  }
  bool HasSetItem() const { return !InnerItems.empty(); }
};

struct ShopListTabInfoData : Record {
  bool IsView = false, IsNew = false;
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, IsView, IsNew, Term); }
};
struct ShopListTabData : Record {
  std::shared_ptr<ShopListTabInfoData> Special, Top, Expendables, Material, Cloth, Furniture, Skinset;

  void Describe(auto& field) { FIELDS(field, Special, Top, Expendables, Material, Cloth, Furniture, Skinset); }
};

struct ShopListData : ResponseData {
  DataList<ShopListItemData> List;
  int32_t Maxpage = 0, Size = 0, Page = 0, Total = 0;
  std::string Shop;
  std::shared_ptr<ShopListTabData> Tabs;

  void Describe(auto& field) { FIELDS(field, List, Maxpage, Size, Page, Total, Shop, Tabs); }
  /// Returns a page with `listSize` items of the list. Throws std::out_of_range if there aren't as many.
  std::shared_ptr<ShopListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};

struct ShopDividudListCommand : Command<"shop.dividud.list", ShopListData> {  // shops that sell for coins
  std::optional<std::string> Type;
  int32_t Size = 0, Page = 0;
  std::optional<std::string> Shop, Category;

  void Describe(auto& field) { FIELDS(field, Type, Size, Page, Shop, Category); }
};

struct ShopDedazavListCommand : Command<"shop.dedazav.list", ShopListData> {  // shops that sell for gems
  std::optional<std::string> Type, Category;
  int32_t Size = 0, Page = 0;
  std::optional<std::string> Shop;

  void Describe(auto& field) { FIELDS(field, Type, Category, Size, Page, Shop); }
};

struct ShopDedazavCheckData : ResponseData {
  bool IsNew = false;
  double Expire = 0;

  void Describe(auto& field) { FIELDS(field, IsNew, Expire); }
};
struct ShopDedazavCheckCommand : Command<"shop.dedazav.check", ShopDedazavCheckData> {};

// ---- buying

/// Bought item, with its new limit and price.
struct ShopItemDetailData : BaseItemData {
  int32_t Limit = 0;
  std::shared_ptr<PriceData> Price;
  std::string Category;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Limit, Price, Category);
  }
};
struct ShopItemData : ResponseData {
  std::shared_ptr<ShopItemDetailData> Item;
  std::optional<int32_t> Coin, TesselCoin;

  void Describe(auto& field) { FIELDS(field, Item, Coin, TesselCoin); }
};
struct ShopItemCommand : Command<"shop.item", ShopItemData> {
  static constexpr bool ONCE = true;
  int32_t Quantity = 0;
  std::optional<std::string> Code, Shop;
  std::optional<std::string> MoneyType;  // "coin" or "tesselCoin"

  void Describe(auto& field) { FIELDS(field, Quantity, Code, Shop, MoneyType); }
};

// ---- spot shop

/// Answer that is also sent as a push when the spot shop opens.
struct SpotShopActivateData : ResponseData {
  std::string Shop;

  void Describe(auto& field) { FIELDS(field, Shop); }
};
struct SpotShopCheckCommand : Command<"shop.spot.check", SpotShopActivateData> {};

struct SpotShopListData : ShopListData {
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) {
    ShopListData::Describe(field);
    FIELDS(field, Term);
  }
};
struct SpotShopListCommand : Command<"shop.spot.list", SpotShopListData> {
  std::optional<std::string> Type, Category;
  int32_t Size = 0, Page = 0;
  std::optional<std::string> Shop;

  void Describe(auto& field) { FIELDS(field, Type, Category, Size, Page, Shop); }
};

struct SpotShopCloseData : SuccessData {};
struct SpotShopCloseCommand : Command<"shop.spot.close", SpotShopCloseData> {
  std::optional<std::string> Shop;

  void Describe(auto& field) { FIELDS(field, Shop); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::ShopListItemData)
