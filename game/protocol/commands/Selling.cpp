#include "game/protocol/commands/Selling.h"

#include "game/protocol/records/PageOf.h"

namespace Halvo {

std::shared_ptr<SellListData> SellListData::CloneSplitItemList(int startCloneIndex, int listSize, int page) const {
  return PageOf(*this, &SellListData::List, startCloneIndex, listSize, page);
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::SellListItemData)
