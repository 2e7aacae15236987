#pragma once
#include "game/features/board/BbsModel.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Scrolling list of rows of different heights, with a button for more rows at its end. Only visible rows are active.
class BbsRowStack {
 public:
  using Rows = std::vector<WeakRef<BaseUIComponent>>;
  struct Options {
    float Left = 0, Top = 0, Gap = 0;
    bool AvoidsSafeArea = true;          // keeps the last row above the phone's safe area
    float BottomPadding = 0;             // space below the last row, for a button over the list
    WeakRef<BaseUIComponent> EmptyView;  // view that is shown while the list is empty
  };
  Callback<void()> OnMoved;

  void Initialize(YRScroll& scroll, BaseUIComponent& content, YRThickButton& moreButton, Options options);
  /// Adds the rows of a reply, newest first. Rows that are listed already stay in place. Newer rows replace all above
  /// the oldest row that they share with the list, or the whole list if they share none. Returns whether older rows are
  /// left below them.
  bool AddPage(const Rows& page, BbsPage side, bool hasOlder);
  /// Call after rows were removed or resized. The visible rows stay in place, unless `toTop` is true.
  void LayOut(bool toTop = false);
  void MoveToTop();

 protected:
  Rows _rows;  // rows from top to bottom
  WeakRef<BaseUIComponent> _content;
  WeakRef<YRThickButton> _moreButton;
  Options _options;

 private:
  void KeepPosition();
  void ActivateVisibleRows();

  WeakRef<YRScroll> _scroll;
  struct {
    WeakRef<BaseUIComponent> Row;
    float Y = 0;
  } _firstVisible;  // this row keeps its place in the next layout
};

/// BbsRowStack whose rows can be found by their Id().
template <class Row> class BbsRows final : public BbsRowStack {
 public:
  Row* Find(const std::string& id) const {
    for (auto& row : _rows) {
      if (static_cast<Row&>(*row).Id() == id) return static_cast<Row*>(row.Get());
    }
    return nullptr;
  }
  void Remove(Row& row) {
    std::erase(_rows, WeakRef<BaseUIComponent>(row));
    row.Host().Destroy();
  }
  void Clear() {
    for (auto& row : _rows) row->Host().Destroy();
    _rows.clear();
    if (_options.EmptyView) _options.EmptyView->Hide();
    _moreButton->Hide();
    LayOut(true);
  }
};

}  // namespace Halvo
