#include "game/ui/toolkit/FlickPages.h"

#include "engine/motion/Motion.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- dots

void PageDots::Make() {
  for (int cell = 0; cell < SLOTS; ++cell) {
    auto& dot = UIComponentFactory::Instance().CreateImage(LargeCellSize, LargeCellSize, UnselectedCellColor, 0);
    dot.SetImage(ResourceLoader::LoadSprite("Circle"));
    dot.ImageComponent().Touchable = false;
    dot.SetPosition(STEP * float(cell), 0);
    dot.AddTo(*this);
    _cellAry[size_t(cell)] = dot;
  }
}

void PageDots::SetPages(int count) {
  if (!_cellAry[0]) Make();
  _maxPage = count;
  _nowPageCell = std::clamp(count, 0, SLOTS);
  _largeCellNum = count < 6 ? count : 3;
  _coloredCellIndex = 1;
  _leftMultipleCellNum = 0;
  _rightMultipleCellNum = count > _largeCellNum ? 2 : 0;
  for (int cell = 0; cell < SLOTS; ++cell) {
    YRImage& dot = *_cellAry[size_t(cell)];
    const int toEnd = std::min(cell, _nowPageCell - 1 - cell);
    const float size = IsAllLarge() || toEnd > 1 ? LargeCellSize : toEnd == 1 ? MediumCellSize : SmallCellSize;
    dot.SetSize(size, size).SetPosition(dot.X(), (size - SLOT) / 2);
    cell < _nowPageCell ? dot.Show() : dot.Hide();
  }
  SetSize(std::max(0.f, STEP * float(_nowPageCell) - (STEP - SLOT)), SLOT);
  AdjustCellColor(false);
  count > 1 ? Show() : Hide();
}

void PageDots::Paint(int cell, uint32_t color, float alpha, float seconds) {
  if (cell < 0 || cell >= _nowPageCell) return;
  Image& dot = _cellAry[size_t(cell)]->ImageComponent();
  Motion::Cancel(dot);
  if (seconds > 0) Motion::Tint(dot, Colour::Rgb(color, alpha), seconds);
  else dot.Tint = Colour::Rgb(color, alpha);
}

void PageDots::Turn(int direction, int page, float seconds) {
  const int last = _nowPageCell - 1;
  const bool shifts = !IsAllLarge() && _coloredCellIndex == (direction > 0 ? _largeCellNum : 1);
  if (!shifts) _coloredCellIndex = std::max(1, _coloredCellIndex + direction);
  if (!IsAllLarge()) {
    _leftMultipleCellNum = std::clamp(page - _coloredCellIndex, 0, 2);
    _rightMultipleCellNum = std::clamp(_maxPage - page - (_largeCellNum - _coloredCellIndex), 0, 2);
  }
  // The row of dots moves, while the selected dot stays.
  if (shifts && _leftMultipleCellNum == 2 && _rightMultipleCellNum == 2) {
    Paint(direction > 0 ? 0 : last, UnselectedCellColor, 0, seconds);
    Paint(_coloredCellIndex + 1, UnselectedCellColor, 1, seconds);
    Paint(direction > 0 ? last - 1 : 1, SelectedCellColor, 1, seconds);
    Motion::Cancel(Host());
    Motion::MoveX(Host(), X() + (direction > 0 ? NudgeNext : NudgePrev), seconds).With(Ease::InOutQuad);
  }
  _afterTurn = After(*this, seconds, [this] { AdjustCellColor(true); });
}

void PageDots::AdjustCellColor(bool animation) {
  const int last = _nowPageCell - 1, first = IsAllLarge() ? 0 : 2;
  const float seen = VisibleOnlyWhileTurning ? 0 : 1;
  if (!IsAllLarge()) {
    for (int place = 0; place < 2; ++place) {  // position, counted from both ends
      Paint(place, UnselectedCellColor, _leftMultipleCellNum > 1 - place ? seen : 0);
      Paint(last - place, UnselectedCellColor, _rightMultipleCellNum > 1 - place ? seen : 0);
    }
  }
  for (int cell = 0; cell < _largeCellNum; ++cell) {
    Paint(first + cell, cell == _coloredCellIndex - 1 ? SelectedCellColor : UnselectedCellColor, seen);
  }
  AdjustPosition(animation);
}

