#pragma once
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// The picture of a thing, also of one that is too old.
std::shared_ptr<BaseItemData> PictureOf(const UserItemData& item);

/// Things of one kind.
class PocketItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const UserItemData& item, const WeakRef<ITextureLoader>& loader);
  /// Over the cell, but within the screen, whose left edge is so far from the cell.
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

/// What is in the bag, by kinds, in a row that slides up from the lower edge.
class PocketListView final : public BaseUIComponent {
 public:
  Callback<void(const std::string& category)> OnSelectTab;
  Callback<void(const std::shared_ptr<UserItemData>&)> OnSelectItem;
  Callback<void()> OnNearEnd;  // more should come

  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Another list, which is empty yet.
  void Open(const std::string& category);
  void SetThumbnail(const UserItemListData& page);
  void Upper(Callback<void()> complete);
  /// Without a motion nothing is told.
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
