#include "game/protocol/commands/Recipes.h"

#include "game/protocol/records/PageOf.h"

namespace Halvo {

std::shared_ptr<BaseItemData> RecipeListItemData::GetItemData() const {
  auto item = BaseItemData::GetItemData();
  item->Thumbnail = Icon;
  return item;
}

std::shared_ptr<RecipeListData> RecipeListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  return PageOf(*this, &RecipeListData::Items, startCloneIndex, listSize, page);
}

std::shared_ptr<RecipeSeriesListData> RecipeSeriesListData::CloneSplitItemList(int startCloneIndex, int listSize,
                                                                               int page) const {
  return PageOf(*this, &RecipeSeriesListData::List, startCloneIndex, listSize, page);
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::RecipeListItemData)
