#pragma once
#include "game/features/dressup/ItemPages.h"
#include "game/protocol/commands/Clothes.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// A piece of clothing.
class DressupItemThumbnailButton final : public BaseUIComponent {
 public:
  using Data = std::shared_ptr<UserClothData>;
  Callback<void(const Data&)> OnTapItem;
  Callback<bool(const std::string& code)> IsWorn;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const Data& item);
  /// Whether it is worn, and a favourite.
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

/// All that the player can put on, by kinds. One tap puts it on or takes it off, two make it a favourite.
class DressupListView final : public BaseUIComponent {
 public:
  using Item = DressupItemThumbnailButton::Data;

  Callback<bool(const std::string& code)> IsWorn;
  Callback<bool()> CanSelect;                 // not while the mirror makes another look
  Callback<void(const Item&)> OnTouchedItem;  // at once; whether it is chosen or a favourite turns out a little later
  Callback<void(const Item&)> OnSelectedItem, OnFavoriteItem;
  Callback<void()> PreparePage;
  Callback<void(const std::string& word)> RequestSearch;

  void Initialize(WeakRef<ITextureLoader> loader);
  YRTabsViewController& TabsView() const { return *_tabsView; }
  void UpdateCategory(const std::string& tab);
  /// One page of the server's. The first one begins a new list.
  void SetItem(const UserClothListData& page);
  /// The page that was asked for doesn't come.
  void ForgetRequest() { _scrollController->ForgetRequest(); }
  void ResetScrollView();
  void UpdateMarks() { _pages.UpdateMarks(); }
  /// Doesn't wait for a second touch any longer: what was touched last is chosen.
  void EndTap();
  void ForgetTap() { _singleTap.Cancel(); }
  /// Below the mirror; of nothing if it has no name.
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
