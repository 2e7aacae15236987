#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Designs.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Visitors.h"

using namespace Halvo;

TEST(AreaCommands, AreParsed) {
  TestCommands<AreaEnterCommand, AreaHelpCheckCommand, AreaSaveCommand, AreaSoilMixCheckCommand, AreaMapCommand>();
  TestCommands<ArchiveListCommand, ArchiveConditionGetCommand, ArchiveOpenCommand, ArchiveCloseCommand>();
  TestCommands<DesignListCommand, DesignPreviewCommand, DesignReplaceCommand, DesignSaveCommand, DesignRemoveCommand,
               DesignStorageExpandCommand>();
}

TEST(VisitorCommands, AreParsed) {
  TestCommands<AreaUserMoveCommand, AreaUserMoveEndCommand, AreaUserWarpCommand, AreaUserActionCommand,
               AreaUserStateCommand, AreaUserTypingCommand, AreaUserTalkCommand, AreaUserKickCommand,
               AreaUserProfileGetCommand, AreaUserProfileListCommand, AreaUserReportCommand, ChatStatusCommand,
               ChatAgreementAgreeCommand>();
}
