#pragma once
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Share.h"

namespace Halvo {

/// Data of the current visit to a fishing spot. The records are never null.
struct FishingModel {
  std::shared_ptr<Halvo::AreaEnterData> AreaEnterData;
  std::shared_ptr<FishingBaitData> BaitData;
  std::shared_ptr<FishingChumData> ChumData;
  std::shared_ptr<FishingFishingBoxData> FishingBoxData;
  bool UseShell = false;  // a conch shell was used, and no fish has bitten since
  int TodaySum = 0, CurrentSum = 0;
  OrderedMap<std::shared_ptr<FishingFishSumData>> GetFishDic;  // catches by code; the latest catch is last
  std::shared_ptr<ShareGetData> ShareData;

  FishingModel() { Enter({}); }
  const std::string& AreaId() const { return AreaEnterData->Area->AreaId; }
  bool IsLimitedArea() const;
  void Enter(std::shared_ptr<Halvo::AreaEnterData> data);
  /// Replaces the data of bait, chum and shells.
  void UpdateItems(const FishingSignsGetData& fishing);
  void AddSuccessData(const FishingCatchSuccessData& caught);
};

}  // namespace Halvo
