#include "game/protocol/commands/Selling.h"

#include "game/protocol/records/PartOf.h"

namespace Halvo {

std::shared_ptr<SellListData> SellListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  auto part = std::make_shared<SellListData>();
  part->List = PartOf(List, startCloneIndex, listSize);
  part->Size = Size;
  part->Max = Max;
  part->Maxpage = Maxpage;
  part->Page = page;
  return part;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::SellListItemData)
