#pragma once
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"

namespace Halvo {

/// A long row of pages with fifteen items each. Only three pages exist at a time; scrolling reuses them.
///
///   ItemPages<PartButton> _pages;  // a field of the view
///   _pages.Initialize(*_scrollController, *_buttonTemplate, *_lineTemplate, Width());
///   _pages.Prepare = [this](PartButton& button) { ... };  // each new one
///   _pages.Add(parts, total, 1);
///
/// A button has a type `Data`, UpdateData(data) and UpdateMarks().
template <class Button> class ItemPages {
 public:
  using Data = typename Button::Data;
  static constexpr size_t COLUMNS = 5, SIZE = 15;

  Callback<void(Button&)> Prepare;

  void Initialize(YRFixedItemHScrollView& scroll, Button& button, const BaseUIComponent& separator, float width) {
    constexpr float HEIGHT = 183;
    _scroll = scroll;
    _button = button;
    _separator = separator.Host();
    const float higher = ViewConfiguration::SafeAreaHeight() - ViewConfiguration::BaseReferenceResolutionHeight;
    const float beside = ViewConfiguration::SafeAreaRight() - scroll.X();  // the row starts at the frame's edge
    _scroll->InitializeEnlarged({width + beside, HEIGHT + higher}, HEIGHT);
  }
  void Clear() {
    _scroll->Reset();
    _scroll->HideEmpty();
  }
  bool IsEmpty() const { return _scroll->List.empty(); }

  /// Adds items of a list that has `total` items in `parts` requests.
  void Add(const std::vector<Data>& list, int total, int parts) {
    std::vector<std::shared_ptr<Record>> pages;
    for (size_t first = 0; first < list.size(); first += SIZE) {
      const auto page = std::make_shared<Things>();
      page->List.assign(list.begin() + int(first), list.begin() + int(std::min(first + SIZE, list.size())));
      pages.push_back(page);
    }
    if (!IsEmpty()) {
      _scroll->UpdateDataList(pages);
      return _scroll->RetryUpdateData();
    }
    constexpr int MAX = 3;
    constexpr float GAP = 27, LEFT = 3, RIGHT = 6, TOP = -16;
    constexpr float WIDTH = COLUMNS * STEP - SPACE;
    const int count = (total + int(SIZE) - 1) / int(SIZE);
    std::vector<YRFixedItemHScrollView::Item> views;
    for (int i = 0; i < std::min(count, MAX); ++i) {
      Page& page = Node::Create("page", &_scroll->ScrollContainer().Host()).template Add<Page>();
      page.SetSize(WIDTH, _scroll->Height());
      page.All = this;
      page.Index = i;
      page.Line = _separator->Clone(&page.Host());
      page.Line->SetPosition({-GAP / 2, 0, 0});
      views.push_back(WeakRef<IYRFixedContentScrollItem>(page));
    }
    // If the last page is partly empty, the row ends with its last item.
    const float right = ViewConfiguration::SafeAreaRight() + RIGHT,
                more = std::max(0.f, LEFT + WIDTH + right - _scroll->Width());
    const int free = std::max(0, int(COLUMNS + SIZE * size_t(count - 1)) - total);
    _scroll->SetContent(std::move(views), GAP, count, parts, pages, LEFT, right - std::min(more, STEP * float(free)),
                        TOP);
    for (auto& view : _scroll->List) {
      view->UpdateData(size_t(view->Index) < pages.size() ? pages[size_t(view->Index)] : nullptr);
    }
  }

  /// Updates the marks of all buttons, after the selection has changed.
  void UpdateMarks() {
    for (auto& page : _scroll->List) {
      for (auto& button : static_cast<Page&>(*page).Buttons) button->UpdateMarks();
    }
  }

 private:
  static constexpr float CELL = 48, SPACE = 7, STEP = CELL + SPACE;

  struct Things final : Record {
    std::vector<Data> List;
  };
  struct Page final : BaseUIComponent, IYRFixedContentScrollItem {
    ItemPages* All = nullptr;
    std::vector<WeakRef<Button>> Buttons;
    WeakRef<Node> Line;  // separator line before this page
    std::shared_ptr<Things> Shown;
    ScopedSubscription Filling;

    BaseUIComponent& Element() override { return *this; }
    std::string Code() const override { return std::to_string(Index); }
    bool IsUpdated() const override { return Shown != nullptr; }
    void UpdateData(const DataRef& data) override {
      Shown = std::dynamic_pointer_cast<Things>(data);
      Line->SetActive(Index > 0);
      Filling = Start(*this, Fill(Shown));
    }
    /// Fills one row a frame, to keep frames short.
    Task<> Fill(std::shared_ptr<Things> things) {
      const size_t count = things ? things->List.size() : 0;
      for (size_t i = count; i < Buttons.size(); ++i) Buttons[i]->Hide();
      for (size_t i = 0; i < count; ++i) {
        if (i > 0 && i % COLUMNS == 0) co_await NextFrame();
        if (i == Buttons.size()) Make(i);
        Buttons[i]->UpdateData(things->List[i]);
        Buttons[i]->Show();
      }
    }
    void Make(size_t place) {
      Button& button = Clone(*All->_button, &Host());
      button.SetPosition(STEP * float(place % COLUMNS), -STEP * float(place / COLUMNS));
      All->Prepare(button);
      Buttons.push_back(button);
    }
  };

  WeakRef<YRFixedItemHScrollView> _scroll;
  WeakRef<Button> _button;
  WeakRef<Node> _separator;
};

}  // namespace Halvo
