#pragma once
#include <map>

#include "game/features/dressup/CreateConfiguration.h"
#include "game/features/dressup/ItemPages.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Button with a part of a face.
class CreateItemThumbnailButton final : public BaseUIComponent {
 public:
  using Data = std::shared_ptr<CreateItemData>;
  Callback<void(const CreateItemData&)> OnClickHandler;
  Callback<bool(const CreateItemData&)> IsUsed;

  void Initialize();
  void UpdateData(const Data& item);
  void UpdateMarks();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _thumbnail);
    field("item", _itemImage);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRImage> _itemImage;
  Data _data;
};

/// Round button with a colour. While selected it is larger and has a ring.
class CreateCircleColorButton final : public YRBaseButton {
 public:
  void SetFaceColor(Colour color) { _face->SetColor(color); }
  void Select() override;
  void Unselect() override;

  void OnWake() override;
  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _face, _selectedSize, _selectedOutlineSize, _selectedOutlineColor);
  }

 private:
  void Resize(float size, float outline);

  WeakRef<YRImage> _face;
  float _selectedSize = 0, _selectedOutlineSize = 0;
  Colour _selectedOutlineColor;
  float _size = 0, _outlineSize = 0;  // sizes while the button isn't selected
};

/// List of face parts in tabs, with the colours of the current tab.
class CreateListView final : public BaseUIComponent {
 public:
  Callback<bool(const CreateItemData&)> IsUsed;
  Callback<void(const CreateItemData&)> OnSelectedItem;
  Callback<void(int32_t paletteIndex)> OnSelectedColor;

  void Initialize();
  YRTabsViewController& TabsView() const { return *_tabsView; }
  void ShowTab(const std::string& tab);
  /// Shows the colours of a tab or a kind of make-up.
  void UpdateColorChip(const std::string& category, int32_t selected);
  void UpdateMarks() { _pages.UpdateMarks(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _tabsView, _colorButtonScrollView, _colorButtonContainer, _selectableCountLabel, _scrollController,
           _thumbnailButtonPrefab, _dressupItemSeparatorTemplate, _circleButtonPrefab);
  }

 private:
  void SelectColor(int32_t index);

  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<YRScroll> _colorButtonScrollView;
  WeakRef<BaseUIComponent> _colorButtonContainer;
  WeakRef<YRText> _selectableCountLabel;
  WeakRef<YRFixedItemHScrollView> _scrollController;
  WeakRef<CreateItemThumbnailButton> _thumbnailButtonPrefab;
  WeakRef<YRImage> _dressupItemSeparatorTemplate;
  WeakRef<CreateCircleColorButton> _circleButtonPrefab;
  ItemPages<CreateItemThumbnailButton> _pages;
  std::map<int32_t, WeakRef<CreateCircleColorButton>> _colorButtonsDic;  // buttons by index in the palette
};

}  // namespace Halvo
