#pragma once
#include "game/features/shop/ShopWindows.h"
#include "game/framework/BaseView.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Something from the wagon, with all that is needed to buy it.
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
  void UpdateData(const Item& item, const UserStatusData& status, Ref<ITextureLoader> loader);
  /// What has changed: the gems, or what is left.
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
  void ShowContents(const ShopListItemData& item, Ref<ITextureLoader> loader);
  void OnChangeBuyNum(int count);

  Ref<YRBaseButton> _previewButton, _gemButton;
  Ref<YRThickButton> _buyButton;
  Ref<BaseUIComponent> _total;
  Ref<ItemThumbnail> _thumb;
  Ref<YRText> _nameText, _limitText, _rateText, _priceText, _originalPriceText, _totalPriceText, _itemQuantityText,
      _warningText;
  Ref<YRImage> _saleRateBackground, _useLimitLabel;
  Ref<YRStepper> _quantityStepper;
  Ref<InteractiveUIComponent> _thumbHandler;
  std::vector<Ref<ItemThumbnail>> _itemThumbnails;  // of a set
  std::vector<Ref<InteractiveUIComponent>> _thumbHandlers;
  int _producibleNum = 0, _cost = 0;
  std::string _itemCode;
};

/// zize's wagon itself. She whispers when it has come to a halt.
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
  Ref<YRImage> _balloon;
  Ref<YRThickButton> _hintButton;
};

/// Asks before the wagon drives on.
class SpotShopCloseConfirmWindow final : public BaseUIComponent {
 public:
  Ref<YRThickButton> ExecuteButton, CancelButton;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, ExecuteButton, CancelButton);
  }
};

/// The wagon with its goods, one beside the other.
class SpotShopView final : public BaseView {
 public:
  Ref<BaseShopConfirmWindow> ConfirmWindow;
  Ref<BaseShopCompleteWindow> CompleteWindow;
  Ref<ShopItemDetailView> ItemDetailWindow;
  Ref<GemShopItemSetInfoPopup> ItemSetInfoWindow;
  Ref<FittingView> FittingWindow;
  Ref<SpotShopCloseConfirmWindow> CloseConfirmWindow;
  Ref<YRStatusBar> CurrencyBar;
  Ref<YRThickButton> CloseButton;

  SpotShopWagonView& Wagon() const { return *_wagon; }
  const std::vector<Ref<SpotShopItemView>>& Items() const { return _items; }

  void Initialize(const std::string& sceneName) override;
  SpotShopItemView& AddItem(const std::shared_ptr<ShopListItemData>& item, const UserStatusData& status);
  void Clear();
  /// Places what was added.
  void Refresh();
  void ShowUIMotion();
  void HideUIMotion();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _spotShopDetailView, _scroll, _scrollContainer, ConfirmWindow, CompleteWindow, ItemDetailWindow,
           ItemSetInfoWindow, FittingWindow, CloseConfirmWindow, CurrencyBar, CloseButton);
  }

 private:
  Ref<BaseUIComponent> _spotShopDetailView;
  Ref<YRScroll> _scroll;
  Ref<YRHorizontalLayout> _scrollContainer;
  Ref<SpotShopWagonView> _wagon;
  std::vector<Ref<SpotShopItemView>> _items;
};

}  // namespace Halvo
