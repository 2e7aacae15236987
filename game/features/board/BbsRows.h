#pragma once
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Rows below each other, each as high as it likes, and a button for more at their end. Those that nobody sees sleep,
/// so that a list may be long.
class BbsRowStack {
 public:
  struct Options {
    float Left = 0, Top = 0, Gap = 0;
    bool AvoidsSafeArea = true;          // ends above what the phone's edge covers
    float BottomPadding = 0;             // room below the last row, for a button that lies over the list
    WeakRef<BaseUIComponent> EmptyView;  // is seen if the first answer brings no rows
  };
  Callback<void()> OnMoved;

  void Initialize(YRScroll& scroll, BaseUIComponent& content, YRThickButton& moreButton, Options shape);
  void SetHasMore(bool on);
  /// An answer has brought its rows, if there are any.
  void OnPageAdded(bool toTop);
  /// After rows have gone or grown.
  void LayOut(bool toTop = false);
  void MoveToTop();

 protected:
  /// The next answer is the first one.
  void ResetEmptyState();

  std::vector<WeakRef<BaseUIComponent>> _rows;  // the top one first
  WeakRef<BaseUIComponent> _content;

 private:
  void Wake();

  WeakRef<YRScroll> _scroll;
  WeakRef<YRThickButton> _moreButton;
  Options _shape;
  bool _isFilled = false;
};

/// Rows that are known by an Id().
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
