#include "game/features/board/BbsRows.h"

#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void BbsRowStack::Initialize(YRScroll& scroll, BaseUIComponent& content, YRThickButton& moreButton, Options options) {
  _scroll = scroll;
  _content = content;
  _moreButton = moreButton;
  _options = options;
  _scroll->OnValueChangedHandler = [this] {
    ActivateVisibleRows();
    OnMoved();
  };
  if (options.AvoidsSafeArea) {
    moreButton.SetPosition(moreButton.X(), moreButton.Y() + ViewConfiguration::SafeAreaBottom());
  }
  moreButton.Hide();
}

bool BbsRowStack::AddPage(const Rows& page, BbsPage side, bool hasOlder) {
  const auto isNew = [this](auto& row) { return std::ranges::find(_rows, row) == _rows.end(); };
  for (auto& row : page) {
    if (isNew(row)) row->AddTo(*_content);
  }
  const bool isFirst = _rows.empty();
  KeepPosition();
  bool isContinued = false;
  if (side == BbsPage::Older) {
    std::ranges::copy_if(page, std::back_inserter(_rows), isNew);
  } else {
    const auto isListed = [&](auto& row) { return std::ranges::find(page, row) != page.end(); };
    const auto lowest = std::find_if(_rows.rbegin(), _rows.rend(), isListed).base();
    const auto older = hasOlder && lowest != _rows.begin() ? lowest : _rows.end();
    isContinued = older != _rows.end();
    for (auto row = _rows.begin(); row != older; ++row) {
      if (!isListed(*row)) (*row)->Host().Destroy();
    }
    Rows rows = page;
    rows.insert(rows.end(), older, _rows.end());
    _rows = std::move(rows);
  }
  if (!isContinued) SetVisible(*_moreButton, hasOlder);
  if (_options.EmptyView) SetVisible(*_options.EmptyView, _rows.empty());
  LayOut(isFirst);
  return isContinued;
}

/// Stores the position of the first visible row, unless the list is at its top.
void BbsRowStack::KeepPosition() {
  const float top = _scroll->ContentPosition().y;
  if (_firstVisible.Row || top <= 0) return;
  const auto isVisible = [top](auto& row) { return row->Height() - row->Y() > top; };
  const auto row = std::ranges::find_if(_rows, isVisible);
  if (row != _rows.end()) _firstVisible = {*row, (*row)->Y()};
}

void BbsRowStack::LayOut(bool toTop) {
  constexpr float MARGIN = 16;
  KeepPosition();
  float y = -_options.Top;
  for (auto& row : _rows) {
    row->SetPosition(_options.Left, y);
    y -= row->Height() + _options.Gap;
  }
  if (!_rows.empty()) y += _options.Gap;
  float height = MARGIN - y;
  if (_options.AvoidsSafeArea) height += ViewConfiguration::SafeAreaBottom();
  height += std::max(_options.BottomPadding, _moreButton->IsActive() ? _moreButton->Height() + MARGIN : 0);
  _content->SetSize(_content->Width(), height);
  _scroll->SetViewportSize(_content->Width(), height, toTop);
  const auto [row, before] = std::exchange(_firstVisible, {});
  const Vec2 position = _scroll->ContentPosition();
  if (row && !toTop) _scroll->SetContentLocalPosition(position.x, position.y + before - row->Y());
  ActivateVisibleRows();
}

/// Activates the rows in or near the visible part and deactivates all others.
void BbsRowStack::ActivateVisibleRows() {
  constexpr float AHEAD = 60;
  const float top = _scroll->ContentPosition().y, bottom = top + _scroll->Height();
  for (auto& row : _rows) {
    const float y = -row->Y();
    row->Host().SetActive(y - AHEAD < bottom && y + row->Height() + AHEAD > top);
  }
}

void BbsRowStack::MoveToTop() {
  constexpr float SECONDS = 0.15f;
  _scroll->SetVerticalScrollPosition(1, true, SECONDS, Ease::InOutCirc);
}

}  // namespace Halvo
