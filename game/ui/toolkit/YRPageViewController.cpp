#include "game/ui/toolkit/YRPageViewController.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

YRPageViewController& YRPageViewController::Initialize(float width, float height, Callback<void()> onNextPage,
                                                       Callback<void()> onPrevPage, bool showPager,
                                                       float flickThresholdDistance) {
  auto& factory = UIComponentFactory::Instance();
  OnNextPage = std::move(onNextPage);
  OnPrevPage = std::move(onPrevPage);
  _showPager = showPager;
  _flickThresholdDistance = flickThresholdDistance;
  SetSize(width, height);
  CreateMask(factory.CreateImage(width, height, 0xFFFFFF, 0.01f), width, height);
  static constexpr std::array NAMES{"CurrentPage", "PrevPage", "NextPage"};
  for (size_t page = 0; page < Max; ++page) {
    auto& place = factory.CreateBaseComponent(width, height);
    place.Host().Name = NAMES[page];
    place.AddTo(*_mainContainer);
    _containerAry[page].BaseUI = place;
  }
  return *this;
}

YRPageViewController& YRPageViewController::InitCell(Callback<void(VeskAutoLayoutContainerBehaviour&)> cellAct,
                                                     Vec2 cellMaxCount, Vec2 cellSize, Vec2 spacing, int paddingTop,
                                                     int paddingBottom) {
  const int columns = int(cellMaxCount.x), rows = int(cellMaxCount.y);
  _nowCellMax = columns * rows;
  const float grid = (cellSize.x + spacing.x) * float(columns) - spacing.x, side = std::trunc((Width() - grid) / 2);
  const Margins padding{.Top = float(paddingTop), .Right = side, .Bottom = float(paddingBottom), .Left = side};
  for (auto& [parent, place, cells] : _containerAry) {
    parent = UIComponentFactory::Instance().CreateAutoLayoutContainer(cellSize, std::make_shared<Margins>(padding),
                                                                      spacing, grid + 2 * side);
    parent->AddTo(*place);
    for (int cell = 0; cell < _nowCellMax; ++cell) cellAct(*parent);
    for (const Node* cell : parent->Host().Children()) {
      if (auto* element = cell->Get<BaseUIComponent>()) cells.push_back(element);
    }
  }
  return *this;
}

void YRPageViewController::PageUpdate(int maxPage, std::string emptyMessage, uint32_t emptyMessageColor) {
  for (const Page page : {Current, Prev, Next}) ViewSetup(0, page);
  Refresh();
  ResetPages(maxPage, std::move(emptyMessage), emptyMessageColor);
  SetContent(Current, Prev, Next);
}

void YRPageViewController::ViewSetup(int viewItemCount, Page page) {
  for (auto& cell : _containerAry[page].CellList) {
    if (cell) viewItemCount-- > 0 ? cell->Show() : cell->Hide();
  }
}

void YRPageViewController::Refresh() {
  for (auto& container : _containerAry) container.CellParent->Refresh();
  SetContentToDefalutPosition();
}

void YRPageViewController::SetContent(Page content, Page prevContent, Page nextContent) {
  _containerAry = {_containerAry[content], _containerAry[prevContent], _containerAry[nextContent]};
  for (auto& container : _containerAry) container.BaseUI->SetSize(Width(), container.CellParent->Height());
  SetContentToDefalutPosition();
  if (_pager) _pager->AdjustPosition(true);
}

/// Moves the page that is farthest away to the other side, where it becomes the new neighbour.
void YRPageViewController::OnPageTurned(int direction) {
  ViewSetup(0, direction > 0 ? Prev : Next);
  if (direction > 0) SetContent(Next, Current, Prev);
  else SetContent(Prev, Next, Current);
  (direction > 0 ? OnNextPage : OnPrevPage)();
}

REGISTER_COMPONENT(YRPageViewController);

}  // namespace Halvo
