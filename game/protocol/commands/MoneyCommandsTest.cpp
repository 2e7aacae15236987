#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Shop.h"

using namespace Halvo;

TEST(MoneyCommands, AreUnderstood) {
  WalkCommands<ShopItemCommand, ShopDividudListCommand, ShopDedazavListCommand, ShopDedazavCheckCommand,
               SpotShopCheckCommand, SpotShopListCommand, SpotShopCloseCommand>();
  WalkCommands<GachaTopCommand, GachaListCommand, GachaExchangeCommand, GachaSelectListCommand, GachaSelectCommand,
               TargetGachaCheckCommand>();
}
