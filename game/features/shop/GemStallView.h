#pragma once
#include "engine/ui/Effects.h"
#include "game/features/shop/BaseShopView.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

/// Something for gems.
class GemShopItemButton : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *_button; }
  virtual void UpdateData(const std::shared_ptr<ShopListItemData>& item, Ref<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _priceText, _saleRateText, _thumbnail, _termLimitedLabel, _saleRateBadge, _soldLabel,
           _headerBackground, _button, _gradientBackground, _timeBar);
  }

 protected:
  /// "pink", or any other for blue.
  virtual void ChangeFormat(bool isPink);

 private:
  void ShowTerm(const ShopListItemData& item);

  Ref<YRText> _nameText, _priceText, _saleRateText;
  Ref<ItemThumbnail> _thumbnail;
  Ref<YRImage> _termLimitedLabel, _saleRateBadge, _soldLabel, _headerBackground;
  Ref<YRThickButton> _button;
  Ref<Gradient> _gradientBackground;
  Ref<YRTimeBar> _timeBar;
};

/// Several things together, with the first of them shown.
class GemShopItemSetButton final : public GemShopItemButton {
 public:
  Callback<void(const std::shared_ptr<ShopListItemData>&)> OnClickItemSetInfoButton;

  void UpdateData(const std::shared_ptr<ShopListItemData>& item, Ref<ITextureLoader> loader) override;
  void Describe(auto& field) {
    GemShopItemButton::Describe(field);
    FIELDS(field, _itemThumbnails, _setQuantityText, _setInfoButton);
  }

 private:
  void ChangeFormat(bool isPink) override;

  std::vector<Ref<ItemThumbnail>> _itemThumbnails;
  Ref<YRText> _setQuantityText;
  Ref<YRThickButton> _setInfoButton;
};

/// A board on the post of the stall. That of a sale tells how long it lasts.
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
  Ref<YRBaseButton> _button;
  Ref<YRImage> _newIcon;
  SpriteRef _backgroundImage, _currentBackgroundImage;
  Colour _unselectedColor;
  Ref<YRTimeBar> _timeBar;
};

/// zize's stall, as large as the screen.
class GemStallView final : public BaseShopView {
 public:
  Callback<void(const Item&)> OnClickItemSetInfoButton;

  void Initialize(Ref<ITextureLoader> loader) override;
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
  using Tabs = OrderedMap<Ref<GemShopCategoryTab>>;

  void FitScreen();
  void AddTab(const std::shared_ptr<ShopListTabInfoData>& tab, const Tabs& before, const char* type, const char* title,
              const char* layout);
  void LayOut();
  GemShopItemButton& Prepare(GemShopItemButton& button, const Item& item);

  Ref<YRImage> _background, _partition, _header, _deco, _dedazav;
  Ref<YRVerticalLayout> _tabListContainer;
  Ref<YRScroll> _scroll;
  Ref<YRHorizontalLayout> _gemShopItemContainer;
  Ref<YRPulldown> _sortPulldown;
  Ref<YRText> _emptyItemText;
  Ref<BaseUIComponent> _others;           // a hint to the other shelves, beside few goods
  Ref<BaseUIComponent> _specialTabEmpty;  // the place of the sale's tab while there is no sale
  Tabs _tabDic;
  std::string _type, _category;
  std::vector<Item> _goods;
  std::vector<Ref<GemShopItemButton>> _buttons;  // of the goods
};

}  // namespace Halvo
