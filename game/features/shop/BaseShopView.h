#pragma once
#include "game/features/shop/ShopModel.h"
#include "game/features/shop/ShopPopup.h"
#include "game/features/shop/ShopWindows.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Base class of both shops' views: tabs and goods.
class BaseShopView : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<ShopListItemData>;
  static constexpr const char* DEFAULT_TAB = "top";

  Callback<void(const std::string& type, const std::string& category)> OnSelectTab;
  Callback<void(const Item&)> OnSelectItem;
  Callback<void()> OnScrolledNearEnd;  // called when the player has scrolled near the end of the loaded goods

  YRThickButton& CloseButton() const { return *_closeButton; }
  YRStatusBar& CurrencyBar() const { return *_currencyBar; }
  YRThickButton& ModeHintButton() const { return *_modeHintButton; }

  virtual void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  /// Highlights a tab without calling OnSelectTab.
  virtual void SelectTab(const std::string& type, const std::string& category) = 0;
  virtual void UpdateTabs(const ShopListTabData& tabs) = 0;
  virtual void Clear() = 0;
  /// Called when the shop opens. A view with pages clears them at once instead of keeping them until the new goods
  /// arrive.
  virtual void ResetScrollPageView() {}
  /// Adds a page of goods, or replaces it if it was loaded before.
  virtual void Add(const ShopListData& page) = 0;
  virtual void ShowUIMotion() = 0;
  virtual void HideUIMotion(bool doMotion) = 0;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _currencyBar, _modeHintButton);
  }

 protected:
  WeakRef<ITextureLoader> _textureLoader;

 private:
  WeakRef<YRThickButton> _closeButton, _modeHintButton;
  WeakRef<YRStatusBar> _currencyBar;
};

/// View of a shop's scene: goods, the selected item, and the windows for buying it.
class ShopView final : public BaseView {
 public:
  BaseShopView& Shop() const { return *_shop; }
  ShopPopup& Popup() const { return *_popup; }
  BaseShopConfirmWindow& ConfirmPopup() const { return *_confirmPopup; }
  BaseShopCompleteWindow& CompletePopup() const { return *_completePopup; }
  ShopItemDetailView& ItemDetail() const { return *_itemDetail; }
  GemShopItemSetInfoPopup& ItemsetInfoPopup() const { return *_itemsetInfoPopup; }

  void Initialize(const std::string& sceneName) override;
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _shop, _popup, _confirmPopup, _completePopup, _itemDetail);
    field("itemsetInfoPopup", _itemsetInfoPopup, Optional);
  }

 private:
  WeakRef<BaseShopView> _shop;
  WeakRef<ShopPopup> _popup;
  WeakRef<BaseShopConfirmWindow> _confirmPopup;
  WeakRef<BaseShopCompleteWindow> _completePopup;
  WeakRef<ShopItemDetailView> _itemDetail;
  WeakRef<GemShopItemSetInfoPopup> _itemsetInfoPopup;
};

}  // namespace Halvo
