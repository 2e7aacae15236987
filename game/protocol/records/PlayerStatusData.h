#pragma once
// Records of a player's money and progress.
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Level of the garden, with the experience at which this level and the next one begin.
struct LevelData : Record {
  int32_t Level = 0, Min = 0, Max = 0, Exp = 0;
  int32_t DisplayValue = 0;  // experience shown by the counter: without points that still fly to it

  void Describe(auto& field) { FIELDS(field, Level, Min, Max, Exp); }
};

/// Gems by origin: bought, earned or added for free.
struct TesselCoinBreakdownData : ResponseData {
  int32_t PaidBalance = 0, EarnedBalance = 0, AdditionalBalance = 0;

  void Describe(auto& field) { FIELDS(field, PaidBalance, EarnedBalance, AdditionalBalance); }
};

struct UserInformationTesselCoinData : ResponseData {
  int32_t Balance = 0;
  std::shared_ptr<TesselCoinBreakdownData> Breakdown = std::make_shared<TesselCoinBreakdownData>();
  bool IsShopHistory = false;  // whether the player has ever bought gems

  void Describe(auto& field) { FIELDS(field, Balance, Breakdown, IsShopHistory); }
};

struct UserStatusData : IBindableData {
  std::shared_ptr<LevelData> Garden;
  std::shared_ptr<StaminaData> Stamina;
  int32_t Coin = 0;
  bool IsTutorial = false;
  std::shared_ptr<UserInformationTesselCoinData> TesselCoin = std::make_shared<UserInformationTesselCoinData>();
  int32_t TimeSand = 0;
  int32_t DisplayCoin = 0, DisplayGem = 0;  // shown by the counters: without amounts that still fly to them

  void Describe(auto& field) { FIELDS(field, Garden, Stamina, Coin, IsTutorial); }
};

struct UserInformationCoinData : ResponseData {
  int32_t Balance = 0;

  void Describe(auto& field) { FIELDS(field, Balance); }
};

struct LuneDetailData : ResponseData {
  double Deadline = 0;
  int32_t Value = 0;

  void Describe(auto& field) { FIELDS(field, Deadline, Value); }
};

struct UserInformationLuneData : ResponseData {
  int32_t Balance = 0;
  DataList<LuneDetailData> Details;

  void Describe(auto& field) { FIELDS(field, Balance, Details); }
};

struct UserInformationItemData : ResponseData {
  std::string Code;
  int32_t Quantity = 0;

  void Describe(auto& field) { FIELDS(field, Code, Quantity); }
};

struct UserInformationGetData : ResponseData {
  std::string ZovivuriId;
  double BirthDate = 0;
  bool IsOddUser = false;  // group of the player in the server's statistics
  double CreateTime = 0;
  std::shared_ptr<UserInformationCoinData> Coin;
  std::shared_ptr<UserInformationTesselCoinData> TesselCoin;
  std::shared_ptr<UserInformationLuneData> Lune;
  DataList<UserInformationItemData> Item;

  void Describe(auto& field) {
    FIELDS(field, ZovivuriId, BirthDate, IsOddUser, CreateTime, Coin, TesselCoin, Lune, Item);
  }
};

}  // namespace Halvo
