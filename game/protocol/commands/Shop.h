#pragma once
// The shops for coins and for gems, and the one that opens for a while.
#include "game/protocol/commands/Items.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct ShopListItemData : BaseItemData {
  int32_t Order = 0;
  int32_t Limit = 0;  // how often it can be bought
  std::vector<std::string> Flags;
  int32_t Lot = 0;                  // pieces in one purchase
  std::optional<int32_t> Quantity;  // that the player has
  std::shared_ptr<PriceData> Price;
  std::shared_ptr<TermData> Term;
  DataList<LockData> Conditions;
  bool IsLocked = false;
  int32_t QuestTaskCount = 0;
  DataList<BaseItemData> InnerItems;  // of a set
  double LimitTerm = 0;               // until when the limit counts
  std::string Template;               // how its card looks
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
  /// A page with a part of the list, which must hold that many.
  std::shared_ptr<ShopListData> CloneSplitItemList(int startCloneIndex, int listSize, int page) const;
};

struct ShopDividudListCommand : Command<"shop.dividud.list", ShopListData> {  // for coins
  std::optional<std::string> Type;
  int32_t Size = 0, Page = 0;
  std::optional<std::string> Shop, Category;

  void Describe(auto& field) { FIELDS(field, Type, Size, Page, Shop, Category); }
};

struct ShopDedazavListCommand : Command<"shop.dedazav.list", ShopListData> {  // for gems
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

// ---- buy

/// What was bought, with the limit and the price that hold from now on.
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

// ---- the shop that opens for a while

/// Also a push, when it opens.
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
