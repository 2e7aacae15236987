#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/Faq.h"
#include "game/protocol/commands/OlderDressup.h"
#include "game/protocol/commands/Payment.h"
#include "game/protocol/commands/Share.h"

using namespace Halvo;

TEST(BoardCommands, AreParsed) {
  TestCommands<BbsCheckAvailableCommand, BbsAgreementGetCommand, BbsAgreementAgreeCommand, BbsTopicListCommand,
               BbsTopicSaveCommand, BbsTopicSettingGetCommand, BbsTopicSettingSaveCommand, BbsPostListCommand,
               BbsPostGetCommand, BbsPostCreateCommand, BbsPostDeleteCommand, BbsPostReportCommand, BbsLikeCommand,
               BbsPostLikeListCommand, BbsNotificationCheckCommand, BbsNotificationListCommand, FaqListCommand,
               FaqListFaqCategoryCommand, DressupBodyCommand, DressupDressupCommand, DressupSaveThumbnailCommand,
               UserSaveAvatarCommand, UserUpdateBodyCommand, ItemListUserClothCommand, PaymentProductsCommand,
               PaymentLimitCommand, PaymentHistoryListCommand, ShareGetCommand>();
}
