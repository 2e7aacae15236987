#include "game/features/gacha/GachaBonusItem.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void GachaBonusItem::Initialize(WeakRef<ITextureLoader> loader, bool isTapMotion) {
  _textureLoader = std::move(loader);
  if (!isTapMotion) return;
  OnDownHandler = [this](const Pointer&) { Swell(true); };
  OnUpHandler = [this](const Pointer&) { Swell(false); };
}

void GachaBonusItem::Swell(bool isPressed) {
  constexpr Vec2 REST{1, 1}, LARGE{1.1f, 1.1f};
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(Host());
  Host().SetScale(isPressed ? REST : LARGE);
  if (isPressed) Motion::Scale(Host(), LARGE, motion.UIBtnOverDuration).With(motion.UIBtnOverEase);
  else Motion::Scale(Host(), REST, motion.UIBtnOutDuration).With(motion.UIBtnOutEase);
}

void GachaBonusItem::OnClick(Callback<void()> action) {
  OnTappedHandler = [action = std::move(action)](const Pointer&) { action(); };
}

void GachaBonusItem::UpdateData(const GachaBonusRewardData& bonus, int playedCount, bool isArrow) {
  const bool isItem = bonus.Type == "item", isGuarantee = bonus.Type == "ensure";
  _thumbnail->Host().SetActive(isItem);
  if (isItem) Pictures::ShowItem(*_thumbnail, bonus.Code, _textureLoader);
  _rareLabel->Host().SetActive(isGuarantee && bonus.Code == "rare");
  _highRareLabel->Host().SetActive(isGuarantee && bonus.Code == "highrare");

  const int left = bonus.Count - playedCount;
  _countContainer->Host().SetActive(left > 0);
  _getLabel->Host().SetActive(left < 1);
  _countText->SetText(left == 1 ? "今回" : StringUtility::join("あと", left, "回"));
  _arrow->Host().SetActive(isArrow);
}

void GachaBonusItem::ShowNext(const GachaListData& gacha) {
  if (!gacha.NextBonus.empty()) UpdateData(*gacha.NextBonus.front(), gacha.PlayedCount, false);
  Host().SetActive(!gacha.NextBonus.empty());
}

void GachaBonusPrice::UpdateText(int count, int price) {
  _countText->SetText(StringUtility::join(count, "回目"));
  _priceText->SetText(price >= 1 ? StringUtility::join(price, "ジェム") : count == 1 ? "初回無料" : "無料");
}

void GachaCrystalUpIcon::UpdateData(const std::string& crystalCode, std::string_view rarity,
                                    WeakRef<ITextureLoader> loader) {
  const bool isThere = GachaUtility::CheckCrystalUpIcon(crystalCode, rarity);
  Host().SetActive(isThere);
  if (!isThere) return;
  _highRare->Host().SetActive(rarity == "highRare");
  _superRare->Host().SetActive(rarity == "superRare");
  if (std::exchange(_crystalCode, crystalCode) != crystalCode) {
    Pictures::ShowItem(*_thumbnail, crystalCode, std::move(loader));
  }
}

REGISTER_COMPONENT(GachaBonusItem);
REGISTER_COMPONENT(GachaBonusPrice);
REGISTER_COMPONENT(GachaCrystalUpIcon);

}  // namespace Halvo
