#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Abundance.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Gardening.h"

using namespace Halvo;

TEST(GardenCommands, AreParsed) {
  TestCommands<SoilPlantCommand, GridsWaterCommand, GridsHelpCommand, GridsHarvestCommand, GridsItemUseCommand,
               AbundanceStatusCommand, AbundanceStartCommand, AbundanceDetailCommand, ItemListGardenItemCommand,
               ItemGardenTargetListCommand, ItemGardenRecommendListCommand>();
}
