#pragma once
// Commands for the gacha: drawing prizes for gems or runes.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

// ---- currencies

struct GachaListTesselCoinData : Record {
  double Balance = 0;

  void Describe(auto& field) { FIELDS(field, Balance); }
};
struct GachaListLuneDetailData : Record {
  double Deadline = 0;  // expiry time of these runes
  double Value = 0;

  void Describe(auto& field) { FIELDS(field, Deadline, Value); }
};
struct GachaListLuneData : IResponse {
  double Balance = 0;
  DataList<GachaListLuneDetailData> Details;

  void Describe(auto& field) { FIELDS(field, Balance, Details); }
};
class ICurrencyData {
 public:
  virtual ~ICurrencyData() = default;
  virtual std::shared_ptr<GachaListTesselCoinData> GetTesselCoin() const = 0;
  virtual std::shared_ptr<GachaListLuneData> GetLune() const = 0;
};

// ---- contents of a gacha

struct GachaItemRateData : Record {
  std::string Normal, Ensure;  // probabilities as texts, for usual and for guaranteed draws

  void Describe(auto& field) { FIELDS(field, Normal, Ensure); }
};
struct GachaItemData : BaseItemData {
  std::string Rarity;
  bool HasItem = false;  // whether the player owns the item
  std::shared_ptr<GachaItemRateData> Single, Double;
  bool IsNew = false, IsTargetReward = false;
  std::vector<std::string> Flags;
  std::string CrystalCode;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Rarity, HasItem, Single, Double, IsNew, IsTargetReward, Flags, CrystalCode);
  }
};

struct GachaListPaymentData : Record {
  int32_t Price = 0, OriginalPrice = 0;
  bool IsEnableLune = false, IsChoice = false;
  int32_t Times = 0;  // number of draws for this price
  std::string BonusType, BonusCode;

  void Describe(auto& field) {
    FIELDS(field, Price, OriginalPrice, IsEnableLune, IsChoice, Times, BonusType, BonusCode);
  }
};

// Steps of a campaign: after a number of draws the price changes or a bonus is added.
struct GachaBonusPriceData : Record {
  int32_t Price = 0, Count = 0;

  void Describe(auto& field) { FIELDS(field, Price, Count); }
};
struct GachaBonusRewardData : Record {
  std::string Type, Code;
  int32_t Value = 0, Count = 0;
  std::shared_ptr<BaseItemData> BonusItem;

  void Describe(auto& field) { FIELDS(field, Type, Code, Value, Count, BonusItem); }
};

struct GachaListData : BaseItemData, ICurrencyData {
  std::string GachaCode, BannerCode, SampleCode;
  DataList<GachaListPaymentData> Payment;
  std::string CrystalCode;
  std::shared_ptr<TermData> Term;
  DataList<GachaItemData> Items;
  bool HasSelectList = false;  // the player has yet to choose a prize from the last draw
  int32_t PlayedCount = 0;
  DataList<GachaBonusRewardData> NextBonus;
  DataList<GachaBonusPriceData> PriceList;
  DataList<GachaBonusRewardData> BonusList;
  std::shared_ptr<GachaListTesselCoinData> TesselCoin;
  std::shared_ptr<GachaListLuneData> Lune;
  bool UseLune = false;
  std::string Label;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, GachaCode, BannerCode, SampleCode, Payment, CrystalCode, Term, Items, HasSelectList, PlayedCount,
           NextBonus, PriceList, BonusList, TesselCoin, Lune, UseLune, Label);
  }
  /// Return the payment for a single draw and for several draws at once, or null if there is none.
  std::shared_ptr<GachaListPaymentData> SinglePayment() const;
  std::shared_ptr<GachaListPaymentData> ConsecutivePayment() const;
  std::shared_ptr<GachaListTesselCoinData> GetTesselCoin() const override { return TesselCoin; }
  std::shared_ptr<GachaListLuneData> GetLune() const override { return Lune; }
};
struct GachaListCommand : Command<"gacha.list", GachaListData> {
  std::optional<std::string> GachaCode;

  void Describe(auto& field) { FIELDS(field, GachaCode); }
};

struct GachaTopData : ResponseData, ICurrencyData {
  DataList<GachaListData> List;
  std::shared_ptr<GachaListTesselCoinData> TesselCoin;
  std::shared_ptr<GachaListLuneData> Lune;

  void Describe(auto& field) { FIELDS(field, List, TesselCoin, Lune); }
  std::shared_ptr<GachaListTesselCoinData> GetTesselCoin() const override { return TesselCoin; }
  std::shared_ptr<GachaListLuneData> GetLune() const override { return Lune; }
};
struct GachaTopCommand : Command<"gacha.top", GachaTopData> {};

// ---- drawing

struct GachaExchangeData : GachaListData {
  DataList<GachaItemData> NextItems;  // contents of the gacha after the draw

  void Describe(auto& field) {
    GachaListData::Describe(field);
    FIELDS(field, NextItems);
  }
};
struct GachaExchangeCommand : Command<"gacha.buy", GachaExchangeData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> GachaCode;
  bool UseLune = false;
  int32_t Time = 0;  // number of draws, as in the payment
  std::string Type = "choice";

  /// Returns the command for a single draw, or for several draws at once, at the gacha's price.
  static GachaExchangeCommand Of(const GachaListData& gacha, bool isConsecutive, bool useLune);
  bool IsConsecutive() const { return Type == "normal"; }
  void Describe(auto& field) { FIELDS(field, GachaCode, UseLune, Time, Type); }
};

/// Returns the prizes from which the player has yet to choose.
struct GachaSelectListCommand : Command<"gacha.selectlist", GachaExchangeData> {};

struct GachaSelectData : GachaItemData {
  std::string GachaCode;
  std::shared_ptr<GachaItemData> CurrentBonus;

  void Describe(auto& field) {
    GachaItemData::Describe(field);
    FIELDS(field, GachaCode, CurrentBonus);
  }
};
struct GachaSelectCommand : Command<"gacha.select", GachaSelectData> {
  static constexpr bool ONCE = true;
  int32_t Index = 0;

  void Describe(auto& field) { FIELDS(field, Index); }
};

// ---- offers for a single player

struct TargetGachaData : ResponseData {
  std::string Code, Label;
  double Expire = 0;
  bool IsNew = false;

  void Describe(auto& field) { FIELDS(field, Code, Label, Expire, IsNew); }
};
struct TargetGachaCheckData : ResponseData {
  DataList<TargetGachaData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct TargetGachaCheckCommand : Command<"gacha.target.check", TargetGachaCheckData> {};

}  // namespace Halvo

COMPILED_RECORD(Halvo::GachaListData)
COMPILED_RECORD(Halvo::GachaItemData)
