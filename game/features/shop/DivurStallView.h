#pragma once
#include "game/features/shop/BaseShopView.h"
#include "game/ui/toolkit/LongGrid.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Something for coins.
class DivurShopListItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const ShopListItemData& item, Ref<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _item, _lockLayer, _flagBackground, _currencyContainer, _questTaskContainer, _priceText,
           _questTaskText);
  }

 private:
  Ref<YRBaseButton> _button;
  Ref<ItemThumbnail> _item;
  Ref<YRImage> _lockLayer, _flagBackground;
  Ref<BaseUIComponent> _currencyContainer, _questTaskContainer;
  Ref<YRText> _priceText, _questTaskText;
};

/// zov's mushroom. It comes in from the right, beside him.
class DivurStallView final : public BaseShopView {
 public:
  void Initialize(Ref<ITextureLoader> loader) override;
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
  static const ShopWords::Titles* SubTabs(const std::string& type);

  Ref<YRTabsViewController> _tabsView, _subTabsView;
  Ref<YRFixedItemHScrollView> _goodsScroll;
  Ref<YRText> _words;  // what he says while there are no smaller tabs
  Ref<YRImage> _modeTitlePanel;
  LongGrid<DivurShopListItemView, ShopListItemData> _goods;
  ShopWords::Titles _types;
  std::string _type;
};

}  // namespace Halvo
