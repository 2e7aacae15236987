#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// What is known of this visit to a fishing spot. The records are never null.
struct FishingModel {
  std::shared_ptr<Halvo::AreaEnterData> AreaEnterData;
  std::shared_ptr<FishingBaitData> BaitData;
  std::shared_ptr<FishingChumData> ChumData;
  std::shared_ptr<FishingFishingBoxData> FishingBoxData;
  bool UseShell = false;  // one was blown, and nothing has nibbled since
  int TodaySum = 0, CurrentSum = 0;
  OrderedMap<std::shared_ptr<FishingFishSumData>> GetFishDic;  // by code; what was caught last stands last
  std::shared_ptr<ShareGetData> ShareData;

  FishingModel() { Enter({}); }
  const std::string& AreaId() const { return AreaEnterData->Area->AreaId; }
  bool IsLimitedArea() const;
  void Enter(std::shared_ptr<Halvo::AreaEnterData> data);
  /// What the player has to fish with.
  void UpdateItems(const FishingSignsGetData& fishing);
  void AddSuccessData(const FishingCatchSuccessData& caught);
};

}  // namespace Halvo
