#include "game/features/gacha/GachaItemViews.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void GachaItemThumbnail::UpdateData(const GachaItemData& item, WeakRef<ITextureLoader> loader) {
  _itemThumb->Show();
  Pictures::ShowItem(*_itemThumb, item, loader);
  _hasLabel->Host().SetActive(item.HasItem);
  _rarityLabelText->SetText("");
  _outlineImage->SetImage(Resources::Get<Sprite>(GachaUtility::FrameOf(item.Rarity))).SetColor(0xFFFFFF);

  // The labels for animations and production are only for sets.
  const auto has = [&](std::string_view flag) { return std::ranges::find(item.Flags, flag) != item.Flags.end(); };
  const bool isSet = item.Code.starts_with("itemset"), isProduction = isSet && has("production");
  _itemSetLabel->Host().SetActive(isSet);
  _productionLabel->Host().SetActive(isProduction);
  _animationLabel->Host().SetActive(isProduction && has("animation"));

  const bool hasCrystal = GachaUtility::CheckCrystalUpIcon(item.CrystalCode, item.Rarity);
  _crystalHighRareBackground->Host().SetActive(hasCrystal && item.Rarity == "highRare");
  _crystalSuperRareBackground->Host().SetActive(hasCrystal && item.Rarity == "superRare");
  _crystalIcon->Host().SetActive(hasCrystal);
  if (hasCrystal) Pictures::ShowItem(*_crystalIcon, item.CrystalCode, std::move(loader));
}

void GachaItemWindow::Initialize(WeakRef<ITextureLoader> loader) {
  Window().Initialize(std::move(loader));
  _fittingButton->OnClick([this] { OnTappedFittingButton(); });
}

void GachaItemWindow::SetData(const BaseItemData& item, bool isCloth) {
  Window().SetData(item);
  _fittingButton->Host().SetActive(isCloth);
}

REGISTER_COMPONENT(GachaItemThumbnail);
REGISTER_COMPONENT(GachaItemWindow);

}  // namespace Halvo
