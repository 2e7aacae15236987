#include "game/ui/toolkit/YRScrollPageViewController.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

YRScrollPageViewController& YRScrollPageViewController::Initialize(float width, float height, int column, int row,
                                                                   Vec2 itemSize, Margins padding, Vec2 spacing,
                                                                   Callback<void(int page)> preparePage) {
  _padding = padding;
  _spacing = spacing;
  UpdateLayout(column, row, itemSize);
  auto& factory = UIComponentFactory::Instance();
  _mainContainer = factory.CreateImage(width, height, 0xFFFFFF, 0.01f).ApplyMask();
  _mainContainer->AddTo(*this);
  _emptyMessageText =
      factory.CreateText(width, height, 14, UIConstant::FontNameHiragino, ToUInt(YRColor::Brown99784C), 0.7f, 1);
  _emptyMessageText->SetAlignment(TextAnchor::Middle).SetRaycastTarget(false);
  _emptyMessageText->AddTo(*_mainContainer);
  _scroll = factory.CreateScroll(width, height, 0, "horizontal");
  _scroll->AddTo(*_mainContainer);
  _scrollContent = factory.CreateBaseComponent(width, height);
  _scroll->SetContent(*_scrollContent);
  SetSize(width, height);

  _preparePage = std::move(preparePage);
  _scroll->OnValueChangedHandler = {*this, [this] { OnScroll(); }};
  _preparePage(1);
  return *this;
}

void YRScrollPageViewController::UpdateLayout(int column, int row, Vec2 itemSize) {
  _pageColumn = std::max(1, column);
  _pageRow = std::max(1, row);
  _itemSize = itemSize;
}

YRScrollPageViewController& YRScrollPageViewController::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  for (auto* part :
       std::initializer_list<BaseUIComponent*>{_mainContainer.Get(), _emptyMessageText.Get(), _scroll.Get()}) {
    if (part) part->SetSize(width, height);
  }
  return *this;
}

void YRScrollPageViewController::AddItem(BaseUIComponent& item) {
  const Vec2 step = _itemSize + _spacing;
  item.AddTo(*_scrollContent);
  item.SetPosition(_padding.Left + step.x * float(_itemNum / _pageRow),
                   -_padding.Top - step.y * float(_itemNum % _pageRow));
  ++_itemNum;
  const int pageItems = _pageColumn * _pageRow;
  LoadedPage = (_itemNum + pageItems - 1) / pageItems;
}

void YRScrollPageViewController::Refresh(bool isPositionReset) {
  const int columns = (_itemNum - 1) / _pageRow + 1;
  const Vec2 cells = (_itemSize + _spacing) * Vec2{float(columns), float(_pageRow)} - _spacing;
  _scroll->SetViewportSize(cells.x + _padding.Left + _padding.Right, cells.y + _padding.Top + _padding.Bottom,
                           isPositionReset);
}

void YRScrollPageViewController::UpdateMaxPage(int maxPage, std::string emptyMessage, uint32_t emptyMessageColor) {
  _maxPage = maxPage;
  _emptyMessageText->SetText(maxPage > 0 ? "" : std::move(emptyMessage)).SetColor(emptyMessageColor);
}

void YRScrollPageViewController::DisableScrollMask() {
  for (auto* mask : Host().FindAllInSubtree<Mask>()) mask->SetEnabled(false);
}

void YRScrollPageViewController::OnScroll() {
  if (DisableDrag || _requestedDataPage >= _maxPage) return;
  const float scrolled = (_scroll->ViewportWidth() - _scroll->Width()) * _scroll->GetHorizontalScrollPosition(),
              page = (_itemSize.x + _spacing.x) * float(_pageColumn);
  if (page > 0 && (scrolled - _padding.Left) / page + 1 >= float(_requestedDataPage))
    _preparePage(++_requestedDataPage);
}

/// Until UpdateMaxPage() is called, only the first page is requested.
void YRScrollPageViewController::Reset() {
  _itemNum = LoadedPage = _maxPage = 0;
  _requestedDataPage = 1;
  _scrollContent->RemoveAllChildren();
  _scroll->SetHorizontalScrollPosition(0, true, 0.15f, Ease::InOutCirc);
}

REGISTER_COMPONENT(YRScrollPageViewController);

}  // namespace Halvo
