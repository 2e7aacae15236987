#pragma once
#include "game/features/shop/ShopWindows.h"
#include "game/framework/BaseView.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Card of an item, with everything that is needed to buy it.
class SpotShopItemView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<ShopListItemData>;
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedThumbnail;

  YRBaseButton& PreviewButton() const { return *_previewButton; }
  YRThickButton& BuyButton() const { return *_buyButton; }
  YRBaseButton& GemButton() const { return *_gemButton; }
  int QuantityCount() const { return _quantityStepper->Count; }
  const std::string& ItemCode() const { return _itemCode; }

  void Initialize();
  void UpdateData(const Item& item, const UserStatusData& status, WeakRef<ITextureLoader> loader);
  /// Updates the price and the number that can be bought, after the balance or the stock has changed.
  void UpdateBuyContainer(const ShopListItemData& item, const UserStatusData& status);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _previewButton, _buyButton, _gemButton, _thumb, _nameText, _limitText, _saleRateBackground, _rateText,
           _priceText, _originalPriceText, _totalPriceText, _quantityStepper, _itemQuantityText, _useLimitLabel,
           _warningText, _thumbHandler, _total);
    field("itemThumbnails", _itemThumbnails, Optional);
    field("thumbHandlers", _thumbHandlers, Optional);
  }

 private:
  void ShowContents(const ShopListItemData& item, WeakRef<ITextureLoader> loader);
  void OnChangeBuyNum(int count);

  WeakRef<YRBaseButton> _previewButton, _gemButton;
  WeakRef<YRThickButton> _buyButton;
  WeakRef<BaseUIComponent> _total;
  WeakRef<ItemThumbnail> _thumb;
  WeakRef<YRText> _nameText, _limitText, _rateText, _priceText, _originalPriceText, _totalPriceText, _itemQuantityText,
      _warningText;
  WeakRef<YRImage> _saleRateBackground, _useLimitLabel;
  WeakRef<YRStepper> _quantityStepper;
  WeakRef<InteractiveUIComponent> _thumbHandler;
  std::vector<WeakRef<ItemThumbnail>> _itemThumbnails;  // items of a set
  std::vector<WeakRef<InteractiveUIComponent>> _thumbHandlers;
  int _producibleNum = 0, _cost = 0;
  std::string _itemCode;
};

/// Picture of the wagon, with a speech balloon that appears when it has stopped.
class SpotShopWagonView final : public BaseUIComponent {
 public:
  YRThickButton& HintButton() const { return *_hintButton; }
  void Initialize();
  void ShowBalloon();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _balloon, _hintButton);
  }

 private:
  WeakRef<YRImage> _balloon;
  WeakRef<YRThickButton> _hintButton;
};

/// Asks before the wagon leaves.
class SpotShopCloseConfirmWindow final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> ExecuteButton, CancelButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExecuteButton, CancelButton);
  }
};

/// View of the wagon with its goods in a row.
class SpotShopView final : public BaseView {
 public:
  WeakRef<BaseShopConfirmWindow> ConfirmWindow;
  WeakRef<BaseShopCompleteWindow> CompleteWindow;
  WeakRef<ShopItemDetailView> ItemDetailWindow;
  WeakRef<GemShopItemSetInfoPopup> ItemSetInfoWindow;
  WeakRef<FittingView> FittingWindow;
  WeakRef<SpotShopCloseConfirmWindow> CloseConfirmWindow;
  WeakRef<YRStatusBar> CurrencyBar;
  WeakRef<YRThickButton> CloseButton;

  SpotShopWagonView& Wagon() const { return *_wagon; }
  const std::vector<WeakRef<SpotShopItemView>>& Items() const { return _items; }

  void Initialize(const std::string& sceneName) override;
  SpotShopItemView& AddItem(const std::shared_ptr<ShopListItemData>& item, const UserStatusData& status);
  void Clear();
  /// Lays out the cards after AddItem() or Clear().
  void Refresh();
  void ShowUIMotion();
  void HideUIMotion();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _spotShopDetailView, _scroll, _scrollContainer, ConfirmWindow, CompleteWindow, ItemDetailWindow,
           ItemSetInfoWindow, FittingWindow, CloseConfirmWindow, CurrencyBar, CloseButton);
  }

 private:
  WeakRef<BaseUIComponent> _spotShopDetailView;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _scrollContainer;
  WeakRef<SpotShopWagonView> _wagon;
  std::vector<WeakRef<SpotShopItemView>> _items;
};

}  // namespace Halvo
