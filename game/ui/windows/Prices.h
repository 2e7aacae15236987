#pragma once
#include "game/core/records/SharedData.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// How shops, exchanges and all that costs something speak of it.
class Prices {
 public:
  /// What has a price in gems is paid with gems, whatever else stands there.
  static bool IsInGems(const PriceData& price) { return price.TesselCoin > 0; }
  static int Cost(const PriceData& price) { return IsInGems(price) ? price.TesselCoin : price.Coin; }
  static std::string MoneyType(const PriceData& price) { return IsInGems(price) ? "tesselCoin" : "coin"; }
  static int Gems(const UserStatusData& status) { return status.TesselCoin ? status.TesselCoin->Balance : 0; }
  static int Balance(const UserStatusData& status, const PriceData& price) {
    return IsInGems(price) ? Gems(status) : status.Coin;
  }
  /// How many the player can buy now. A limit below 0 is none.
  static int Affordable(const UserStatusData& status, const PriceData& price, int limit);

  /// How much cheaper it is; nothing without a sale.
  static void ShowSale(YRImage& badge, YRText& text, const PriceData& price);
  /// In the colour of a sale while there is one.
  static void ShowPrice(YRText& text, const PriceData& price);
  static std::string LimitText(int limit);  // "あと3個購入可能"; empty without a limit
  static std::string TermText(const std::shared_ptr<TermData>& term);  // empty if it has no end
};

}  // namespace Halvo
