#pragma once
#include <map>

#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Entry of a long list; can be any record.
using IYRFixedContentScrollData = Record;

/// View that shows different entries of a list as it scrolls.
class IYRFixedContentScrollItem {
 public:
  using DataRef = std::shared_ptr<IYRFixedContentScrollData>;

  int Index = 0;  // index of the entry that the view should show

  virtual ~IYRFixedContentScrollItem() = default;
  virtual BaseUIComponent& Element() = 0;
  /// Shows an entry. Null clears the view, because its entry hasn't been loaded yet.
  virtual void UpdateData(const DataRef& data) = 0;
  virtual std::string Code() const = 0;
  /// Returns whether the view shows an entry.
  virtual bool IsUpdated() const = 0;
};

/// Horizontal list of any length with a few views that are reused while scrolling. Entries are requested page by page,
/// slightly ahead.
///
/// The owner creates the views as children of ScrollContainer(), gives each its entry, and calls Reset() before setting
/// a new list.
class YRFixedItemHScrollView final : public BaseUIComponent {
 public:
  using Item = WeakRef<IYRFixedContentScrollItem>;
  using Data = std::vector<std::shared_ptr<IYRFixedContentScrollData>>;

  std::vector<Item> List;     // views from left to right
  std::vector<Vec2> PosList;  // positions of all entries
  Data DataList;              // entries that have been loaded
  Callback<void(Vec2)> OnDragHandler;
  Callback<void(int page)> RequestNextPageHandler;  // page numbers begin at 1

  YRScroll& Scroll() const { return *_scroll; }
  BaseUIComponent& ScrollContainer() const { return *_scrollContent; }
  float ItemThreshold() const { return _itemThreshold; }
  int CurrentIndex() const { return _currentIndex; }

  YRFixedItemHScrollView& Initialize(float width, float height);
  /// Initialises the list and enlarges it to fill `room`. `height`: height of the views.
  YRFixedItemHScrollView& InitializeEnlarged(Vec2 room, float height);
  void Reset();
  void SetContent(std::vector<Item> itemList, float padding, int totalItemCount, int maxPageSize, Data firstDataList,
                  float leftMargin = 0, float rightMargin = 0, float topMargin = 0);
  /// Changes the length of the list and appends more views. All existing views must still have an entry.
  void Resize(std::vector<Item> more, int totalItemCount);
  void UpdateDataList(const Data& list);
  /// Call this if a requested page can't be loaded. The next movement requests it again.
  void ForgetRequest() { _waitRequest = false; }
  /// Fills views whose entries have been loaded in the meantime.
  void RetryUpdateData();
  void Refresh();
  void ShowEmpty() { _emptyContainer->Show(); }
  void HideEmpty() { _emptyContainer->Hide(); }
  void EnableDrag() { _enableDrag = true; }
  void DisableDrag() { _enableDrag = false; }
  void DisableScrollMask() { _scroll->DisableViewPortMask(); }
  std::vector<std::string> GetCodeList() const;
  /// Returns the views by code. If two have the same code, the left one is returned.
  std::map<std::string, Item> GetItemDictionary() const;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _emptyContainer);
  }

 private:
  void OnScroll(Vec2 position);
  void AskForNextPage();
  void Put(IYRFixedContentScrollItem& item, int place);

  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent, _emptyContainer;
  float _itemThreshold = 0;
  bool _enableDrag = true, _waitRequest = false;
  int _currentIndex = 0, _maxPageSize = 0, _loadedPageCount = 0;
};

}  // namespace Halvo
