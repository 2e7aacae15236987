#include "game/protocol/commands/Exchange.h"

#include "game/protocol/records/PartOf.h"

namespace Halvo {

std::shared_ptr<ExchangeListData> ExchangeListData::CloneSplitItemList(int startCloneIndex, int listSize,
                                                                       int page) const {
  auto part = std::make_shared<ExchangeListData>();
  part->List = PartOf(List, startCloneIndex, listSize);
  part->Size = Size;
  part->Max = Max;
  part->Maxpage = Maxpage;
  part->Page = page;
  return part;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ExchangeListItemData)
