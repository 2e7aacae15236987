#pragma once
// Records for daily requests of buyers, with a bonus for early delivery. No command uses them yet.
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// Parts of the bonus for early delivery.
struct BreakdownData : Record {
  double EarlyQuestClear = 0, MainQuestClear = 0, DeliveryTime = 0;

  void Describe(auto& field) { FIELDS(field, EarlyQuestClear, MainQuestClear, DeliveryTime); }
};
struct BonusTimeData : Record {
  int64_t Start = 0, End = 0;
  double Scale = 0;
  std::shared_ptr<BreakdownData> Breakdown;

  void Describe(auto& field) { FIELDS(field, Start, End, Scale, Breakdown); }
};

struct RewardData : ResponseData {
  std::string Type, Name, Code;
  int32_t Min = 0, Max = 0, Value = 0;
  std::string Recipe, Animal;

  void Describe(auto& field) { FIELDS(field, Type, Name, Code, Min, Max, Value, Recipe, Animal); }
};
struct SellTaskData : ResponseData {
  std::string Title, Type, Code, Icon, Typeicon;
  int32_t Quantity = 0, Progress = 0, AsCoin = 0;
  bool IsEvent = false;
  std::string Info;

  void Describe(auto& field) {
    FIELDS(field, Title, Type, Code, Icon, Typeicon, Quantity, Progress, AsCoin, IsEvent, Info);
  }
};
struct SellDailyTaskData : ResponseData {
  std::vector<std::string> List;
  bool Complete = false;
  std::string Thumbnail;
  DataList<RewardData> Rewards;
  std::shared_ptr<SellTaskData> Task, Term;

  void Describe(auto& field) { FIELDS(field, List, Complete, Thumbnail, Rewards, Task, Term); }
};
struct SellEventBonusData : ResponseData {
  double Scale = 0;
  std::string Url;

  void Describe(auto& field) { FIELDS(field, Scale, Url); }
};
struct SellInfoData : ResponseData {
  std::string Code, Name, Description;
  int32_t Quantity = 0;
  std::shared_ptr<RewardData> Rewards;
  std::shared_ptr<BonusTimeData> BonusTime;
  int32_t Index = 0, PageIndex = 0;  // position on the screen; set by the client

  void Describe(auto& field) { FIELDS(field, Code, Name, Description, Quantity, Rewards, BonusTime); }
};
struct SellTermData : ResponseData {
  int64_t Start = 0, End = 0, Order = 0;

  void Describe(auto& field) { FIELDS(field, Start, End, Order); }
};

}  // namespace Halvo
