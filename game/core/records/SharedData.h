#pragma once
// Records that nearly every feature meets in replies. Times are milliseconds since 1970.
#include "engine/base/Time.h"
#include "game/core/records/ResponseData.h"

namespace Halvo {

struct TermData : ResponseData {
  double End = 0, Start = 0, Interim = 0, Debug = 0, Notice = 0;

  void Describe(auto& field) { FIELDS(field, End, Start, Interim, Debug, Notice); }
};

/// One piece of a set.
struct ItemSetData : Record {
  std::string Code;
  int32_t Value = 0;

  void Describe(auto& field) { FIELDS(field, Code, Value); }
};

/// An item in a shop, a reward, a storage or a drop.
struct BaseItemData : ResponseData {
  std::string Type;  // a kind of item or of money: "coin" is divur, "tesselCoin" gems, "lune" runes
  std::string Code;  // its first word is the category
  std::string Name, RawDescription, Copyright;
  std::optional<int64_t> End;  // when it expires
  std::string Thumbnail;
  int32_t Quantity = 0, Value = 0;
  DataList<ItemSetData> ItemSetList;

  void Describe(auto& field) {
    FIELDS(field, Type, Code, Name);
    field("description", RawDescription);
    FIELDS(field, Copyright, End, Thumbnail, Quantity, Value);
    field("itemsetlist", ItemSetList);
  }

  /// The server's, or one that fits its kind.
  std::string Description() const;
  bool IsExpired() const;
  /// The same as a plain item.
  virtual std::shared_ptr<BaseItemData> GetItemData() const;
};

/// What an action has brought, as it flies to the player.
struct DropData : BaseItemData {
  int32_t Value = 0;  // how many; the points of "garden" and "stamina"
  int32_t Divide = 0;
  std::string Method, Rare;
  bool IsAdded = false;  // counted in the player's totals already

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Value, Divide, Method, Rare);
  }
  std::shared_ptr<DropData> Clone() const;
};

/// For answers that give the player something.
struct WithDrops {
  DataList<DropData> Drops;

 protected:
  virtual ~WithDrops() = default;
};

/// What must be reached before something opens.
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

// ---- the lists that any reply may carry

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

/// The films around the end of a quest's step.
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

/// The harvest boost.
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

/// A reward for the first who come.
struct PresentchanceData : ResponseData {
  std::string Code, QuestId, Type, Status;
  std::shared_ptr<TermData> Term;
  int32_t Stock = 0;
  DataList<QuestRewardData> Rewards;
  DataList<DropData> Drops;

  void Describe(auto& field) { FIELDS(field, Code, QuestId, Type, Status, Term, Stock, Rewards, Drops); }
};

// ---- stamina and levels

/// A time in which stamina does not shrink.
struct UnlimitedStaminaData : IResponse {
  std::string Type;
  bool IsActive = false;  // it has begun
  double Start = 0, Expire = 0;

  void Describe(auto& field) { FIELDS(field, Type, IsActive, Start, Expire); }
  DateTime ExpireOffset() const { return Time::FromMilliseconds(int64_t(std::clamp(Expire, -1e15, 1e15))); }
  int64_t LeftMilliSec() const;  // negative once it has expired
};

/// What the root model publishes.
struct IBindableData : IResponse {};

struct StaminaData : IBindableData {
  int32_t Min = 0, Max = 0, Value = 0;
  int64_t Time = 0;             // from when on the next point grows
  int32_t StaminaInterval = 0;  // milliseconds for one point
  std::shared_ptr<UnlimitedStaminaData> UnlimitedStamina;

  int32_t RecoveryTimeSec = 0, AllRecoveryTimeSec = 0;
  int32_t DisplayValue = 0;  // without what still flies to the counter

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
  std::string Type;  // the cause; "level" and "useItem" are shown as drops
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
