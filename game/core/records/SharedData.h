#pragma once
// Records that many features receive in replies. Times are in milliseconds since 1970.
#include "engine/base/Time.h"
#include "game/core/records/ResponseData.h"

namespace Halvo {

struct TermData : ResponseData {
  double End = 0, Start = 0, Interim = 0, Debug = 0, Notice = 0;

  void Describe(auto& field) { FIELDS(field, End, Start, Interim, Debug, Notice); }
};

/// One item of an item set.
struct ItemSetData : Record {
  std::string Code;
  int32_t Value = 0;

  void Describe(auto& field) { FIELDS(field, Code, Value); }
};

/// Item in a shop, a reward, a storage or a drop.
struct BaseItemData : ResponseData {
  std::string Type;  // kind of item or currency: "coin" is divur, "tesselCoin" gems, "lune" runes
  std::string Code;  // begins with the item's category
  std::string Name, RawDescription, Copyright;
  std::optional<int64_t> End;  // expiry time; unset if it never expires
  std::string Thumbnail;
  int32_t Quantity = 0, Value = 0;
  DataList<ItemSetData> ItemSetList;

  void Describe(auto& field) {
    FIELDS(field, Type, Code, Name);
    field("description", RawDescription);
    FIELDS(field, Copyright, End, Thumbnail, Quantity, Value);
    field("itemsetlist", ItemSetList);
  }

  /// Returns the server's description, or a default text for this kind of item.
  std::string Description() const;
  bool IsExpired() const;
  /// Returns a copy as a plain BaseItemData.
  virtual std::shared_ptr<BaseItemData> GetItemData() const;
};

/// Item or points that the player has earned, shown as icons that fly to a counter.
struct DropData : BaseItemData {
  int32_t Value = 0;  // quantity, or points if the type is "garden" or "stamina"
  int32_t Divide = 0;
  std::string Method, Rare;
  bool IsAdded = false;  // already included in the player's totals

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Value, Divide, Method, Rare);
  }
  std::shared_ptr<DropData> Clone() const;
};

/// Base of answers that contain drops for the player.
struct WithDrops {
  DataList<DropData> Drops;

 protected:
  virtual ~WithDrops() = default;
};

/// Condition that must be met before something is unlocked.
struct LockData : ResponseData {
  std::string Type;  // "license", "quest" or "garden"
  int32_t Level = 0;
  std::string Quest;
  bool Complete = false;
  std::string Description, Code;

  void Describe(auto& field) { FIELDS(field, Type, Level, Quest, Complete, Description, Code); }
  std::string ToString() const;
};

struct PriceData : ResponseData {
  int32_t Coin = 0, OriginalPrice = 0, TesselCoin = 0, Rate = 0;

  void Describe(auto& field) { FIELDS(field, Coin, OriginalPrice, TesselCoin, Rate); }
};

struct QuestRewardData : BaseItemData {
  std::vector<std::string> Luck;
  std::string Tips, Recipe, Abundance;
  int32_t Rate = 0, Min = 0, Max = 0, Divide = 0, Value = 0;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Luck, Tips, Rate, Recipe, Min, Max, Abundance, Divide, Value);
  }
};

// ---- lists that any reply may contain

struct QuestAddData : ResponseData {
  std::string QuestId;
  std::shared_ptr<TermData> Term;
  double OrderEndTime = 0;
  bool IsNew = false;

  void Describe(auto& field) { FIELDS(field, QuestId, Term, OrderEndTime, IsNew); }
};

struct QuestProceedTaskData : ResponseData {
  std::string Code, Type;
  int32_t Progress = 0;

  void Describe(auto& field) { FIELDS(field, Code, Type, Progress); }
};

struct QuestProceedData : ResponseData {
  std::shared_ptr<QuestProceedTaskData> Task;
  std::string QuestId, Label;

  void Describe(auto& field) { FIELDS(field, Task, QuestId, Label); }
};

/// Films that play around the completion of a quest step.
struct QuestCinemaData : ResponseData {
  std::string Start, End;
  bool IsPrevious = false;

  void Describe(auto& field) { FIELDS(field, Start, End, IsPrevious); }
};

struct QuestCompleteData : ResponseData {
  DataList<DropData> Drops;
  std::string UserCode, QuestId;
  std::shared_ptr<QuestCinemaData> Cinema;
  std::string Label;
  int32_t Step = 0, Total = 0;

