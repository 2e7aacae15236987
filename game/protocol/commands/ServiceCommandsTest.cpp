#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Developers.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/Notifications.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"

using namespace Halvo;

TEST(ServiceCommands, AreParsed) {
  TestCommands<FrontSettingCommand, FrontLogCommand, GodBullCommand, GodDrainCommand, GodTotoroCommand,
               NotificationCheckCommand, NotificationUpdateCommand, NotificationMemoryClearCommand>();
}

TEST(AccountCommands, AreParsed) {
  TestCommands<UserLoginCommand, UserHeartbeatCommand, UserTobuCheckCommand, UserStartCommand, UserTokenUpdateCommand,
               UserTutorialEndCommand, TutorialCompleteCommand, UserBirthUpdateCommand, UserAdvertisingCommand,
               UserAdvertisingResetCommand, UserStaminaCheckCommand, UserInformationGetCommand>();
  TestCommands<UserSettingGetCommand, UserSettingSaveCommand, UserSettingChatGetCommand, UserSettingChatSaveCommand,
               UserSettingMessageGetCommand, UserSettingMessageSaveCommand, UserSettingMessageSaveStatusCommand,
               UserLoadSettingCommand, UserSaveSettingCommand, UserLoadMessageSettingCommand,
               UserSaveMessageSettingCommand>();
}
