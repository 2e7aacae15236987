#include "game/features/fishing/FishingModel.h"

namespace Halvo {

template <class T> static std::shared_ptr<T> There(const std::shared_ptr<T>& record) {
  return record ? record : std::make_shared<T>();
}

void FishingModel::Enter(std::shared_ptr<Halvo::AreaEnterData> data) {
  AreaEnterData = There(data);
  AreaEnterData->Area = There(AreaEnterData->Area);
  UpdateItems(*There(AreaEnterData->Fishing));
  const auto today = AreaEnterData->Fishing ? AreaEnterData->Fishing->Today : nullptr;
  TodaySum = today ? today->Count : 0;
  CurrentSum = 0;
  GetFishDic.clear();
  UseShell = false;
}

void FishingModel::UpdateItems(const FishingSignsGetData& fishing) {
  BaitData = There(fishing.Bait);
  ChumData = There(fishing.Chum);
  FishingBoxData = There(fishing.FishingBox);
  for (auto* item : {&BaitData->Item, &ChumData->Item, &FishingBoxData->Item}) *item = There(*item);
}

bool FishingModel::IsLimitedArea() const { return AreaEnterData->Term && AreaEnterData->Term->End > 0; }

void FishingModel::AddSuccessData(const FishingCatchSuccessData& caught) {
  for (auto& fish : caught.List) {
    const auto* const known = GetFishDic.Find(fish->Code);
    const auto sum = known ? *known : std::make_shared<FishingFishSumData>(*fish);
    if (known) {
      sum->UpdateData(*fish);
      GetFishDic.Remove(fish->Code);
    }
    GetFishDic[fish->Code] = sum;
  }
  CurrentSum += int(caught.List.size());
  if (caught.Today) TodaySum = caught.Today->Count;
}

}  // namespace Halvo
