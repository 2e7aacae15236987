#include "game/protocol/commands/Shop.h"

#include "game/protocol/records/PartOf.h"

namespace Halvo {

std::shared_ptr<ShopListData> ShopListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  auto part = std::make_shared<ShopListData>();
  part->List = PartOf(List, startCloneIndex, listSize);
  part->Maxpage = Maxpage;
  part->Size = Size;
  part->Total = Total;
  part->Page = page;
  return part;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ShopListItemData)
