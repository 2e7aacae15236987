#include "game/protocol/commands/Recipes.h"

#include "game/protocol/records/PartOf.h"

namespace Halvo {

std::shared_ptr<BaseItemData> RecipeListItemData::GetItemData() const {
  auto item = BaseItemData::GetItemData();
  item->Thumbnail = Icon;
  return item;
}

std::shared_ptr<RecipeListData> RecipeListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  auto part = std::make_shared<RecipeListData>();
  part->Items = PartOf(Items, startCloneIndex, listSize);
  part->Type = Type;
  part->MaxPage = MaxPage;
  part->Size = Size;
  part->Total = Total;
  part->Page = page;
  return part;
}

std::shared_ptr<RecipeSeriesListData> RecipeSeriesListData::CloneSplitItemList(int startCloneIndex, int listSize,
                                                                               int page) const {
  auto part = std::make_shared<RecipeSeriesListData>();
  part->List = PartOf(List, startCloneIndex, listSize);
  part->Type = Type;
  part->Maxpage = Maxpage;
  part->Size = Size;
  part->Total = Total;
  part->Page = page;
  return part;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::RecipeListItemData)
