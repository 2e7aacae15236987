#pragma once
#include <map>

#include "engine/data/JsonSerialization.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Rows below each other, in a list that goes down. They are made when somebody looks: those that can be seen at once,
/// the rest a few in each frame, so that a long list opens as fast as a short one.
class NoticeRows final : public BaseUIComponent {
 public:
  using Maker = std::function<BaseUIComponent&(size_t number)>;

  /// One for each of these, seen from the top. Rows of before that say the same stay, for a finger may be on one.
  template <class T> void Fill(const DataList<T>& list, Maker make) {
    std::vector<std::string> contents;
    for (auto& one : list) contents.push_back(ToJson(*one));
    Fill(std::move(contents), std::move(make));
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _edge, _gap);
  }

 private:
  using Row = WeakRef<BaseUIComponent>;

  void Fill(std::vector<std::string> contents, Maker make);
  Task<> Grow(std::vector<Row> rows, Maker make);

  WeakRef<YRScroll> _scroll;
  float _edge = 8, _gap = 6;  // above and below all rows, and between them
  std::vector<std::string> _contents;
  std::multimap<std::string, Row> _rows;  // those that are made, by what they say
  ScopedSubscription _growing;
};

}  // namespace Halvo
