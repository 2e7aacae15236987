#include "game/protocol/records/AreaData.h"

#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/protocol/commands/Fishing.h"

namespace Halvo {

void FurnitureData::SetFavorite(bool favorite) {
  _favoriteTime = favorite ? Time::ToMilliseconds(VeskClock::UtcNow()) : 0;
}

std::string NpcBridgeData::ToString() const {
  return StringUtility::join("{type:", Type, ",name:", Name, ",resource:", Resource, ",skin:", Skin, "}");
}

std::string AreaBridgeData::ToString() const {
  return StringUtility::join("{npcCode:", NpcCode, ",npc:", Npc ? Npc->ToString() : "", "}");
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::AreaEnterData)
COMPILE_RECORD(Halvo::AreaEnterAreaData)
COMPILE_RECORD(Halvo::AvatarData)
COMPILE_RECORD(Halvo::UserStatusData)
