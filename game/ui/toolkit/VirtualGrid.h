#pragma once
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"

namespace Halvo {

struct VirtualGridLayout {
  int Rows = 1;
  Vec2 Gap;
  float Left = 0, Right = 0, Top = 0;  // margins around the whole grid
};

/// Grid of any length that extends to the right and is filled column by column. Only the visible cells exist. Items are
/// identified by their Code.
///
///   VirtualGrid<GoodsView, SellListItemData> _goods;  // field of the view; GoodsView has a Button() or is one
///   _goods.Initialize(*_scroll, "delivery/Item", {.Rows = 2, .Gap = {8, 6}});
///   _goods.Fill = [this](GoodsView& cell, const auto& thing) { cell.UpdateData(*thing, _textureLoader); };
///   _goods.OnTouch = [this](const auto& thing) { OnSelect(thing); };
///
/// A PagedSource supplies the items: `_source.OnPage = [this](auto& page) { _goods.Add(page->List, page->Page,
/// page->Size, page->Total); }` and `_goods.OnNearEnd = [this] { _source.More(); }`. The scroll view has the template
/// ui/FixedItemScroll.
template <class Cell, class Item> class VirtualGrid {
 public:
  using Thing = std::shared_ptr<Item>;

  Callback<void(Cell&, const Thing&)> Fill;
  Callback<void(const Thing&)> OnTouch;
  Callback<void()> OnNearEnd;

  void Initialize(YRFixedItemHScrollView& scroll, std::string cell, VirtualGridLayout shape) {
    _scroll = scroll;
    _cell = std::move(cell);
    _shape = shape;
    _scroll->OnDragHandler = [this] { AskForMore(); };
  }

  /// Adds or replaces page `number`, counted from 1, and updates the visible cells.
  void Add(const std::vector<Thing>& page, int number, int size, int total) {
    const size_t from = size_t(std::max(0, number - 1) * size);
    if (_things.size() < from + page.size()) _things.resize(from + page.size());
    std::ranges::copy(page, _things.begin() + int(from));
    // Items have been removed from the list.
    if (int(_things.size()) > total) _things.resize(size_t(std::max(0, total)));
    if (total != _total || _scroll->List.empty()) {
      Build(total);
      Update();
    } else {
      Show(from, from + page.size());
    }
    AskForMore();
  }
  /// Fills all visible cells again.
  void Update() { Show(0, _things.size()); }
  void Clear() {
    _things.clear();
    _total = 0;
    _scroll->Reset();
    _scroll->HideEmpty();
  }

  const std::vector<Thing>& Things() const { return _things; }
  /// Returns null if the item isn't visible.
  Cell* CellOf(const Thing& thing) const {
    for (auto& column : _scroll->List) {
      for (auto& cell : static_cast<Column&>(*column).Cells) {
        if (cell.Shown == thing) return cell.View.Get();
      }
    }
    return nullptr;
  }

 private:
  struct Column final : BaseUIComponent, IYRFixedContentScrollItem {
    struct Things final : Record {
      size_t First = 0;
    };
    struct Place {
      WeakRef<Cell> View;
      Thing Shown;
    };
    VirtualGrid* Grid = nullptr;
    std::vector<Place> Cells;
    bool IsFilled = false;

    BaseUIComponent& Element() override { return *this; }
    std::string Code() const override { return {}; }
    bool IsUpdated() const override { return IsFilled; }
    void UpdateData(const std::shared_ptr<Record>& data) override {
      const auto things = std::static_pointer_cast<Things>(data);
      IsFilled = things != nullptr;
      for (size_t row = 0; row < Cells.size(); ++row) {
        auto& [view, shown] = Cells[row];
        const size_t place = things ? things->First + row : Grid->_things.size();
        shown = place < Grid->_things.size() ? Grid->_things[place] : nullptr;
        view->Host().SetActive(shown != nullptr);
        if (shown) Grid->Fill(*view, shown);
      }
    }
  };

  /// Fills the visible cells of the items in this range again, and empties cells without an item.
  void Show(size_t from, size_t end) {
    const auto rows = size_t(_shape.Rows);
    auto& data = _scroll->DataList;
    data.resize(std::min(data.size(), size_t(Columns(int(_things.size())))));
    while (data.size() * rows < _things.size()) {
      const auto column = std::make_shared<typename Column::Things>();
      column->First = data.size() * rows;
      data.push_back(column);
    }
    for (auto& column : _scroll->List) {
      const size_t place = size_t(column->Index);
      if (place >= data.size()) {
        column->UpdateData(nullptr);
      } else if (place * rows < end && (place + 1) * rows > from) {
        Renew(static_cast<Column&>(*column), place * rows);
        column->UpdateData(data[place]);
      }
    }
  }

  /// Replaces the cells whose item changes, so that a finger on the old item doesn't touch the new one.
  void Renew(Column& column, size_t first) {
    for (size_t row = 0; row < column.Cells.size() && first + row < _things.size(); ++row) {
      auto& [view, shown] = column.Cells[row];
      const Thing& next = _things[first + row];
      if (!shown || !next || shown->Code == next->Code) continue;
      Cell& made = *Template::Load(_cell)->Clone(&column.Host()).template Get<Cell>();
      made.SetPosition(view->X(), view->Y());
      view->Host().Destroy();
      view = made;
      Connect(column, row);
    }
  }

  int Columns(int things) const { return (things + _shape.Rows - 1) / _shape.Rows; }

  void AskForMore() {
    const int seen = (_scroll->CurrentIndex() + int(_scroll->List.size())) * _shape.Rows;
    if (int(_things.size()) < _total && seen >= int(_things.size())) OnNearEnd();
  }

  /// Keeps columns that are still needed, since a finger may be on one.
  void Build(int total) {
    const float moved = _scroll->Scroll().ContentHorizontalMoveDistance();
    auto& shown = _scroll->List;
    const int columns = Columns(total);
    while (_scroll->CurrentIndex() == 0 && !shown.empty() && shown.back()->Index >= columns) {
      shown.back()->Element().Host().Destroy();
      shown.pop_back();
    }
    const bool stay = !shown.empty() && shown.back()->Index < columns;
    _total = total;
    if (!stay) _scroll->Reset();
    if (total < 1) return _scroll->ShowEmpty();
    _scroll->HideEmpty();
    const auto cell = Template::Load(_cell);
    const float width = cell->Original().RectangleOrNull()->Size().x;
    const int seen = int(_scroll->Width() / (width + _shape.Gap.x)) + 2;
    std::vector<YRFixedItemHScrollView::Item> made;
    for (int i = int(shown.size()); i < std::min(seen, columns); ++i) made.push_back(MakeColumn(*cell, i));
    if (stay) return _scroll->Resize(std::move(made), columns);
    _scroll->SetContent(std::move(made), _shape.Gap.x, columns, 1, {}, _shape.Left, _shape.Right, -_shape.Top);
    const float hidden = _scroll->Scroll().ViewportWidth() - _scroll->Width();
    if (moved > 0 && hidden > 0) _scroll->Scroll().SetScrollPosition({std::min(1.f, moved / hidden), 1});
  }

  YRFixedItemHScrollView::Item MakeColumn(const Template& cell, int place) {
    const Vec2 size = cell.Original().RectangleOrNull()->Size();
    auto& column = Node::Create("column", &_scroll->ScrollContainer().Host()).template Add<Column>();
    column.SetSize(size.x, _scroll->Height());
    column.Grid = this;
    column.Index = place;
    for (int row = 0; row < _shape.Rows; ++row) {
      Cell& view = *cell.Clone(&column.Host()).template Get<Cell>();
      view.SetPosition(0, -(size.y + _shape.Gap.y) * float(row));
      column.Cells.push_back({view, nullptr});
      Connect(column, size_t(row));
    }
    return WeakRef<IYRFixedContentScrollItem>(column);
  }

  void Connect(Column& column, size_t row) {
    Cell& view = *column.Cells[row].View;
    const auto touched = [this, &column, row] {
      if (const Thing shown = column.Cells[row].Shown) OnTouch(shown);
    };
    if constexpr (requires { view.Button(); }) view.Button().OnClick(touched);
    else view.OnClick(touched);
  }

  WeakRef<YRFixedItemHScrollView> _scroll;
  std::string _cell;
  VirtualGridLayout _shape;
  std::vector<Thing> _things;
  int _total = 0;
};

}  // namespace Halvo
