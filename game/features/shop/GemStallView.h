#pragma once
#include "engine/ui/Effects.h"
#include "game/features/shop/BaseShopView.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

/// Item that costs gems.
class GemShopItemButton : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *_button; }
  virtual void UpdateData(const std::shared_ptr<ShopListItemData>& item, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _priceText, _saleRateText, _thumbnail, _termLimitedLabel, _saleRateBadge, _soldLabel,
           _headerBackground, _button, _gradientBackground, _timeBar);
  }

 protected:
  /// `isPink`: colours the button pink instead of blue.
  virtual void ChangeFormat(bool isPink);

 private:
  void ShowTerm(const ShopListItemData& item);

  WeakRef<YRText> _nameText, _priceText, _saleRateText;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRImage> _termLimitedLabel, _saleRateBadge, _soldLabel, _headerBackground;
  WeakRef<YRThickButton> _button;
  WeakRef<Gradient> _gradientBackground;
  WeakRef<YRTimeBar> _timeBar;
};

/// Set of several items.
class GemShopItemSetButton final : public GemShopItemButton {
 public:
  Callback<void(const std::shared_ptr<ShopListItemData>&)> OnClickItemSetInfoButton;

  void UpdateData(const std::shared_ptr<ShopListItemData>& item, WeakRef<ITextureLoader> loader) override;
  void Describe(auto& field) {
    GemShopItemButton::Describe(field);
    FIELDS(field, _itemThumbnails, _setQuantityText, _setInfoButton);
  }

 private:
  void ChangeFormat(bool isPink) override;

  std::vector<WeakRef<ItemThumbnail>> _itemThumbnails;
  WeakRef<YRText> _setQuantityText;
  WeakRef<YRThickButton> _setInfoButton;
};

/// Tab on the post of the shop. The tab of a sale has a countdown.
class GemShopCategoryTab final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void Initialize(const ShopListTabInfoData& tab, const char* title);
  void Selected(bool isSelected);
  void HideNewIcon() { _newIcon->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _newIcon, _backgroundImage, _currentBackgroundImage, _unselectedColor);
    field("timeBar", _timeBar, Optional);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _newIcon;
  SpriteRef _backgroundImage, _currentBackgroundImage;
  Colour _unselectedColor;
  WeakRef<YRTimeBar> _timeBar;
};

/// zize's shop. Fills the screen.
class GemStallView final : public BaseShopView {
 public:
  Callback<void(const Item&)> OnClickItemSetInfoButton;

  void Initialize(WeakRef<ITextureLoader> loader) override;
  void SelectTab(const std::string& type, const std::string& category) override;
  void UpdateTabs(const ShopListTabData& tabs) override;
  void Clear() override;
  void Add(const ShopListData& page) override;
  void ShowUIMotion() override;
  void HideUIMotion(bool doMotion) override;

  void Describe(auto& field) {
    BaseShopView::Describe(field);
    FIELDS(field, _background, _partition, _header, _deco, _dedazav, _tabListContainer, _scroll, _gemShopItemContainer,
           _others, _sortPulldown, _emptyItemText);
  }

 private:
  using Tabs = OrderedMap<WeakRef<GemShopCategoryTab>>;

  void FitScreen();
  void AddTab(const std::shared_ptr<ShopListTabInfoData>& tab, const Tabs& before, const char* type, const char* title,
              const char* layout);
  void LayOut();
  GemShopItemButton& Prepare(GemShopItemButton& button, const Item& item);

  WeakRef<YRImage> _background, _partition, _header, _deco, _dedazav;
  WeakRef<YRVerticalLayout> _tabListContainer;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _gemShopItemContainer;
  WeakRef<YRPulldown> _sortPulldown;
  WeakRef<YRText> _emptyItemText;
  WeakRef<BaseUIComponent> _others;           // points to the other tabs; shown beside a small number of goods
  WeakRef<BaseUIComponent> _specialTabEmpty;  // keeps the sale's place among the tabs while there is none
  Tabs _tabDic;
  std::string _type, _category;
  std::vector<Item> _goods;
  std::vector<WeakRef<GemShopItemButton>> _buttons;  // buttons in the order of `_goods`
};

}  // namespace Halvo
