#pragma once
// Commands for buying gems: products, spending limits and the history of purchases.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct PaymentProductBonusData : ResponseData {
  int32_t EarnedAmount = 0;

  void Describe(auto& field) { field("earnedAmount", EarnedAmount, MixedTypes); }
};
struct PaymentRewardData : BaseItemData {};

struct PaymentProductData : ResponseData {
  std::string Code;
  std::string ProductId;  // id of the product in the platform's store
  std::string Thumbnail, Description;
  // Gems that are bought, and gems that are added for free.
  int32_t PaidAmount = 0, EarnedAmount = 0, AdditionalAmount = 0;
  int32_t PriceTier = 0, PriceJPY = 0;
  std::shared_ptr<PaymentProductBonusData> Bonus;
  DataList<PaymentRewardData> Rewards;
  int32_t Limit = 0;  // remaining purchases
  std::shared_ptr<TermData> Term;
  std::string Template;            // layout of the product's card
  std::vector<std::string> Flags;  // "beginner", "recommend" or "popular"

  void Describe(auto& field) {
    FIELDS(field, Code, ProductId, Thumbnail, Description, PaidAmount, EarnedAmount, AdditionalAmount, PriceTier,
           PriceJPY, Bonus, Rewards, Limit, Term, Template, Flags);
  }
  int64_t BonusAmount() const { return int64_t(Bonus ? Bonus->EarnedAmount : 0) + EarnedAmount + AdditionalAmount; }
  int64_t TotalAmount() const { return PaidAmount + BonusAmount(); }
  /// Returns the free gems in percent of the bought ones.
  int64_t AdditionalRate() const;
  /// Returns the end of the offer as players read it, or an empty string if it doesn't end.
  std::string EndTerm() const;
};
struct PaymentProductsData : ResponseData {
  DataList<PaymentProductData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct PaymentProductsCommand : Command<"payment.products", PaymentProductsData> {};

/// Monthly spending limit. Amounts are in yen.
struct PaymentLimitData : ResponseData {
  bool IsAvailable = false;
  int32_t PurchasedJpy = 0, LimitJpy = 0;  // spent this month, and the limit
  std::optional<int32_t> AvailableJpy;     // rest of the limit; unset if there is no limit
  bool Purchasable = false;
  int32_t EstimateJpy = 0;  // price of the requested product

  void Describe(auto& field) {
    FIELDS(field, IsAvailable, PurchasedJpy, LimitJpy, AvailableJpy, Purchasable, EstimateJpy);
  }
};
struct PaymentLimitCommand : Command<"payment.limit", PaymentLimitData> {
  std::optional<std::string> ProductId;

  void Describe(auto& field) { FIELDS(field, ProductId); }
};

// ---- history of bought and spent gems

struct PaymentHistoryContentData : Record {
  std::string Type, Code, Name;
  int32_t Price = 0, Quantity = 0;

  void Describe(auto& field) { FIELDS(field, Type, Code, Name, Price, Quantity); }
};
struct PaymentHistoryContentItemData : Record {
  std::string Code, Name;
  int32_t Value = 0;

  void Describe(auto& field) { FIELDS(field, Code, Name, Value); }
};
struct PaymentHistoryData : Record {
  double Time = 0;
  int32_t TesselCoin = 0;
  std::shared_ptr<PaymentHistoryContentData> Content;
  std::shared_ptr<PaymentHistoryContentItemData> Item;  // item that was included

  void Describe(auto& field) { FIELDS(field, Time, TesselCoin, Content, Item); }
};
struct PaymentHistoryListData : ResponseData {
  int32_t Size = 0, Total = 0, Maxpage = 0, Page = 0;
  DataList<PaymentHistoryData> List;

  void Describe(auto& field) { FIELDS(field, Size, Total, Maxpage, Page, List); }
};
struct PaymentHistoryListCommand : Command<"paymenthistory.list", PaymentHistoryListData> {
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Size, Page); }
};

}  // namespace Halvo
