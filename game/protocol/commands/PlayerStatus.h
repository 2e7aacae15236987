#pragma once
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/PlayerStatusData.h"

namespace Halvo {

struct UserStaminaCheckCommand : Command<"user.stamina.check", UserStaminaUpdateData> {};
struct UserInformationGetCommand : Command<"user.information.get", UserInformationGetData> {};

}  // namespace Halvo
