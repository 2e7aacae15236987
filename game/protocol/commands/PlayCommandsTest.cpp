#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Exchange.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Notices.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/commands/Ranking.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/commands/Selling.h"

using namespace Halvo;

TEST(PlayCommands, AreParsed) {
  TestCommands<ExchangeListCommand, ExchangeItemCommand, ExchangeLunepartDetailCommand, ExchangeLunepartCommand,
               FishingRewardListCommand, FishingFishListCommand, FishingAreaListCommand, FishingSignsGetCommand,
               FishingAreaStatusCommand, FishingFishNibbleCommand, FishingCatchSuccessCommand,
               FishingCatchFailureCommand, FishingItemUseCommand, AnnounceListCommand, AnnounceReadCommand,
               AnnounceLpListCommand, PromotionCrossInviteCommand, GiftListCommand, GiftHistoryListCommand,
               GiftReceiveCommand, GiftReceiveAllCommand, LoginBonusGetCommand, InformationGetCommand,
               InformationSpotGetCommand, InformationEventGetCommand, InformationBaseGetCommand,
               PresentchanceListCommand, QuestHistoryListCommand, RankingGetCommand, RankingRewardListCommand,
               RecipeListCommand, RecipeSeriesListCommand, RecipeMakeCommand, SellListCommand, SellItemCommand>();
}
