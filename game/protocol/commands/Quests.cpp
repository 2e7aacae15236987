#include "game/protocol/commands/Quests.h"

namespace Halvo {

std::shared_ptr<BaseItemData> EventTaskData::GetItemData() const {
  auto item = BaseItemData::GetItemData();
  item->Thumbnail = Icon;
  return item;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::EventData)
COMPILE_RECORD(Halvo::InformationGetData)
