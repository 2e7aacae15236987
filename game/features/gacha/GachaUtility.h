#pragma once
#include "game/framework/SceneCanvas.h"
#include "game/protocol/commands/Exchange.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// What the server has said last. The views show the same records, so what is changed here shows with their next
/// update.
struct GachaModel {
  std::string CurrentCode;
  std::shared_ptr<GachaTopData> Top;       // none if the screen shows one gacha alone
  double TopTime = 0;                      // when it was asked for
  std::shared_ptr<GachaListData> Current;  // the gacha that is looked at
  std::shared_ptr<ExchangeLunepartDetailData> LunePart;
};

/// What the parts of the gacha screen share.
struct GachaUtility {
  /// The best things bring a crystal along, if there is one.
  static bool CheckCrystalUpIcon(std::string_view crystalCode, std::string_view rarity);
  static bool CheckPriceList(const DataList<GachaBonusPriceData>& prices);

  /// By how many percent it is cheaper.
  static int Discount(int price, int originalPrice);
  /// "レア以上確定". Empty if nothing is guaranteed.
  static std::string GuaranteeText(std::string_view bonusCode);
  /// Says what several draws guarantee. Who can't pay them sees how many it takes.
  static void ShowGuarantee(YRImage& balloon, YRText& text, const GachaListData& gacha);
  static bool CanPay(const GachaListData& gacha, int gems);

  // ---- by the rarity of a thing
  struct Effects {
    EffectType Appears, Result;
  };
  static Effects EffectsOf(std::string_view rarity);
  static void ShowItem(ItemThumbnail& thumbnail, const GachaItemData& item, WeakRef<ITextureLoader> loader);
  static std::string FrameOf(std::string_view rarity);

  /// Null while there are no effects.
  static EffectBase* Play(EffectType type, SceneCanvas::Gacha canvas, const BaseUIComponent& anchor, Vec3 place,
                          float scale = 1);
};

}  // namespace Halvo
