#include "game/features/garden/FurnitureStock.h"

#include "game/features/garden/FurnitureCategories.h"

namespace Halvo {

void FurnitureStock::StartEditing(int furniture, bool hasOtherPortal) {
  FurnitureCapacity = MAX_FURNITURE - furniture;
  HasOtherPortal = hasOtherPortal;
  ClearItems();
  _put.clear();
  _scenery.clear();  // `_scenery` may contain a change that wasn't saved
}

void FurnitureStock::SetSoilCapacity(std::shared_ptr<AreaSoilMixCheckData> saved) {
  SoilCapacity = std::move(saved);
  for (auto& [code, count] : _put) {
    if (FurnitureCategories::IsSoil(code)) SoilCapacity->Value -= count;
  }
}

void FurnitureStock::Add(const DataList<FurnitureData>& page) {
  for (const Item& item : page) {
    if (item->IsUse && FurnitureCategories::IsScenery(*item)) _scenery.emplace(item->Category, item->Code);
    _items[item->Code] = item;
  }
  for (const Item& item : page) UpdateCounts(*item);
}

FurnitureStock::Item FurnitureStock::Find(const std::string& code) const {
  const auto found = _items.find(code);
  return found == _items.end() ? nullptr : found->second;
}

bool FurnitureStock::IsSceneryInUse(const FurnitureData& scenery) const {
  const auto used = _scenery.find(scenery.Category);
  return used != _scenery.end() && used->second == scenery.Code;
}

int FurnitureStock::UsableCount(const std::string& code) const {
  const Item item = Find(code);
  if (!item) return 0;
  if (FurnitureCategories::IsScenery(*item)) return item->Quantity() - IsSceneryInUse(*item);
  const auto put = _put.find(code);
  return item->Stock - (put == _put.end() ? 0 : put->second);
}

void FurnitureStock::AddPlaced(const std::string& code, int count) {
  _put[code] += count;
  if (!FurnitureCategories::IsSoil(code)) FurnitureCapacity -= count;
  else if (SoilCapacity) SoilCapacity->Value -= count;
  if (FurnitureCategories::IsOtherPortal(code)) HasOtherPortal = count > 0;
}

FurnitureStock::Item FurnitureStock::ToggleScenery(const Item& scenery) {
  std::string& used = _scenery[scenery->Category];
  return Find(std::exchange(used, used == scenery->Code ? "" : scenery->Code));
}

void FurnitureStock::UpdateCounts(FurnitureData& item) const {
  item.UsableQuantity = UsableCount(item.Code);
  if (const auto used = _scenery.find(item.Category); used != _scenery.end()) item.IsUse = used->second == item.Code;
  else if (item.Unique) item.IsUse = item.UsableQuantity < 1;
}

}  // namespace Halvo
