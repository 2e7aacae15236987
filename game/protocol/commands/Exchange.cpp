#include "game/protocol/commands/Exchange.h"

#include "game/protocol/records/PageOf.h"

namespace Halvo {

std::shared_ptr<ExchangeListData> ExchangeListData::CloneSplitItemList(int startCloneIndex, int listSize,
                                                                       int page) const {
  return PageOf(*this, &ExchangeListData::List, startCloneIndex, listSize, page);
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::ExchangeListItemData)
