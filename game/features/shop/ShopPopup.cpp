#include "game/features/shop/ShopPopup.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

void ShopExcuteView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float NARROW = -1.28f;
  _textureLoader = std::move(loader);
  _previewButton->OnClick([this] { OnTappedPreviewButton(); });
  _fittingView->OnClickBackButton = [this] { OnTappedPreviewBackButton(); };
  for (auto& button : {_cancelButton, _closeButton}) button->OnClick([this] { OnTappedCancelButton(); });
  _thumb->Initialize();
  _quantityStepper->Initialize().SetRange(1, 1, true).SetCount(1);
  _quantityStepper->OnChangeCount = [this](int count) { OnChangeBuyNum(count); };
  _buyButton->Disable();
  _fittingView->Initialize();
  _questTaskText->MeshTextCharacterSpacing(NARROW);
}

void ShopExcuteView::OnSelectItem(const Item& item, const UserStatusData& status) {
  const PriceData price = item->Price ? *item->Price : PriceData();
  SetVisible(*_buyContainer, !item->IsLocked);
  SetVisible(*_closeButton, item->IsLocked);
  SetVisible(*_unlockHintContainer, item->IsLocked);
  _unlockHintText->SetText(item->Conditions.empty() ? "" : item->Conditions.front()->Description);

  _itemCode = item->Code;
  _thumb->LoadItem(*item, _textureLoader);
  SetVisible(*_previewButton, ShopUtility::ContainsCloth(*item));
  _nameText->SetText(item->Name);
  Prices::ShowPrice(*_priceText, price);
  Prices::ShowSale(*_saleRateBackground, *_rateText, *_originalPriceText, price);

  _limitText->SetText(Prices::LimitText(item->Limit));
  SetVisible(*_useLimitLabel, item->LimitTerm > 0);

  _cost = Prices::Cost(price);
  _isInGems = Prices::IsInGems(price);
  _limit = item->Limit;
  _producibleNum = Prices::Affordable(status, price, item->Limit);
  _quantityStepper->SetRange(1, std::max(1, _producibleNum), true).SetCount(1);
  OnChangeBuyNum(1);
  UpdateCount(*item);
  if (item->IsLocked) _itemQuantityText->Hide();

  _buyButton->OnClick([this, item] { OnTappedBuyButton(item, _quantityStepper->Count); });
  SetVisible(*_itemsetInfoButton, item->HasSetItem());
  SetVisible(*_infoButton, !item->HasSetItem());
  _infoButton->OnClick([this, item] { OnClickInfoButton(item); });
  _itemsetInfoButton->OnClick([this, item] { OnClickItemSetInfoButton(item); });
  _fittingView->UpdateData(*item);
}

bool ShopExcuteView::MatchesOffer(const ShopListItemData& item) const {
  const PriceData price = item.Price ? *item.Price : PriceData();
  return Prices::Cost(price) == _cost && Prices::IsInGems(price) == _isInGems && item.Limit == _limit;
}

void ShopExcuteView::UpdateCount(const ShopListItemData& item) {
  const std::string until = Prices::TermText(item.Term);
  _termText->SetText(until);
  SetVisible(*_ribbonImage, !until.empty());
  SetVisible(*_itemQuantityText, item.Quantity.has_value());
  if (item.Quantity) _itemQuantityText->SetText(StringUtility::join("所持数 ", *item.Quantity));
  SetVisible(*_questTaskContainer, item.QuestTaskCount >= 1);
  _questTaskText->SetText(std::to_string(item.QuestTaskCount));
}

void ShopExcuteView::OnChangeBuyNum(int count) {
  Prices::ShowTotal(*_totalPriceText, *_buyButton, _cost, count, _producibleNum);
}

void ShopExcuteView::ShowPreview() {
  _fittingView->Show();
  _container->Hide();
}

void ShopExcuteView::HidePreview() {
  _fittingView->Hide();
  _container->Show();
}

void ShopPopup::Initialize(WeakRef<ITextureLoader> loader) {
  _excuteView->OnTappedPreviewButton = [this] {
    SetSize(Width(), _fittingViewHeight);
    _excuteView->ShowPreview();
  };
  _excuteView->OnTappedPreviewBackButton = [this] {
    SetSize(Width(), _excuteViewHeight);
    _excuteView->HidePreview();
  };
  _excuteView->Initialize(std::move(loader));
}

REGISTER_COMPONENT(ShopExcuteView);
REGISTER_COMPONENT(ShopPopup);

}  // namespace Halvo
