#include "game/features/board/BbsRows.h"

#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void BbsRowStack::Initialize(YRScroll& scroll, BaseUIComponent& content, YRThickButton& moreButton, Options shape) {
  _scroll = scroll;
  _content = content;
  _moreButton = moreButton;
  _shape = shape;
  _scroll->OnValueChangedHandler = [this] {
    Wake();
    OnMoved();
  };
  if (shape.AvoidsSafeArea)
    moreButton.SetPosition(moreButton.X(), moreButton.Y() + ViewConfiguration::SafeAreaBottom());
  SetHasMore(false);
}

void BbsRowStack::SetHasMore(bool on) { on ? _moreButton->Show() : _moreButton->Hide(); }

void BbsRowStack::OnPageAdded(bool toTop) {
  const bool isFirst = !std::exchange(_isFilled, true);
  if (_shape.EmptyView && (isFirst || !_rows.empty())) SetVisible(*_shape.EmptyView, _rows.empty());
  LayOut(toTop);
}

void BbsRowStack::ResetEmptyState() {
  _isFilled = false;
  if (_shape.EmptyView) _shape.EmptyView->Hide();
}

void BbsRowStack::LayOut(bool toTop) {
  constexpr float MARGIN = 16;
  float y = -_shape.Top;
  for (auto& row : _rows) {
    row->SetPosition(_shape.Left, y);
    y -= row->Height() + _shape.Gap;
  }
  if (!_rows.empty()) y += _shape.Gap;
  float height = MARGIN - y;
  if (_shape.AvoidsSafeArea) height += ViewConfiguration::SafeAreaBottom();
  height += std::max(_shape.BottomPadding, _moreButton->IsActive() ? _moreButton->Height() + MARGIN : 0);
  _content->SetSize(_content->Width(), height);
  _scroll->SetViewportSize(_content->Width(), height, toTop);
  Wake();
}

/// Activates the rows in or near the visible part and deactivates all others.
void BbsRowStack::Wake() {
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
