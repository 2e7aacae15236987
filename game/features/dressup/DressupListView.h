#pragma once
#include "game/features/dressup/ItemPages.h"
#include "game/protocol/commands/Clothes.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Button with a piece of clothing.
class DressupItemThumbnailButton final : public BaseUIComponent {
 public:
  using Data = std::shared_ptr<UserClothData>;
  Callback<void(const Data&)> OnTapItem;
  Callback<bool(const std::string& code)> IsWorn;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const Data& item);
  /// Updates the marks of worn and favourite pieces.
  void UpdateMarks();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _thumbnail);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<ITextureLoader> _textureLoader;
  Data _data;
};

/// List of the player's clothes in tabs. A single tap puts a piece on or takes it off, a double tap makes it a
/// favourite.
class DressupListView final : public BaseUIComponent {
 public:
  using Item = DressupItemThumbnailButton::Data;

  Callback<bool(const std::string& code)> IsWorn;
  Callback<bool()> CanSelect;                 // returns false while the mirror is loading another look
  Callback<void(const Item&)> OnTouchedItem;  // called at once; OnSelectedItem or OnFavoriteItem follows when the tap
                                              // proves to be a single or double one
  Callback<void(const Item&)> OnSelectedItem, OnFavoriteItem;
  Callback<void()> PreparePage;
  Callback<void(const std::string& word)> RequestSearch;

  void Initialize(WeakRef<ITextureLoader> loader);
  YRTabsViewController& TabsView() const { return *_tabsView; }
  void UpdateCategory(const std::string& tab);
  /// Adds a page of the server's list. Page 1 replaces the list.
  void SetItem(const UserClothListData& page);
  /// The requested page can't be loaded.
  void ForgetRequest() { _scrollController->ForgetRequest(); }
  void ResetScrollView();
  void UpdateMarks() { _pages.UpdateMarks(); }
  /// Handles a pending tap as a single one now.
  void EndTap();
  void ForgetTap() { _singleTap.Cancel(); }
  /// Shows the piece's name below the mirror, or hides the plate if it has none.
  void ShowName(const UserClothData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _tabsView, _otherText, _avatarEffectIcon, _itemNameContainer, _itemName, _searchInputField,
           _searchDeleteButton, _scrollController, _emptyText, _thumbnailButtonPrefab, _dressupItemSeparatorTemplate);
  }

 private:
  void OnTap(const Item& item);
  Task<> SelectLater(Item item);
  void Select(const Item& item);

  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<YRText> _otherText, _itemName, _emptyText;
  WeakRef<YRImage> _avatarEffectIcon, _itemNameContainer;
  WeakRef<YRInputField> _searchInputField;
  WeakRef<YRBaseButton> _searchDeleteButton;
  WeakRef<YRFixedItemHScrollView> _scrollController;
  WeakRef<DressupItemThumbnailButton> _thumbnailButtonPrefab;
  WeakRef<YRImage> _dressupItemSeparatorTemplate;
  ItemPages<DressupItemThumbnailButton> _pages;
  Item _tapped;
  ScopedSubscription _singleTap;
};

}  // namespace Halvo
