#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Shop.h"

using namespace Halvo;

TEST(MoneyCommands, AreParsed) {
  TestCommands<ShopItemCommand, ShopDividudListCommand, ShopDedazavListCommand, ShopDedazavCheckCommand,
               SpotShopCheckCommand, SpotShopListCommand, SpotShopCloseCommand>();
  TestCommands<GachaTopCommand, GachaListCommand, GachaExchangeCommand, GachaSelectListCommand, GachaSelectCommand,
               TargetGachaCheckCommand>();
}
