#include "game/protocol/commands/Designs.h"

namespace Halvo {
namespace {

using Group = std::pair<std::shared_ptr<DesignPreviewItemArrayData>, const char*>;

DataList<DesignPreviewItemData> Join(std::initializer_list<Group> groups) {
  DataList<DesignPreviewItemData> items;
  for (auto& [group, category] : groups) {
    if (!group) continue;
    for (auto& item : group->List) {
      item->Category = category;
      items.push_back(item);
    }
  }
  return items;
}

}  // namespace

DataList<DesignPreviewItemData> DesignPreviewItemListData::GetReplaceFurnitureList() const {
  if (!Replace) return {};
  return Join({{Replace->Foundation, "土台"},
               {Replace->Landsky, "空"},
               {Replace->Foreground, "前景"},
               {Replace->Background, "背景"}});
}

DataList<DesignPreviewItemData> DesignPreviewItemListData::GetPlaceFurnitureList() const {
  if (!Place) return {};
  return Join({{Place->Soil, "畑"},
               {Place->Furniture, "家具"},
               {Place->Bbs, "機能付き家具"},
               {Place->OtherPortal, "機能付き家具"},
               {Place->Production, "機能付き家具"},
               {Place->Goods, "雑貨"},
               {Place->Other, "タイル/柵系"},
               {Place->House, "家"},
               {Place->Tree, "木"}});
}

std::shared_ptr<AreaUpdateData> DesignPreviewData::ConvertToAreaUpdateData() const {
  auto data = std::make_shared<AreaUpdateData>();
  data->Area = std::make_shared<AreaEnterAreaData>();
  data->Area->Position = Portal;
  if (Area) {
    data->Area->Size = Area->Size;
    data->Area->Sky = Area->Sky;
    data->Area->Background = Area->Background;
    data->Area->Foreground = Area->Foreground;
    data->Area->Foundation = Area->Foundation;
  }
  data->Area->Soils = Soils;
  data->Area->Furnitures = Furnitures;
  return data;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::DesignListData)
COMPILE_RECORD(Halvo::DesignPreviewData)
