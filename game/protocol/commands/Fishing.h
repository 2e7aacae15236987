#pragma once
// Commands for fishing: areas, equipment, fish and catches.
#include "game/protocol/commands/Shop.h"

namespace Halvo {

// ---- rewards for catching fish

struct FishingRewardTaskData : Record {
  std::string Title, Type, Code, Icon, Info;
  int32_t Quantity = 0, Progress = 0;

  void Describe(auto& field) { FIELDS(field, Title, Type, Code, Icon, Info, Quantity, Progress); }
};
struct FishingRewardData : Record {
  std::string QuestId, Label, Type, Title;
  std::shared_ptr<TermData> Term;
  int32_t Limit = 0;
  DataList<FishingRewardTaskData> Tasks;
  DataList<BaseItemData> Rewards;
  bool IsCleared = false, IsNew = false;

  void Describe(auto& field) {
    FIELDS(field, QuestId, Label, Type, Title, Term, Limit, Tasks, Rewards, IsCleared, IsNew);
  }
};
struct FishingRewardListListData : Record {
  DataList<FishingRewardData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct FishingRewardListData : ResponseData {
  std::shared_ptr<FishingRewardListListData> Limited, Base;

  void Describe(auto& field) { FIELDS(field, Limited, Base); }
};
struct FishingRewardListCommand : Command<"fishing.reward.list", FishingRewardListData> {
  std::optional<std::string> Code;  // code of the area

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- fish

struct FishingFishData : Record {
  std::string Code;
  std::string Type;  // "fish", or the type of another object from the water
  std::string Category;
  int32_t Value = 0;
  std::string Name, Description, Copyright;
  std::string Rarity;  // "normal", "rare", "highRare", "superRare" or "ultraRare"
  std::vector<std::string> Flags;
  std::string Thumbnail;
  double Size = 0;     // in centimetres, unless `Unit` is set
  double MaxSize = 0;  // size of the player's largest fish of this kind
  DataList<FishingRewardData> Rewards;
  bool IsNew = false, IsKingSize = false;
  int32_t Count = 0;  // number of these fish that the player has caught
  bool IsOverSize = false;
  std::string Unit;

  void Describe(auto& field) {
    FIELDS(field, Code, Type, Category, Value, Name, Description, Copyright, Rarity, Flags, Thumbnail, Size, MaxSize,
           Rewards, IsNew, IsKingSize, Count, IsOverSize, Unit);
  }
  std::string GetFishSizeTxt() const { return GetFishSizeTxt(Size); }
  std::string GetFishSizeTxt(double size) const;

  /// Calculates the scale at which the fish is drawn. `min` and `max`: smallest and largest size in the area.
  void SetScaleMinMax(double min, double max);
  float Scale() const { return _scale; }
  /// Returns a random number of times that the fish approaches the bait before it bites.
  int InvestigateCount(bool isChum) const;
  int GetEscapeTime() const;  // seconds until the fish escapes after biting

 private:
  float _scale = 0;
};

/// Sign of a fish: a movement in the water that shows where the player can catch it.
struct FishingSignData : FishingFishData {
  std::string Hash;  // identifies the fish on the server

  void Describe(auto& field) {
    FishingFishData::Describe(field);
    FIELDS(field, Hash);
  }
  void SetFishingFishData(const FishingFishData& fish, double min, double max);
};

/// Sum of all catches of one kind during this visit. `MaxSize` is the largest of them, `Size` the player's record.
struct FishingFishSumData : FishingFishData {
  int32_t Sum = 1;

  explicit FishingFishSumData(const FishingFishData& fish);
  void UpdateData(const FishingFishData& fish);
  std::string GetFishCurrentSizeTxt() const { return GetFishSizeTxt(MaxSize); }
};

struct FishingFishListListData : Record {
  int32_t Count = 0, Total = 0;
  DataList<FishingFishData> List;
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, Count, Total, List, Term); }
};
struct FishingFishListData : ResponseData {
  std::shared_ptr<FishingFishListListData> Popup, Limited, Base, Other;

