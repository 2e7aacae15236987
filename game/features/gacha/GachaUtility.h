#pragma once
#include "game/framework/SceneCanvas.h"
#include "game/protocol/commands/Exchange.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Latest data from the server. The views refer to the same records, so changes show after their next update.
struct GachaModel {
  std::string CurrentCode;
  std::shared_ptr<GachaTopData> Top;       // null if only one gacha is shown
  double TopTime = 0;                      // time of the request in milliseconds
  std::shared_ptr<GachaListData> Current;  // selected gacha
  std::shared_ptr<ExchangeLunepartDetailData> LunePart;
};

/// Functions that the gacha's views share.
struct GachaUtility {
  /// Returns whether an item of this rarity includes a crystal.
  static bool CheckCrystalUpIcon(std::string_view crystalCode, std::string_view rarity);
  static bool CheckPriceList(const DataList<GachaBonusPriceData>& prices);

  /// Returns the discount in percent.
  static int Discount(int price, int originalPrice);
  /// Returns a text like "レア以上確定", or an empty one if nothing is guaranteed.
  static std::string GuaranteeText(std::string_view bonusCode);
  /// Shows the guarantee for several draws. If the player has too few gems, the text also tells the number of draws.
  static void ShowGuarantee(YRImage& balloon, YRText& text, const GachaListData& gacha);
  static bool CanPay(const GachaListData& gacha, int gems);

  // ---- Look by rarity
  struct Effects {
    EffectType Appears, Result;
  };
  static Effects EffectsOf(std::string_view rarity);
  static void ShowItem(ItemThumbnail& thumbnail, const GachaItemData& item, WeakRef<ITextureLoader> loader);
  static std::string FrameOf(std::string_view rarity);

  /// Returns null until the effects have loaded.
  static EffectBase* Play(EffectType type, SceneCanvas::Gacha canvas, const BaseUIComponent& anchor, Vec3 place,
                          float scale = 1);
};

}  // namespace Halvo
