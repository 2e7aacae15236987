#include "game/features/shop/ShopWindows.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

void BaseShopConfirmWindow::UpdateData(const std::shared_ptr<ShopListItemData>& item, int count, Execute excute,
                                       Callback<void()> cancel) {
  const PriceData price = item->Price ? *item->Price : PriceData();
  _nameText->SetText(item->Name);
  _confirmText->SetText(StringUtility::join(
      StringUtility::ColorTag(YRColor::PinkFF8877, StringUtility::join(count, "個")), "を", count * Prices::Cost(price),
      Prices::IsInGems(price) ? "ジェム" : "zoru", "で購入します。\n よろしいですか？"));
  _excuteButton->OnClick([item, count, excute = std::move(excute)] { excute(item, count); });
  _cancelButton->OnClick(cancel);
  _closeButton->OnClick(cancel);
  _closeButton->Hide();
}

void BaseShopCompleteWindow::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _thumbnail->Initialize();
}

void BaseShopCompleteWindow::UpdateData(const ShopItemDetailData& item) {
  _nameText->SetText(item.Name);
  _thumbnail->LoadItem(item, _textureLoader);
  _thumbnail->SetValueText(item.Quantity);
  _thumbnail->ShowValue();
}

// ---- Sets

static void ShowCount(ItemThumbnail& thumbnail, int count) {
  thumbnail.SetValueText(count, TextAnchor::LowerRight, count > 999 ? std::optional(8) : std::nullopt);
}

void GemShopItemSetDetailItem::UpdateData(const BaseItemData& item, WeakRef<ITextureLoader> loader) {
  constexpr size_t MAX_NAME_LENGTH = 16;
  _thumbnail->Initialize();
  _thumbnail->LoadItem(item, loader);
  ShowCount(*_thumbnail, item.Value);
  _nameText->SetText(StringUtility::ApplyEllipsis(item.Name, MAX_NAME_LENGTH, "…"));
  _descriptionText->SetText(item.Description());
}

void GemShopItemSetInfoPopup::UpdateData(const ShopListItemData& item) {
  _itemContainer->ResetAll();
  for (auto& inner : item.InnerItems) {
    auto& row = UIComponentFactory::Make<GemShopItemSetDetailItem>("shop/GemShopItemSetDetailItem");
    row.UpdateData(*inner, _textureLoader);
    _itemContainer->Add(row);
  }
  _itemContainer->Refresh();
  _scroll->SetViewportSize(_itemContainer->Width(), _itemContainer->Height(), true);
}

REGISTER_COMPONENT(BaseShopConfirmWindow);
REGISTER_COMPONENT(BaseShopCompleteWindow);
REGISTER_COMPONENT(ShopItemDetailView);
REGISTER_COMPONENT(GemShopItemSetDetailItem);
REGISTER_COMPONENT(GemShopItemSetInfoPopup);

}  // namespace Halvo
