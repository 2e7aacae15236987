#pragma once
#include "game/protocol/commands/Notifications.h"
#include "game/protocol/commands/Shop.h"
#include "sandbox/Game.h"

namespace Sandbox {

constexpr const char* WAGON = "shop_wagon";

/// Returns a shop's item with its price and limit, for screens that sell it elsewhere. Null if the shop doesn't have
/// it.
std::shared_ptr<ShopListItemData> FindShopItem(Transaction& transaction, std::string_view shop, std::string_view code);

/// Returns the code of the wagon, or an empty one while it isn't there.
std::shared_ptr<SpotShopActivateData> SpotShop(Transaction& transaction);

/// Returns the notice about the gem store. Null if there is none, or the player has seen it.
std::shared_ptr<NotificationTesselCoinShopData> GemStoreNotice(Transaction& transaction);

/// Returns the codes of the limited gachas, separated by blanks.
std::string NewestGachas(Transaction& transaction);
/// Makes clients open a gacha when the player next enters an area. An empty `player` means all players.
void PushGachaOffer(Game& game, const std::string& gacha, std::string_view player = {});
/// Opens the gacha from whose last draw the player has yet to choose. Does nothing if there is none.
void PushOpenChoice(Transaction& transaction);

}  // namespace Sandbox