/// Centres the visible dots.
void PageDots::AdjustPosition(bool animation) {
  if (!Host().Parent()) return;
  const Vec2 room = Host().Parent()->Rectangle().Size();
  float x = (room.x - Width()) / 2;
  if (!IsAllLarge()) x += STEP / 2 * float(_leftMultipleCellNum - _rightMultipleCellNum);
  const Vec2 place{x, Height() - room.y};
  Motion::Cancel(Host());
  if (animation) Motion::Move(Host(), place, 0.15f).With(Ease::InOutQuad);
  else SetPosition(place);
}

// ---- pages

void FlickPages::OnWake() {
  InteractiveUIComponent::OnWake();
  SetAnchor({0, 1}, {0, 1});
  SetPivot({0, 1});
}

void FlickPages::CreateMask(YRImage& window, float width, float height) {
  _mainContainer = window;
  window.SetSize(width, height);
  window.SetColor(0xFFFFFF, 0.01f).ApplyMask();
  window.AddTo(*this);
  _emptyMessageText = UIComponentFactory::Instance().CreateText(width, height, 14, UIConstant::FontNameHiragino,
                                                                ToUInt(YRColor::Brown99784C), 0.7f, 1);
  _emptyMessageText->SetAlignment(TextAnchor::Middle).SetRaycastTarget(false);
  _emptyMessageText->AddTo(window);
  _emptyMessageText->Hide();
  if (_showPager) {
    _pager = Node::Create("Pager").Add<PageDots>();
    _pager->AddTo(window);
  }
}

void FlickPages::ResetPages(int pages, std::string emptyMessage, uint32_t emptyMessageColor) {
  FinishTurn();
  _maxPage = pages;
  _currentPage = 1;
  if (_pager) {
    _pager->SetPages(pages);
    _pager->AddTo(*_mainContainer);  // draws the dots in front of the pages
  }
  for (const Page page : {Current, Prev, Next}) pages > 0 ? PageContent(page).Show() : PageContent(page).Hide();
  if (pages > 0) return _emptyMessageText->Hide();
  _emptyMessageText->SetText(std::move(emptyMessage)).SetColor(emptyMessageColor);
  _emptyMessageText->Show();
}

void FlickPages::SetContentToDefalutPosition() {
  for (const auto& [page, place] : {std::pair(Current, 0.f), {Prev, -Width()}, {Next, Width()}}) {
    PageContent(page).SetPosition(place, PageContent(page).Y());
  }
}

void FlickPages::OnDrag(const Pointer& pointer) {
  const float distance = ViewConfiguration::ToCanvas(pointer.Position.x - pointer.PressPosition.x);
  if (_turning || (distance > 0 && _currentPage <= 1) || (distance < 0 && _currentPage >= _maxPage)) return;
  SetContentToDefalutPosition();
  for (const Page page : {Current, Prev, Next})
    PageContent(page).SetPosition(PageContent(page).X() + distance, PageContent(page).Y());
}

void FlickPages::OnEndDrag(const Pointer& pointer) {
  if (_turning || _maxPage < 1) return;
  const float distance = pointer.Position.x - pointer.PressPosition.x;
  const bool far = std::abs(distance) >= _flickThresholdDistance;
  if (far && distance > 0 && _currentPage > 1) ShowPrevPage();
  else if (far && distance < 0 && _currentPage < _maxPage) ShowNextPage();
  else SetContentToDefalutPosition();
}

void FlickPages::Turn(int direction, float seconds) {
  FinishTurn();
  const int page = _currentPage + direction;
  if (page < 1 || page > _maxPage) return;
  _currentPage = page;
  _turning = direction;
  if (_pager) _pager->Turn(direction, page, seconds);
  SoundManager::Instance().PlaySe("Paging");
  const auto slide = [&](Page which, float widths) {
    return Motion::MoveX(PageContent(which).Host(), widths * Width(), seconds).With(Ease::InOutQuad);
  };
  slide(Current, float(-direction));
  slide(Prev, direction > 0 ? _prevPageEnd : 0);
  slide(Next, direction > 0 ? 0 : 1).BindTo(*this).OnEnd([this] {
    const int done = std::exchange(_turning, 0);
    SetContentToDefalutPosition();
    OnPageTurned(done);
  });
}

/// Completes a page turn that is still running.
void FlickPages::FinishTurn() {
  if (!_turning) return;
  for (const Page page : {Current, Prev, Next}) {
    Node& sheet = PageContent(page).Host();  // looked up first, since completing the last slide exchanges the pages
    Motion::Complete(sheet);
  }
}

}  // namespace Halvo
