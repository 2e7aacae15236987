#include "game/ui/toolkit/YRLayouts.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

/// Returns the components that a layout file has put into a container.
static ElementList ChildrenOf(const Node& container) {
  ElementList elements;
  for (const Node* child : container.Children()) {
    if (auto* element = child->IsTemplate() ? nullptr : child->Get<BaseUIComponent>()) elements.push_back(element);
  }
  return elements;
}

void YRLineLayout::Prepare(HorizontalLayoutStyle& style) {
  BaseUIComponent::OnWake();
  style.Align = _align;
  style.IsImmediate = _isImmediate;
  style.IsReverse = _isReverse;
  _list = ChildrenOf(Host());
  if (!_list.empty()) Refresh();
}

LayoutUtility::Items YRLineLayout::Live(const ElementList& list) {
  LayoutUtility::Items items;
  for (auto& element : list) {
    if (element) items.push_back(element.Get());
  }
  return items;
}

void YRLineLayout::Append(BaseUIComponent& component, bool isImmediate) {
  component.AddTo(*this);
  std::erase(_list, WeakRef(component));  // removes an earlier entry of the same component
  _list.push_back(component);
  if (isImmediate) Refresh();
}

void YRLineLayout::Forget(BaseUIComponent& component) {
  for (auto* list : {&_list, &_firstList, &_middleList, &_lastList}) std::erase(*list, WeakRef(component));
}

void YRLineLayout::ForgetAll() {
  for (auto* list : {&_list, &_firstList, &_middleList, &_lastList}) list->clear();
}

void YRLineLayout::ResetAll() {
  ForgetAll();
  RemoveAllChildren();
}

/// Returns the sum of two margins in whole units.
static float Edges(float a, float b) { return std::trunc(a + b); }

// ---- rows

void YRHorizontalLayout::Initialize(std::shared_ptr<HorizontalLayoutStyle> style) {
  _style = std::move(style);
  ForgetAll();
}

void YRHorizontalLayout::AddTop(BaseUIComponent& component) {
  _firstList.push_back(component);
  Add(component);
}

void YRHorizontalLayout::AddMiddle(BaseUIComponent& component) {
  _middleList.push_back(component);
  Add(component);
}

void YRHorizontalLayout::AddBottom(BaseUIComponent& component) {
  _lastList.push_back(component);
  Add(component);
}

void YRHorizontalLayout::Refresh() {
  const auto items = Live(_list);
  float width = _style->Width, height = _style->Height;
  for (size_t i = 0; i < items.size(); ++i) {
    width += items[i]->Width() + (i + 1 < items.size() ? _padding.Gap(i) : 0);
    height = std::max(height, items[i]->Height());
  }
  const float wide = width + Edges(_padding.Left, _padding.Right), high = height + Edges(_padding.Top, _padding.Bottom);
  if (_style->IsReverse) LayoutUtility::ReverseHorizontal(items, wide, _style->Align, _padding, high);
  else LayoutUtility::Horizontal(items, _style->Align, _padding, high);

  for (auto* item : Live(_firstList)) LayoutUtility::AlignTop(*item, _padding.Top);
  for (auto* item : Live(_middleList)) LayoutUtility::AlignMiddle(*item, high);
  for (auto* item : Live(_lastList)) {
    LayoutUtility::AlignBottom(*item, height + std::trunc(_padding.Top), _padding.Bottom);
  }
  SetSize(wide, high);
}

BaseUIComponent* YRHorizontalLayout::GetItem(int index) const {
  const auto items = Live(_list);
  return index >= 0 && size_t(index) < items.size() ? items[size_t(index)] : nullptr;
}

Vec2 YRHorizontalLayout::GetItemPosition(int index) const {
  const BaseUIComponent* const item = GetItem(index);
  return item ? item->UIRect().Position() : Vec2();
}

std::vector<Vec2> YRHorizontalLayout::GetItemPositionList() const {
  std::vector<Vec2> positions;
  for (const auto* item : Live(_list)) positions.push_back(item->UIRect().Position());
  return positions;
}

Vec2 YRHorizontalLayout::GetTopItemPosition(int index) const {
  const auto items = Live(_firstList);
  return index >= 0 && size_t(index) < items.size() ? items[size_t(index)]->Host().Position().Flat() : Vec2();
}

