#pragma once
#include <map>

#include "engine/data/JsonSerialization.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Scrolling list of rows. Creates the visible rows at once and the others a few per frame, so that long lists open
/// quickly.
class NoticeRows final : public BaseUIComponent {
 public:
  using Maker = std::function<BaseUIComponent&(size_t number)>;

  /// Shows one row for each entry of the list. Rows of unchanged entries are reused, so that a touch on them isn't
  /// interrupted.
  template <class T> void Fill(const DataList<T>& list, Maker make) {
    std::vector<std::string> contents;
    for (auto& one : list) contents.push_back(ToJson(*one));
    Fill(std::move(contents), std::move(make));
  }

  void MoveToTop();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _edge, _gap);
  }

 private:
  using Row = WeakRef<BaseUIComponent>;

  void Fill(std::vector<std::string> contents, Maker make);
  Task<> CreateRows(std::vector<Row> rows, Maker make);

  WeakRef<YRScroll> _scroll;
  float _edge = 8, _gap = 6;  // space above and below the list, and between rows
  std::vector<std::string> _contents;
  std::multimap<std::string, Row> _rows;  // existing rows by the JSON of their entry
  ScopedSubscription _growing;
};

}  // namespace Halvo