  void Describe(auto& field) { FIELDS(field, Drops, UserCode, QuestId, Cinema, Label, Step, Total); }
};

struct QuestCompleteTaskDetailData : ResponseData {
  std::string Code, Type;

  void Describe(auto& field) { FIELDS(field, Code, Type); }
};

struct QuestCompleteTaskData : ResponseData {
  std::string Code;
  std::shared_ptr<QuestCompleteTaskDetailData> Task;

  void Describe(auto& field) { FIELDS(field, Code, Task); }
};

struct AbundanceEventMagnificationData : ResponseData {
  int32_t Effect = 0;
  std::string Code, Name;
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, Effect, Code, Name, Term); }
};

/// State of the harvest boost.
struct AbundanceData : ResponseData {
  bool IsAvailable = false, IsEventApplied = false;
  int32_t Current = 0, Max = 0;
  bool IsActive = false;
  double Expire = 0;
  bool IsEvent = false, IsMagnification = false;
  std::shared_ptr<AbundanceEventMagnificationData> EventMagnification;

  void Describe(auto& field) {
    FIELDS(field, IsAvailable, IsEventApplied, Current, Max, IsActive, Expire, IsEvent, IsMagnification,
           EventMagnification);
  }
};

/// Reward for the first players who complete a quest.
struct PresentchanceData : ResponseData {
  std::string Code, QuestId, Type, Status;
  std::shared_ptr<TermData> Term;
  int32_t Stock = 0;
  DataList<QuestRewardData> Rewards;
  DataList<DropData> Drops;

  void Describe(auto& field) { FIELDS(field, Code, QuestId, Type, Status, Term, Stock, Rewards, Drops); }
};

// ---- stamina and levels

/// Period in which actions cost no stamina.
struct UnlimitedStaminaData : IResponse {
  std::string Type;
  bool IsActive = false;  // the period has begun
  double Start = 0, Expire = 0;

  void Describe(auto& field) { FIELDS(field, Type, IsActive, Start, Expire); }
  DateTime ExpireOffset() const { return Time::FromMilliseconds(int64_t(std::clamp(Expire, -1e15, 1e15))); }
  int64_t LeftMilliSec() const;  // remaining time; negative after the end
};

/// Base of the data that the root model publishes to subscribers.
struct IBindableData : IResponse {};

struct StaminaData : IBindableData {
  int32_t Min = 0, Max = 0, Value = 0;
  int64_t Time = 0;             // when the regeneration of the next point began
  int32_t StaminaInterval = 0;  // milliseconds to regenerate one point
  std::shared_ptr<UnlimitedStaminaData> UnlimitedStamina;

  int32_t RecoveryTimeSec = 0, AllRecoveryTimeSec = 0;
  int32_t DisplayValue = 0;  // shown by the counter: Value without the points that still fly to it

  void Describe(auto& field) {
    FIELDS(field, Min, Max, Value, Time, StaminaInterval);
    field("unlimitedstamina", UnlimitedStamina);
  }
  bool IsActiveUnlimitedStamina() const;
};

struct StaminaValueData : ResponseData {
  int32_t Min = 0, Max = 0, Value = 0;
  int64_t Time = 0;

  void Describe(auto& field) { FIELDS(field, Min, Max, Value, Time); }
};

struct UserStaminaUpdateData : ResponseData {
  std::shared_ptr<StaminaValueData> Stamina;
  std::string Type;  // cause of the change; "level" and "useItem" are also shown as drops
  int32_t StaminaInterval = 0;
  std::shared_ptr<UnlimitedStaminaData> UnlimitedStamina;

  void Describe(auto& field) {
    FIELDS(field, Stamina, Type, StaminaInterval);
    field("unlimitedstamina", UnlimitedStamina);
  }
  std::shared_ptr<StaminaData> ConvertStaminaData() const;
};

struct PointData : ResponseData {
  int32_t Min = 0, Max = 0;

  void Describe(auto& field) { FIELDS(field, Min, Max); }
};

struct StaminaMax : ResponseData {
  int32_t From = 0, To = 0;

  void Describe(auto& field) { FIELDS(field, From, To); }
};

struct UserLevelupData : ResponseData {
  std::string Code, Type;
  int32_t Level = 0;
  std::shared_ptr<PointData> Point;
  std::shared_ptr<Halvo::StaminaMax> StaminaMax;

  void Describe(auto& field) { FIELDS(field, Code, Type, Level, Point, StaminaMax); }
};

}  // namespace Halvo
