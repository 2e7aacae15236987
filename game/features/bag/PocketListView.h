#pragma once
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Picture of a thing, faded if it has expired.
std::shared_ptr<BaseItemData> PictureOf(const UserItemData& item);

/// A stack of things in the bag.
class PocketItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const UserItemData& item, const WeakRef<ITextureLoader>& loader);
  /// Places the balloon over the cell but within the screen. `fromLeft`: distance from the cell to the screen's left
  /// edge.
  void ShowName(float fromLeft, float width);
  void HideName() { _nameBalloon->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _thumbnailImage, _nameBalloon, _tip, _nameText, _quantityText, _limitedRibbon);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _thumbnailImage, _nameBalloon, _limitedRibbon;
  WeakRef<Image> _tip;
  WeakRef<YRText> _nameText, _quantityText;
};

/// Bag in a row that slides up from the lower edge, with tabs for its categories.
class PocketListView final : public BaseUIComponent {
 public:
  Callback<void(const std::string& category)> OnSelectTab;
  Callback<void(const std::shared_ptr<UserItemData>&)> OnSelectItem;
  Callback<void()> OnNearEnd;  // called when the next page is needed

  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Clears the list for another category.
  void Open(const std::string& category);
  void SetThumbnail(const UserItemListData& page);
  void Upper(Callback<void()> complete);
  /// Slides the row out. Without a motion, `complete` isn't called.
  void Lower(bool doMotion, Callback<void()> complete);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _tabsView, _scrollController, _closeButton);
  }

 private:
  void Fill(PocketItemView& cell, const UserItemData& item);

  WeakRef<YRImage> _title;
  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<YRFixedItemHScrollView> _scrollController;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
  VirtualGrid<PocketItemView, UserItemData> _items;
};

}  // namespace Halvo
