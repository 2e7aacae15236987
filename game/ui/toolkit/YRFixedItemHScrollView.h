#pragma once
#include <map>

#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// An entry of a long list: any record.
using IYRFixedContentScrollData = Record;

/// Shows one entry after the other.
class IYRFixedContentScrollItem {
 public:
  using DataRef = std::shared_ptr<IYRFixedContentScrollData>;

  int Index = 0;  // the place in the list whose entry it should show

  virtual ~IYRFixedContentScrollItem() = default;
  virtual BaseUIComponent& Element() = 0;
  /// Nothing clears it: the entry has not come yet.
  virtual void UpdateData(const DataRef& data) = 0;
  virtual std::string Code() const = 0;
  /// Whether it shows an entry.
  virtual bool IsUpdated() const = 0;
};

/// A list of any length with a few views that go along. Its entries come page by page, each asked for a little ahead.
///
/// The owner makes the views as children of ScrollContainer(), gives each its entry, and calls Reset() before each new
/// list.
class YRFixedItemHScrollView final : public BaseUIComponent {
 public:
  using Item = WeakRef<IYRFixedContentScrollItem>;
  using Data = std::vector<std::shared_ptr<IYRFixedContentScrollData>>;

  std::vector<Item> List;     // the views, from left to right
  std::vector<Vec2> PosList;  // of all places
  Data DataList;              // the entries that are there
  Callback<void(Vec2)> OnDragHandler;
  Callback<void(int page)> RequestNextPageHandler;  // from 1

  YRScroll& Scroll() const { return *_scroll; }
  BaseUIComponent& ScrollContainer() const { return *_scrollContent; }
  float ItemThreshold() const { return _itemThreshold; }
  int CurrentIndex() const { return _currentIndex; }

  YRFixedItemHScrollView& Initialize(float width, float height);
  /// What its views show together is `height` high, and becomes as large as it has room.
  YRFixedItemHScrollView& InitializeEnlarged(Vec2 room, float height);
  void Reset();
  void SetContent(std::vector<Item> itemList, float padding, int totalItemCount, int maxPageSize, Data firstDataList,
                  float leftMargin = 0, float rightMargin = 0, float topMargin = 0);
  /// The list has another length. All views still have a place in it, and these come behind them.
  void Resize(std::vector<Item> more, int totalItemCount);
  void UpdateDataList(const Data& list);
  /// The page that was asked for doesn't come. The next movement asks again.
  void ForgetRequest() { _waitRequest = false; }
  /// Fills the views whose entries have come meanwhile.
  void RetryUpdateData();
  void Refresh();
  void ShowEmpty() { _emptyContainer->Show(); }
  void HideEmpty() { _emptyContainer->Hide(); }
  void EnableDrag() { _enableDrag = true; }
  void DisableDrag() { _enableDrag = false; }
  void DisableScrollMask() { _scroll->DisableViewPortMask(); }
  std::vector<std::string> GetCodeList() const;
  /// By code. Of two with the same the left one counts.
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
