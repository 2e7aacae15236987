#pragma once
// What a player has and has reached.
#include "game/core/records/SharedData.h"

namespace Halvo {

/// The garden's level, with the experience at which it began and at which the next one begins.
struct LevelData : Record, DropCounters {
  int32_t Level = 0, Min = 0, Max = 0, Exp = 0;

  void Describe(auto& field) {
    field("level", Level);
    field("min", Min);
    field("max", Max);
    field("exp", Exp);
  }
  void AddDropValue(int32_t value) { Land(value, Exp); }
};

/// Gems that were bought, earned or given on top.
struct TesselCoinBreakdownData : ResponseData {
  int32_t PaidBalance = 0, EarnedBalance = 0, AdditionalBalance = 0;

  void Describe(auto& field) {
    field("paidBalance", PaidBalance);
    field("earnedBalance", EarnedBalance);
    field("additionalBalance", AdditionalBalance);
  }
};

struct UserInformationTesselCoinData : ResponseData {
  int32_t Balance = 0;
  std::shared_ptr<TesselCoinBreakdownData> Breakdown = std::make_shared<TesselCoinBreakdownData>();
  bool IsShopHistory = false;  // has bought some before

  void Describe(auto& field) {
    field("balance", Balance);
    field("breakdown", Breakdown);
    field("isShopHistory", IsShopHistory);
  }
};

struct UserStatusData : IBindableData {
  std::shared_ptr<LevelData> Garden;
  std::shared_ptr<StaminaData> Stamina;
  int32_t Coin = 0;
  bool IsTutorial = false;
  std::shared_ptr<UserInformationTesselCoinData> TesselCoin = std::make_shared<UserInformationTesselCoinData>();
  int32_t TimeSand = 0;

  void Describe(auto& field) {
    field("garden", Garden);
    field("stamina", Stamina);
    field("coin", Coin);
    field("isTutorial", IsTutorial);
  }
};

struct UserInformationCoinData : ResponseData {
  int32_t Balance = 0;

  void Describe(auto& field) { field("balance", Balance); }
};

struct LuneDetailData : ResponseData {
  double Deadline = 0;
  int32_t Value = 0;

  void Describe(auto& field) {
    field("deadline", Deadline);
    field("value", Value);
  }
};

struct UserInformationLuneData : ResponseData {
  int32_t Balance = 0;
  DataList<LuneDetailData> Details;

  void Describe(auto& field) {
    field("balance", Balance);
    field("details", Details);
  }
};

struct UserInformationItemData : ResponseData {
  std::string Code;
  int32_t Quantity = 0;

  void Describe(auto& field) {
    field("code", Code);
    field("quantity", Quantity);
  }
};

struct UserInformationGetData : ResponseData {
  std::string ZovivuriId;
  double BirthDate = 0;
  bool IsOddUser = false;  // the group that statistics count the player in
  double CreateTime = 0;
  std::shared_ptr<UserInformationCoinData> Coin;
  std::shared_ptr<UserInformationTesselCoinData> TesselCoin;
  std::shared_ptr<UserInformationLuneData> Lune;
  DataList<UserInformationItemData> Item;

  void Describe(auto& field) {
    field("zovivuriId", ZovivuriId);
    field("birthDate", BirthDate);
    field("isOddUser", IsOddUser);
    field("createTime", CreateTime);
    field("coin", Coin);
    field("tesselCoin", TesselCoin);
    field("lune", Lune);
    field("item", Item);
  }
};

}  // namespace Halvo
