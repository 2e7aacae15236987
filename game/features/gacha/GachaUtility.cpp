#include "game/features/gacha/GachaUtility.h"

#include <cmath>

#include "engine/data/Resources.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

bool GachaUtility::CheckCrystalUpIcon(std::string_view crystalCode, std::string_view rarity) {
  return !crystalCode.empty() && (rarity == "highRare" || rarity == "superRare");
}

bool GachaUtility::CheckPriceList(const DataList<GachaBonusPriceData>& prices) {
  return prices.size() > 1 || (prices.size() == 1 && prices.front()->Count != 0);
}

int GachaUtility::Discount(int price, int originalPrice) {
  if (price >= originalPrice || originalPrice <= 0) return 0;
  return int(std::nearbyint((1 - float(price) / float(originalPrice)) * 100));
}

std::string GachaUtility::GuaranteeText(std::string_view bonusCode) {
  if (bonusCode == "rare") return "レア以上確定";
  if (bonusCode == "highrare") return "ハイレア以上確定";
  return bonusCode == "superrare" ? "激レア確定" : "";
}

bool GachaUtility::CanPay(const GachaListData& gacha, int gems) {
  return gacha.TesselCoin && std::trunc(gacha.TesselCoin->Balance) >= gems;
}

void GachaUtility::ShowGuarantee(YRImage& balloon, YRText& text, const GachaListData& gacha) {
  constexpr float WIDTH = 74, WIDE = 92, HEIGHT = 23;
  const auto payment = gacha.ConsecutivePayment();
  const std::string words = payment && payment->BonusType == "ensure" ? GuaranteeText(payment->BonusCode) : "";
  balloon.Host().SetActive(!words.empty());
  if (words.empty()) return;
  const bool isShort = gacha.TesselCoin && !CanPay(gacha, payment->Price);
  balloon.SetSize(payment->BonusCode == "highrare" ? WIDE : WIDTH, HEIGHT);
  text.SetText(isShort ? StringUtility::join(payment->Times, "連", words) : words);
}

GachaUtility::Effects GachaUtility::EffectsOf(std::string_view rarity) {
  using enum EffectType;
  if (rarity == "rare") return {GachaAdditemrare, GachaResultrare};
  if (rarity == "highRare") return {GachaAdditemhigh, GachaResulthigh};
  if (rarity == "superRare") return {GachaAdditemultra, GachaResultultra};
  return {GachaAdditem, GachaResult};
}

std::string GachaUtility::FrameOf(std::string_view rarity) {
  const bool isKnown = rarity == "rare" || rarity == "highRare" || rarity == "superRare";
  return "play/gacha-frame-" + std::string(isKnown ? rarity : "normal");
}

void GachaUtility::ShowItem(ItemThumbnail& thumbnail, const GachaItemData& item, WeakRef<ITextureLoader> loader) {
  thumbnail.Host()
      .Find("frame")
      ->Get<YRImage>()
      ->SetImage(Resources::Get<Sprite>(FrameOf(item.Rarity)))
      .SetColor(0xFFFFFF);
  thumbnail.LoadItem(item, std::move(loader));
}

EffectBase* GachaUtility::Play(EffectType type, SceneCanvas::Gacha canvas, const BaseUIComponent& anchor, Vec3 place,
                               float scale) {
  scale *= ViewConfiguration::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder("Gacha", int(canvas));
  return YREffectManager::Instance().Play(type, SortingLayerDefine::BaseUI, order, &anchor.Host(), place,
                                          Vec2{scale, scale});
}

}  // namespace Halvo
