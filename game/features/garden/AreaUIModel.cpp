#include "game/features/garden/AreaUIModel.h"

namespace Halvo {

static std::shared_ptr<UserItemData> OneFor(DataList<UserItemData> items, std::string_view category, bool isEventLock) {
  if (isEventLock) std::ranges::stable_sort(items, std::greater(), &UserItemData::Quantity);
  if (!items.empty()) return items.front();
  auto none = std::make_shared<UserItemData>();
  none->Category = category;
  none->Code = "instant_" + none->Category + "_all";
  return none;
}

void AreaUIModel::SetUserItemListData(const UserItemListData& data, bool isEventLock) {
  const auto merge = [&](std::string_view category) {
    DataList<UserItemData> items;
    for (auto& item : data.List) {
      if (item->Category == category && item->Code.find(":expired") == std::string::npos) items.push_back(item);
    }
    return OneFor(std::move(items), category, isEventLock);
  };
  GridsBoostItemMergeData = merge("boost");
  GridsLuckItemMergeData = merge("luck");
  GridsShizukusanItemMergeData = merge("shizukusan");
}

}  // namespace Halvo
