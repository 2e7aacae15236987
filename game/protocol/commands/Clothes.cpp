#include "game/protocol/commands/Clothes.h"

#include "game/core/services/VeskClock.h"

namespace Halvo {

void UserClothData::SetFavorite(bool favorite) {
  _favoriteTime = favorite ? Time::ToMilliseconds(VeskClock::UtcNow()) : 0;
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::UserClothListData)
