#include "game/ui/toolkit/LayoutContainers.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void VeskAutoLayoutContainerBehaviour::OnWake() {
  BaseUIComponent::OnWake();
  _layoutGroup = Host().Add<Grid>();
  SetAnchor({0, 1}, {0, 1});
  SetPivot({0, 1});
  if (_itemSize == Vec2{}) return;
  auto style = std::make_shared<AutoLayoutStyle>();
  style->ItemSize = _itemSize;
  style->Padding = std::make_shared<Margins>(_padding);
  style->Spacing = _spacing;
  style->MaxWidth = _maxWidth > 0 ? _maxWidth : Width();
  SetLayoutStyle(std::move(style));
  ChildCount = int(Host().Children().size());
  Refresh();
}

void VeskAutoLayoutContainerBehaviour::SetCells(Vec2 size, Margins padding, Vec2 spacing) {
  _layoutGroup->CellSize = size;
  _layoutGroup->Padding = padding;
  _layoutGroup->Spacing = spacing;
}

VeskAutoLayoutContainerBehaviour& VeskAutoLayoutContainerBehaviour::SetLayoutStyle(
    std::shared_ptr<AutoLayoutStyle> style) {
  LayoutStyle = std::move(style);
  SetSize(LayoutStyle->Width, LayoutStyle->Height);
  SetCells(LayoutStyle->ItemSize, LayoutStyle->Padding ? *LayoutStyle->Padding : Margins(), LayoutStyle->Spacing);
  ChildCount = 0;
  return *this;
}

void VeskAutoLayoutContainerBehaviour::AddChild(BaseUIComponent& child) {
  child.AddTo(*this);
  ++ChildCount;
}

int VeskAutoLayoutContainerBehaviour::ColumnNum() const {
  if (!LayoutStyle) return 1;
  const Margins padding = LayoutStyle->Padding ? *LayoutStyle->Padding : Margins();
  const float room = LayoutStyle->MaxWidth - padding.Left - padding.Right + LayoutStyle->Spacing.x;
  const float cell = LayoutStyle->ItemSize.x + LayoutStyle->Spacing.x;
  const int fitting = cell > 0 ? int(std::clamp(room / cell, 0.f, 1e6f)) : 1;
  return std::max(1, std::min(ChildCount, fitting));
}

int VeskAutoLayoutContainerBehaviour::RowNum() const {
  const int columns = ColumnNum();
  return std::max(1, (ChildCount + columns - 1) / columns);
}

void VeskAutoLayoutContainerBehaviour::Refresh() {
  if (!LayoutStyle) return;
  const Margins padding = LayoutStyle->Padding ? *LayoutStyle->Padding : Margins();
  const Vec2 spacing = LayoutStyle->Spacing, cell = LayoutStyle->ItemSize + spacing;
  SetCells(LayoutStyle->ItemSize, padding, spacing);
  _layoutGroup->Columns = ColumnNum();
  SetSize(cell.x * float(ColumnNum()) + padding.Left + padding.Right - spacing.x,
          cell.y * float(RowNum()) + padding.Top + padding.Bottom - spacing.y);
  _layoutGroup->Arrange();
}

void VeskAutoLayoutContainerBehaviour::UpdateMaxWidth(float maxWidth) {
  if (LayoutStyle) LayoutStyle->MaxWidth = maxWidth;
  SetSize(maxWidth, Height());
  Refresh();
}

void VeskAutoLayoutContainerBehaviour::DetachChildren() {
  BaseUIComponent::DetachChildren();
  ChildCount = 0;
}

void VeskAutoLayoutContainerBehaviour::RemoveChild(BaseUIComponent& child) {
  BaseUIComponent::RemoveChild(child);
  --ChildCount;
}

void VeskAutoLayoutContainerBehaviour::RemoveAllChildren() {
  BaseUIComponent::RemoveAllChildren();
  ChildCount = 0;
}

void YRAutoLayoutContainer::Initialize(Vec2 itemSize, Margins padding, Vec2 spacing, float maxWidth) {
  SetCells(itemSize, padding, spacing);
  SetSize(maxWidth, Height());
  ChildCount = 0;
}

// ---- anchor layout

void YRAnchorLayout::Initialize(std::shared_ptr<AnchorLayoutStyle> style) {
  _style = std::move(style);
  SetSize(_style->Width, _style->Height);
}

void YRAnchorLayout::Add(Place place, BaseUIComponent& component) {
  auto& list = _slots[place].List;
  if (std::ranges::find(list, WeakRef(component)) == list.end()) list.push_back(component);
  if (_style->EnableContainer) component.AddTo(*this);
  if (_style->IsImmediate) LayOut(place);
}

void YRAnchorLayout::Refresh() {
  for (int place = 0; place < PLACES; ++place) LayOut(Place(place));
}

/// The left and right middle always contain rows.
bool YRAnchorLayout::IsColumn(Place place) const {
  const auto direction = [&] {
    switch (place) {
      case TopLeft: return _style->TopLeftDirectionAlign;
      case BottomLeft: return _style->BottomLeftDirectionAlign;
      case TopCenter: return _style->TopCenterDirectionAlign;
      case MiddleCenter: return _style->MiddleCenterDirectionAlign;
      case BottomCenter: return _style->BottomCenterDirectionAlign;
      case TopRight: return _style->TopRightDirectionAlign;
      case BottomRight: return _style->BottomRightDirectionAlign;
      default: return YRDirectionAlignment::Horizontal;
    }
  };
  return direction() == YRDirectionAlignment::Vertical;
}

void YRAnchorLayout::LayOut(Place place) {
  auto& [list, padding] = _slots[place];
  std::erase_if(list, [](auto& element) { return !element; });
  if (list.empty()) return;
  LayoutUtility::Items items;
  for (auto& element : list) items.push_back(element.Get());

  using Layout = LayoutUtility;
  const float width = _style->Width, height = _style->Height;
  const int column = place / 3, row = place % 3;  // place of the group among the nine positions
  constexpr std::array ACROSS{YRAlignment::Left, YRAlignment::Center, YRAlignment::Right};
  constexpr std::array DOWN{YRAlignment::Top, YRAlignment::Middle, YRAlignment::Bottom};
  if (IsColumn(place)) {
    if (row == 0) Layout::Vertical(items, ACROSS[size_t(column)], padding, width);
    else if (row == 1) Layout::VerticalMiddleCenter(items, width, height, padding);
    else Layout::ReverseVertical(items, height, ACROSS[size_t(column)], padding, width);
  } else if (column == 1) {
    if (row == 0) Layout::HorizontalTopCenter(items, width, padding);
    else if (row == 1) Layout::HorizontalMiddleCenter(items, width, height, padding);
    else Layout::HorizontalBottomCenter(items, width, height, padding);
  } else if (column == 0) {
    Layout::Horizontal(items, DOWN[size_t(row)], padding, height);
  } else {
    Layout::ReverseHorizontal(items, width, DOWN[size_t(row)], padding, height);
  }
}

REGISTER_COMPONENT(VeskAutoLayoutContainerBehaviour);
REGISTER_COMPONENT(YRAutoLayoutContainer);
REGISTER_COMPONENT(YRAnchorLayout);

}  // namespace Halvo
