#pragma once
#include "game/core/records/SharedData.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Texts and calculations for prices in shops and exchanges.
class Prices {
 public:
  /// Returns whether the item is paid with gems. A price in gems takes precedence over one in coins.
  static bool IsInGems(const PriceData& price) { return price.TesselCoin > 0; }
  static int Cost(const PriceData& price) { return IsInGems(price) ? price.TesselCoin : price.Coin; }
  static std::string MoneyType(const PriceData& price) { return IsInGems(price) ? "tesselCoin" : "coin"; }
  static int Gems(const UserStatusData& status) { return status.TesselCoin ? status.TesselCoin->Balance : 0; }
  static int Balance(const UserStatusData& status, const PriceData& price) {
    return IsInGems(price) ? Gems(status) : status.Coin;
  }
  /// Returns how many pieces the player can buy now. `limit`: remaining purchases, negative if unlimited.
  static int Affordable(const UserStatusData& status, const PriceData& price, int limit);

  /// Shows the discount, or nothing without a sale.
  static void ShowSale(YRImage& badge, YRText& text, const PriceData& price);
  /// Shows the discount, and the original price struck out.
  static void ShowSale(YRImage& badge, YRText& text, YRText& originalPrice, const PriceData& price);
  /// Shows the price, in a different colour during a sale.
  static void ShowPrice(YRText& text, const PriceData& price);
  /// Shows the price of `count` pieces, and enables the button if the player can buy that many.
  static void ShowTotal(YRText& text, YRBaseButton& buy, int cost, int count, int affordable);
  static std::string LimitText(int limit);  // for example "あと3個購入可能"; empty without a limit
  static std::string TermText(const std::shared_ptr<TermData>& term);  // empty if the offer doesn't end
};

}  // namespace Halvo
