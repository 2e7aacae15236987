#include "game/protocol/commands/Notices.h"

namespace Halvo {

std::shared_ptr<DropData> LoginBonusItemData::ToDrop() const {
  auto drop = std::make_shared<DropData>();
  drop->Value = Value;
  drop->Type = Type;
  drop->Code = Code;
  drop->Name = Name;
  drop->Divide = Divide;
  drop->Thumbnail = Thumbnail;
  drop->IsAdded = true;  // the server's later totals already include the item
  return drop;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::AnnounceListData)
COMPILE_RECORD(Halvo::GiftListData)
COMPILE_RECORD(Halvo::LoginBonusGetData)