  void Describe(auto& field) { FIELDS(field, Popup, Limited, Base, Other); }
};
struct FishingFishListCommand : Command<"fishing.fish.list", FishingFishListData> {
  std::optional<std::string> Code;  // code of the area

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- areas

struct FishingAreaData : Record {
  std::string Code, Name, Description;
  std::shared_ptr<TermData> Term;
  DataList<LockData> Conditions;
  bool IsLocked = false;
  DataList<BaseItemData> Rewards;
  bool IsLimitedFish = false, IsLimitedReward = false, IsNew = false, IsInUseChum = false;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, Description, Term, Conditions, IsLocked, Rewards, IsLimitedFish, IsLimitedReward, IsNew,
           IsInUseChum);
  }
};
struct FishingAreaListData : ResponseData {
  DataList<FishingAreaData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct FishingAreaListCommand : Command<"fishing.area.list", FishingAreaListData> {};

// ---- equipment, and signs of fish in the water

struct FishingTodayData : Record {
  int32_t Count = 0;

  void Describe(auto& field) { FIELDS(field, Count); }
};
struct FishingBaitData : ResponseData {
  int32_t Current = 0;
  std::string Shop;  // code of the shop that sells bait
  std::shared_ptr<ShopListItemData> Item;

  void Describe(auto& field) { FIELDS(field, Current, Shop, Item); }
};
struct FishingChumAreaData : Record {
  std::string Code, Name;

  void Describe(auto& field) { FIELDS(field, Code, Name); }
};
struct FishingChumData : ResponseData {
  bool IsActive = false;
  double Expire = 0;
  std::string Shop;
  std::shared_ptr<FishingChumAreaData> Area;
  std::shared_ptr<ShopListItemData> Item;

  void Describe(auto& field) { FIELDS(field, IsActive, Expire, Shop, Area, Item); }
};
struct FishingFishingBoxData : ResponseData {
  double Time = 0;
  std::string Shop;
  std::shared_ptr<ShopListItemData> Item;

  void Describe(auto& field) { FIELDS(field, Time, Shop, Item); }
};
struct FishingSignsGetData : ResponseData {
  DataList<FishingSignData> Signs;
  std::shared_ptr<FishingTodayData> Today;
  std::shared_ptr<FishingBaitData> Bait;
  std::shared_ptr<FishingChumData> Chum;
  std::shared_ptr<FishingFishingBoxData> FishingBox;

  void Describe(auto& field) { FIELDS(field, Signs, Today, Bait, Chum, FishingBox); }
};
struct FishingSignsGetCommand : Command<"fishing.signs.get", FishingSignsGetData> {};

struct FishingAreaStatusData : FishingSignsGetData {};
struct FishingAreaStatusCommand : Command<"fishing.area.status", FishingAreaStatusData> {};

// ---- catching. The hash of a sign identifies the fish

struct FishingFishNibbleBaitData : ResponseData {
  int32_t Current = 0;

  void Describe(auto& field) { FIELDS(field, Current); }
};
struct FishingFishNibbleData : ResponseData {
  std::shared_ptr<FishingFishNibbleBaitData> Bait;

  void Describe(auto& field) { FIELDS(field, Bait); }
};
struct FishingFishNibbleCommand : Command<"fishing.fish.nibble", FishingFishNibbleData> {
  std::optional<std::string> Hash;

  void Describe(auto& field) { FIELDS(field, Hash); }
};

struct FishingCatchSuccessData : ResponseData, WithDrops {
  DataList<FishingFishData> List;
  std::shared_ptr<FishingTodayData> Today;
  DataList<FishingFishData> NewRecord;
  DataList<FishingSignData> Signs;  // replace all previous signs

  void Describe(auto& field) { FIELDS(field, List, Today, Drops, NewRecord, Signs); }
};
struct FishingCatchSuccessCommand : Command<"fishing.catch.success", FishingCatchSuccessData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Hash;

  void Describe(auto& field) { FIELDS(field, Hash); }
};

struct FishingCatchFailureData : ResponseData {
  DataList<FishingSignData> Signs;

  void Describe(auto& field) { FIELDS(field, Signs); }
};
struct FishingCatchFailureCommand : Command<"fishing.catch.failure", FishingCatchFailureData> {
  std::optional<std::string> Hash;

  void Describe(auto& field) { FIELDS(field, Hash); }
};

struct FishingItemEffectData : ResponseData {
  std::string Type;
  int32_t Power = 0;

  void Describe(auto& field) { FIELDS(field, Type, Power); }
};
struct FishingItemUseData : ResponseData {
  std::string Item, Motion;
  DataList<FishingItemEffectData> Effects;
  std::shared_ptr<FishingSignsGetData> Fishing;

  void Describe(auto& field) { FIELDS(field, Item, Motion, Effects, Fishing); }
};
struct FishingItemUseCommand : Command<"fishing.item.use", FishingItemUseData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::FishingSignsGetData)
COMPILED_RECORD(Halvo::FishingFishData)
