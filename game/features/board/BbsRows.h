#pragma once
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Scrolling list of rows of different heights, with a button for more rows at its end. Only visible rows are active.
class BbsRowStack {
 public:
  struct Options {
    float Left = 0, Top = 0, Gap = 0;
    bool AvoidsSafeArea = true;          // keeps the last row above the phone's safe area
    float BottomPadding = 0;             // space below the last row, for a button over the list
    WeakRef<BaseUIComponent> EmptyView;  // shown while the list is empty
  };
  Callback<void()> OnMoved;

  void Initialize(YRScroll& scroll, BaseUIComponent& content, YRThickButton& moreButton, Options shape);
  void SetHasMore(bool on);
  /// Call after the rows of a reply were added, even if there were none.
  void OnPageAdded(bool toTop);
  /// Call after rows were removed or resized.
  void LayOut(bool toTop = false);
  void MoveToTop();

 protected:
  /// Hides the empty state until the next reply.
  void ResetEmptyState();

  std::vector<WeakRef<BaseUIComponent>> _rows;  // from top to bottom
  WeakRef<BaseUIComponent> _content;

 private:
  void Wake();

  WeakRef<YRScroll> _scroll;
  WeakRef<YRThickButton> _moreButton;
  Options _shape;
  bool _isFilled = false;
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
  void Add(Row& row, bool atTop) {
    row.AddTo(*_content);
    _rows.insert(atTop ? _rows.begin() : _rows.end(), WeakRef<BaseUIComponent>(row));
  }
  void Remove(Row& row) {
    std::erase(_rows, WeakRef<BaseUIComponent>(row));
    row.Host().Destroy();
  }
  void Clear() {
    for (auto& row : _rows) row->Host().Destroy();
    _rows.clear();
    ResetEmptyState();
    SetHasMore(false);
    LayOut(true);
  }
};

}  // namespace Halvo
