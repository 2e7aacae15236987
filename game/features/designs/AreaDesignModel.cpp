#include "game/features/designs/AreaDesignModel.h"

namespace Halvo {

void AreaDesignModel::AddUserDesignData(const DataList<AreaDesignData>& list) {
  for (auto& design : list)
    UserDesignDataDic[design->StorageCode.empty() ? design->Code : design->StorageCode] = design;
}

void AreaDesignModel::AddOfficialDesignData(const DataList<AreaDesignData>& list) {
  for (auto& design : list) OfficialDesignDataDic[design->Code] = design;
}

std::string AreaDesignModel::GetSavableAreaDesignCode() const {
  for (auto& [code, design] : UserDesignDataDic) {
    if (!design->IsLocked && design->IsClear) return design->StorageCode;
  }
  return {};
}

AreaDesignModel::Design AreaDesignModel::FirstFilled(const Designs& designs) {
  for (auto& [code, design] : designs) {
    if (!design->IsClear) return design;
  }
  return nullptr;
}

std::shared_ptr<DesignPreviewData> AreaDesignModel::GetDesignPreviewData(const std::string& code) const {
  const auto* preview = _previews.Find(code);
  return preview ? *preview : nullptr;
}

}  // namespace Halvo
