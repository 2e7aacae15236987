#include "game/features/shop/SpotShopViews.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/shop/ShopModel.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

using View = ViewConfiguration;

// ---- Goods

void SpotShopItemView::Initialize() {
  _quantityStepper->Initialize().SetRange(1, 1, true).SetCount(1);
  _quantityStepper->OnChangeCount = [this](int count) { OnChangeBuyNum(count); };
  _thumb->Initialize();
  for (auto& picture : _itemThumbnails) picture->Initialize();
}

void SpotShopItemView::UpdateData(const Item& item, const UserStatusData& status, WeakRef<ITextureLoader> loader) {
  const PriceData price = item->Price ? *item->Price : PriceData();
  _itemCode = item->Code;
  _thumb->LoadItem(*item, loader);
  _thumbHandler->OnTappedHandler = [this, item] { OnTappedThumbnail(item); };
  SetVisible(*_previewButton, ShopUtility::ContainsCloth(*item));
  _nameText->SetText(item->Name);
  Prices::ShowSale(*_saleRateBackground, *_rateText, *_originalPriceText, price);
  SetVisible(*_useLimitLabel, item->LimitTerm > 0);
  UpdateBuyContainer(*item, status);
  ShowContents(*item, loader);
}

void SpotShopItemView::ShowContents(const ShopListItemData& item, WeakRef<ITextureLoader> loader) {
  for (size_t i = 0; i < _itemThumbnails.size(); ++i) {
    SetVisible(*_itemThumbnails[i], i < item.InnerItems.size());
    if (i >= item.InnerItems.size()) continue;
    const auto inner = item.InnerItems[i];
    _itemThumbnails[i]->LoadItem(*inner, loader);
    _itemThumbnails[i]->SetValueText(inner->Value, TextAnchor::LowerRight,
                                     inner->Value > 999 ? std::optional(8) : std::nullopt);
    _thumbHandlers[i]->OnTappedHandler = [this, inner] { OnTappedThumbnail(inner); };
  }
}

void SpotShopItemView::UpdateBuyContainer(const ShopListItemData& item, const UserStatusData& status) {
  const PriceData price = item.Price ? *item.Price : PriceData();
  _cost = price.TesselCoin;
  _producibleNum = Prices::Affordable(status, price, item.Limit);
  Prices::ShowPrice(*_priceText, price);
  const bool isTooDear = Prices::Gems(status) < _cost;
  SetVisible(*_warningText, isTooDear);
  SetVisible(*_total, !isTooDear);
  SetVisible(*_gemButton, isTooDear);
  SetVisible(*_buyButton, !isTooDear);
  _limitText->SetText(Prices::LimitText(item.Limit));
  _quantityStepper->SetRange(1, std::max(1, _producibleNum), false);
  OnChangeBuyNum(_quantityStepper->Count);
  SetVisible(*_itemQuantityText, item.Quantity && !item.IsLocked);
  if (item.Quantity) _itemQuantityText->SetText(StringUtility::join("所持数 ", *item.Quantity));
}

void SpotShopItemView::OnChangeBuyNum(int count) {
  Prices::ShowTotal(*_totalPriceText, *_buyButton, _cost, count, _producibleNum);
}

// ---- Wagon

void SpotShopWagonView::Initialize() {
  _balloon->Hide();
  _balloon->SetPosition(10, -110);
}

void SpotShopWagonView::ShowBalloon() {
  _balloon->Show();
  Motion::MoveY(_balloon->Host(), -98, 0.44f).With(MotionParameter::Instance().UIPanelShowEase);
}

void SpotShopView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  ItemDetailWindow->Initialize(UITextureLoader());
  CompleteWindow->Initialize(UITextureLoader());
  ItemSetInfoWindow->Initialize(UITextureLoader());
  FittingWindow->Initialize();
  const auto style = std::make_shared<HorizontalLayoutStyle>();
  style->Align = YRAlignment::Bottom;
  style->Height = _scrollContainer->Height();
  _scrollContainer->Initialize(style);
  _wagon = UIComponentFactory::Make<SpotShopWagonView>("spotshop/SpotShopWagon");
  _wagon->Initialize();
  _scrollContainer->Add(*_wagon);
  HideUIMotion();
}

void SpotShopView::Clear() {
  for (auto& item : std::exchange(_items, {})) item->Host().Destroy();
}

SpotShopItemView& SpotShopView::AddItem(const std::shared_ptr<ShopListItemData>& item, const UserStatusData& status) {
  auto& card = UIComponentFactory::Make<SpotShopItemView>(item->HasSetItem() ? "spotshop/SpotShopSetItem"
                                                                             : "spotshop/SpotShopItem");
  card.Initialize();
  card.UpdateData(item, status, UITextureLoader());
  _scrollContainer->Add(card);
  _items.push_back(card);
  return card;
}

/// Lays out the cards. A single card is centred.
void SpotShopView::Refresh() {
  YRLayoutPadding padding{
      .Left = View::SafeAreaLeft(), .Right = View::SafeAreaRight(), .Bottom = View::SafeAreaBottom()};
  _scrollContainer->SetPadding(padding);
  _scrollContainer->Refresh();
  const float room = View::CanvasWidth() - _scrollContainer->Width();
  if (_items.size() < 2 && room > 0) {
    padding.Left += room * 0.5f;
    _scrollContainer->SetPadding(padding);
    _scrollContainer->Refresh();
  }
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void SpotShopView::ShowUIMotion() {
  HideUIMotion();
  for (BaseUIComponent* part :
       std::initializer_list<BaseUIComponent*>{CurrencyBar.Get(), CloseButton.Get(), _spotShopDetailView.Get()}) {
    part->Show();
  }
  _scroll->Lock();
  Motion::MoveX(_spotShopDetailView->Host(), 0, 1.25f)
      .With(MotionParameter::Instance().DropFlyYFrontCurve)
      .Delay(0.32f)
      .OnEnd([this] {
        _scroll->UnLock();
        _wagon->ShowBalloon();
      });
}

void SpotShopView::HideUIMotion() {
  for (BaseUIComponent* part :
       std::initializer_list<BaseUIComponent*>{CurrencyBar.Get(), CloseButton.Get(), _spotShopDetailView.Get()}) {
    part->Hide();
  }
  Motion::Cancel(_spotShopDetailView->Host());
  _spotShopDetailView->SetPosition((View::CanvasWidth() + _spotShopDetailView->Width()) * 0.5f, 0);
}

REGISTER_COMPONENT(SpotShopItemView);
REGISTER_COMPONENT(SpotShopWagonView);
REGISTER_COMPONENT(SpotShopCloseConfirmWindow);
REGISTER_COMPONENT(SpotShopView);

}  // namespace Halvo
