#pragma once
#include "game/protocol/commands/Notifications.h"
#include "game/protocol/commands/Shop.h"
#include "sandbox/Game.h"

namespace Sandbox {

constexpr const char* WAGON = "shop_wagon";

/// What a shop says of one of its things, for whoever sells it elsewhere. Null if it has no such thing.
std::shared_ptr<ShopListItemData> FindShopItem(Transaction& transaction, std::string_view shop, std::string_view code);

/// The shop on wheels, without a name while it is elsewhere.
std::shared_ptr<SpotShopActivateData> SpotShop(Transaction& transaction);

/// What the store for gems says of itself until the player has been there. Null if that is nothing.
std::shared_ptr<NotificationTesselCoinShopData> GemStoreNotice(Transaction& transaction);

/// The gachas that are there for a while.
std::string NewestGachas(Transaction& transaction);
/// Lets a player see a gacha when he next comes somewhere; all of them if no code is given.
void PushGachaOffer(Game& game, const std::string& gacha, std::string_view player = {});
/// The same for one from which the player has yet to choose.
void PushOpenChoice(Transaction& transaction);

}  // namespace Sandbox
