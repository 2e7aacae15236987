#include "game/protocol/commands/Shop.h"

#include "game/protocol/records/PageOf.h"

namespace Halvo {

std::shared_ptr<ShopListData> ShopListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  auto part = PageOf(*this, &ShopListData::List, startCloneIndex, listSize, page);
  part->Shop.clear();  // shop and tabs belong to the whole list only
  part->Tabs = nullptr;
  return part;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ShopListItemData)
