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

// ---- furniture

std::string* AreaUIModel::SceneryOf(std::string_view category) {
  if (category == "background") return &UseBackground;
  if (category == "foundation") return &UseFoundation;
  if (category == "foreground") return &UseForeground;
  if (category == "landsky") return &UseLandSky;
  return nullptr;
}

void AreaUIModel::SetFurnitureListPageData(std::shared_ptr<Halvo::UserFurnitureTargetListData> data) {
  for (auto& item : data->List) {
    std::string* const used = SceneryOf(item->Category);
    item->UsableQuantity = used ? item->Quantity() : item->Stock;
    if (!used) continue;
    if (used->empty()) {
      if (item->IsUse) *used = item->Code;
      continue;
    }
    item->IsUse = item->Code == *used;
    if (item->IsUse) --item->UsableQuantity;  // it is in the garden
  }
  _furnitureListData[data->Page] = data->List;
  UserFurnitureTargetListData = std::move(data);
}

const DataList<FurnitureData>* AreaUIModel::GetFurnitures(int page) const { return _furnitureListData.Find(page); }

void AreaUIModel::ResetListFurnitureListPageData() {
  UserFurnitureTargetListData = nullptr;
  _furnitureListData.clear();
  AreaFurnitureDataList.clear();
}

std::shared_ptr<FurnitureData> AreaUIModel::GetFurnitureData(const std::string& code) const {
  const auto find = [&](const DataList<FurnitureData>& list) {
    const auto found = std::ranges::find(
        list, code, [](auto& item) -> auto& { return item->Code; });
    return found == list.end() ? nullptr : *found;
  };
  for (auto& [page, list] : _furnitureListData) {
    if (auto item = find(list)) return item;
  }
  return find(AreaFurnitureDataList);
}

int AreaUIModel::GetUsableFurnitureQuantity(const std::string& code) {
  const int put = FurnitureEditQuantityDic[code];
  const auto item = GetFurnitureData(code);
  if (!item) return 0;
  if (!SceneryOf(item->Category)) return item->Stock - put;
  const bool isUsed = code == UseBackground || code == UseFoundation || code == UseForeground || code == UseLandSky;
  return item->Quantity() - (isUsed ? 1 : 0);
}

void AreaUIModel::UpdateFurnitureFavoriteData(const FurnitureData& item) {
  for (auto& [page, list] : _furnitureListData) {
    for (auto& other : list) {
      if (other->Code == item.Code) other->SetFavorite(item.Favorite());
    }
  }
}

}  // namespace Halvo
