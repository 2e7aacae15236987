#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Developers.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Notifications.h"

using namespace Halvo;

TEST(ServiceCommands, AreUnderstood) {
  WalkCommands<FrontSettingCommand, FrontLogCommand, GodBullCommand, GodDrainCommand, GodTotoroCommand,
               NotificationCheckCommand, NotificationUpdateCommand, NotificationMemoryClearCommand>();
}
