#pragma once
#include "game/features/shop/BaseShopView.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Item that costs coins.
class DivurShopListItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const ShopListItemData& item, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _item, _lockLayer, _flagBackground, _currencyContainer, _questTaskContainer, _priceText,
           _questTaskText);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _item;
  WeakRef<YRImage> _lockLayer, _flagBackground;
  WeakRef<BaseUIComponent> _currencyContainer, _questTaskContainer;
  WeakRef<YRText> _priceText, _questTaskText;
};

/// zov's shop. Slides in from the right.
class DivurStallView final : public BaseShopView {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) override;
  void SelectTab(const std::string& type, const std::string& category) override;
  void UpdateTabs(const ShopListTabData& tabs) override;
  void Clear() override { _goods.Clear(); }
  void ResetScrollPageView() override { Clear(); }
  void Add(const ShopListData& page) override { _goods.Add(page.List, page.Page, page.Size, page.Total); }
  void ShowUIMotion() override;
  void HideUIMotion(bool doMotion) override;

  void Describe(auto& field) {
    BaseShopView::Describe(field);
    FIELDS(field, _tabsView, _subTabsView, _goodsScroll, _words, _modeTitlePanel);
  }

 private:
  static const ShopTabTitles::Titles* SubTabs(const std::string& type);

  WeakRef<YRTabsViewController> _tabsView, _subTabsView;
  WeakRef<YRFixedItemHScrollView> _goodsScroll;
  WeakRef<YRText> _words;  // zov's text, shown if the tab has no subtabs
  WeakRef<YRImage> _modeTitlePanel;
  VirtualGrid<DivurShopListItemView, ShopListItemData> _goods;
  ShopTabTitles::Titles _types;
  std::string _type;
};

}  // namespace Halvo