// ---- columns

void YRVerticalLayout::Initialize(std::shared_ptr<VerticalLayoutStyle> style) {
  _style = std::move(style);
  ForgetAll();
}

void YRVerticalLayout::Initialize(YRAlignment align, bool isImmediate, bool isReverse) {
  auto style = std::make_shared<VerticalLayoutStyle>();
  style->Align = align;
  style->IsImmediate = isImmediate;
  style->IsReverse = isReverse;
  Initialize(std::move(style));
}

void YRVerticalLayout::AddLeft(BaseUIComponent& component) {
  _firstList.push_back(component);
  Add(component);
}

void YRVerticalLayout::AddCenter(BaseUIComponent& component) {
  _middleList.push_back(component);
  Add(component);
}

void YRVerticalLayout::AddRight(BaseUIComponent& component) {
  _lastList.push_back(component);
  Add(component);
}

void YRVerticalLayout::Remove(BaseUIComponent& component) {
  Forget(component);
  RemoveChild(component);
  if (_style->IsImmediate) Refresh();
}

void YRVerticalLayout::RemoveCenter(BaseUIComponent& component) {
  std::erase(_middleList, WeakRef(component));
  std::erase(_list, WeakRef(component));
}

bool YRVerticalLayout::CheckContainForList(const BaseUIComponent& component) const {
  return std::ranges::any_of(_list, [&](auto& one) { return one.Get() == &component; });
}

void YRVerticalLayout::Refresh() {
  const auto items = Live(_list);
  float width = _style->Width, height = _style->Height;
  for (size_t i = 0; i < items.size(); ++i) {
    height += items[i]->Height() + (i + 1 < items.size() ? _padding.Gap(i) : 0);
    width = std::max(width, items[i]->Width());
  }
  const float wide = width + Edges(_padding.Left, _padding.Right), high = height + Edges(_padding.Top, _padding.Bottom);
  if (_style->IsReverse) LayoutUtility::ReverseVertical(items, high, _style->Align, _padding, wide);
  else LayoutUtility::Vertical(items, _style->Align, _padding, wide);

  for (auto* item : Live(_firstList)) LayoutUtility::AlignLeft(*item, _padding.Left);
  for (auto* item : Live(_middleList)) LayoutUtility::AlignCenter(*item, wide);
  for (auto* item : Live(_lastList)) LayoutUtility::AlignRight(*item, wide, _padding.Right);
  SetSize(wide, high);
}

// ---- grids

void YRGridLayout::OnWake() {
  BaseUIComponent::OnWake();
  *_style = {_columns, _itemSize.x, _itemSize.y};
  _itemPadding.Right = _gap.x;
  _itemPadding.Bottom = _gap.y;
  _list = ChildrenOf(Host());
  Refresh();
}

void YRGridLayout::Initialize(std::shared_ptr<GridLayoutStyle> style) {
  _style = std::move(style);
  _list.clear();
}

void YRGridLayout::Add(BaseUIComponent& component) {
  component.AddTo(*this);
  std::erase(_list, WeakRef(component));
  _list.push_back(component);
  if (_style->IsImmediate) Refresh();
}

void YRGridLayout::Add(const std::vector<BaseUIComponent*>& components) {
  for (auto* component : components) Add(*component);
}

void YRGridLayout::Refresh() {
  std::erase_if(_list, [](auto& item) { return !item; });
  if (_list.empty()) return;
  LayoutUtility::Items items;
  for (auto& item : _list) items.push_back(item.Get());
  LayoutUtility::Grid(items, _style->GridItemWidth, _style->GridItemHeight, _style->MaxColumn, _padding, _itemPadding);
  const size_t columns = _style->MaxColumn > 0 ? size_t(_style->MaxColumn) : items.size();
  const BaseUIComponent &rightmost = *items[std::min(columns, items.size()) - 1], &last = *items.back();
  SetSize(rightmost.X() + rightmost.Width() + _padding.Right, last.Height() - last.Y() + _padding.Bottom);
}

void YRGridLayout::ResetAll() {
  _list.clear();
  RemoveAllChildren();
}

REGISTER_COMPONENT(YRHorizontalLayout);
REGISTER_COMPONENT(YRVerticalLayout);
REGISTER_COMPONENT(YRGridLayout);

}  // namespace Halvo
