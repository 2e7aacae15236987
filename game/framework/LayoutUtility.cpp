#include "game/framework/LayoutUtility.h"

namespace Halvo {
namespace {

using Items = LayoutUtility::Items;
using Coords = LayoutUtility::Coords;
using Padding = YRLayoutPadding;

void Place(const Items& items, const Coords& coords) {
  for (size_t i = 0; i < coords.size(); ++i) items[i]->SetPosition(coords[i]);
}

enum class Way { Forward, Back };

/// Returns a position for each item along the main axis, forwards from `from`, or backwards.
template <class Length, class Make>
Coords Line(const Items& items, Way way, float from, const Padding& padding, Length length, Make make) {
  Coords coords;
  for (size_t i = 0; i < items.size(); ++i) {
    const float size = length(*items[i]);
    if (way == Way::Back) from -= size;
    coords.push_back(make(from, *items[i]));
    from += way == Way::Back ? -padding.Gap(i) : size + padding.Gap(i);
  }
  return coords;
}

const auto WIDTH = [](BaseUIComponent& item) { return item.Width(); };
const auto HEIGHT = [](BaseUIComponent& item) { return item.Height(); };

/// Returns the length of all items with the gaps between them.
template <class Length> float Whole(const Items& items, const Padding& padding, Length length) {
  float sum = 0;
  for (size_t i = 0; i < items.size(); ++i) sum += length(*items[i]) + (i + 1 < items.size() ? padding.Gap(i) : 0);
  return sum;
}

/// Returns the y position of an item in a row.
float SideOf(YRAlignment align, BaseUIComponent& item, float height, const Padding& padding) {
  if (align == YRAlignment::Top) return -padding.Top;
  const float left = height - item.Height();
  return align == YRAlignment::Middle ? -left / 2 : padding.Bottom - left;
}

bool IsForRows(YRAlignment align) { return align >= YRAlignment::Top; }

Coords Row(const Items& items, Way way, float from, YRAlignment align, const Padding& padding, float height) {
  return Line(items, way, from, padding, WIDTH, [&](float x, BaseUIComponent& item) {
    return Vec2{x, SideOf(align, item, height, padding)};
  });
}

Coords CentredRow(const Items& items, float width, YRAlignment align, const Padding& padding, float height) {
  return Row(items, Way::Forward, (width - Whole(items, padding, WIDTH)) / 2, align, padding, height);
}

/// Positions of columns are the negative distance from the top. Reversed columns begin at the bottom.
Coords Column(const Items& items, Way way, float from, YRAlignment align, const Padding& padding, float width) {
  return Line(items, way, from, padding, HEIGHT, [&](float down, BaseUIComponent& item) {
    const float left = width - item.Width();
    const float x = align == YRAlignment::Left     ? padding.Left
                    : align == YRAlignment::Center ? left / 2
                                                   : left - padding.Right;
    return Vec2{x, -down};
  });
}

}  // namespace

// ---- rows

Coords LayoutUtility::HorizontalCoords(const Items& items, YRAlignment align, const Padding& padding, float height) {
  if (!IsForRows(align)) return {};
  return Row(items, Way::Forward, padding.Left, align, padding, height ? height : GetMaxHeight(items));
}

void LayoutUtility::Horizontal(const Items& items, YRAlignment align, const Padding& padding, float height) {
  if (align == YRAlignment::Top) HorizontalTop(items, padding);
  else Place(items, HorizontalCoords(items, align, padding, height));
}

void LayoutUtility::HorizontalTop(const Items& items, const Padding& padding) {
  float x = padding.Left;
  for (size_t i = 0; i < items.size(); ++i) {
    if (!items[i]->IsActive()) continue;
    items[i]->SetPosition(x, -padding.Top);
    x += items[i]->Width() + padding.Gap(i);
  }
}

Coords LayoutUtility::HorizontalTopCoords(const Items& items, const Padding& padding) {
  return HorizontalCoords(items, YRAlignment::Top, padding);
}
Coords LayoutUtility::HorizontalMiddleCoords(const Items& items, float height, const Padding& padding) {
  return Row(items, Way::Forward, padding.Left, YRAlignment::Middle, padding, height);
}
Coords LayoutUtility::HorizontalBottomCoords(const Items& items, float height, const Padding& padding) {
  return Row(items, Way::Forward, padding.Left, YRAlignment::Bottom, padding, height);
}

Coords LayoutUtility::ReverseHorizontalCoords(const Items& items, float width, YRAlignment align,
                                              const Padding& padding, float height) {
  if (!IsForRows(align)) return {};
  const float from = (width ? width : GetMaxWidth(items)) - padding.Right;
  return Row(items, Way::Back, from, align, padding, height ? height : GetMaxHeight(items));
}

void LayoutUtility::ReverseHorizontal(const Items& items, float width, YRAlignment align, const Padding& padding,
                                      float height) {
  Place(items, ReverseHorizontalCoords(items, width, align, padding, height));
}

void LayoutUtility::HorizontalTopCenter(const Items& items, float width, const Padding& padding) {
  Place(items, CentredRow(items, width, YRAlignment::Top, padding, 0));
}
Coords LayoutUtility::HorizontalMiddleCenterCoords(const Items& items, float width, float height,
                                                   const Padding& padding) {
  return CentredRow(items, width, YRAlignment::Middle, padding, height);
}
void LayoutUtility::HorizontalMiddleCenter(const Items& items, float width, float height, const Padding& padding) {
  Place(items, HorizontalMiddleCenterCoords(items, width, height, padding));
}
void LayoutUtility::HorizontalBottomCenter(const Items& items, float width, float height, const Padding& padding) {
  Place(items, CentredRow(items, width, YRAlignment::Bottom, padding, height));
}

// ---- columns

Coords LayoutUtility::VerticalCoords(const Items& items, YRAlignment align, const Padding& padding, float width) {
  if (IsForRows(align)) return {};
  return Column(items, Way::Forward, padding.Top, align, padding, width ? width : GetMaxWidth(items));
}

void LayoutUtility::Vertical(const Items& items, YRAlignment align, const Padding& padding, float width) {
  Place(items, VerticalCoords(items, align, padding, width));
}

Coords LayoutUtility::ReverseVerticalCoords(const Items& items, float height, YRAlignment align, const Padding& padding,
                                            float width) {
  if (IsForRows(align)) return {};
  const float from = (height ? height : GetMaxHeight(items)) - padding.Bottom;
  return Column(items, Way::Back, from, align, padding, width ? width : GetMaxWidth(items));
}

void LayoutUtility::ReverseVertical(const Items& items, float height, YRAlignment align, const Padding& padding,
                                    float width) {
  Place(items, ReverseVerticalCoords(items, height, align, padding, width));
}

Coords LayoutUtility::VerticalMiddleCenterCoords(const Items& items, float width, float height,
                                                 const Padding& padding) {
  const float from = (height - Whole(items, padding, HEIGHT)) / 2;
  return Column(items, Way::Forward, from, YRAlignment::Center, padding, width);
}

void LayoutUtility::VerticalMiddleCenter(const Items& items, float width, float height, const Padding& padding) {
  Place(items, VerticalMiddleCenterCoords(items, width, height, padding));
}

// ---- grids and alignment

Coords LayoutUtility::GridCoords(size_t count, float itemWidth, float itemHeight, int columns, const Padding& padding,
                                 const Padding& itemPadding) {
  const Vec2 cell{itemPadding.Left + itemWidth + itemPadding.Right, itemPadding.Top + itemHeight + itemPadding.Bottom};
  const size_t across = columns > 0 ? size_t(columns) : std::max<size_t>(count, 1);
  Coords coords;
  for (size_t i = 0; i < count; ++i) {
    coords.push_back({padding.Left + cell.x * float(i % across), -padding.Top - cell.y * float(i / across)});
  }
  return coords;
}

void LayoutUtility::Grid(const Items& items, float itemWidth, float itemHeight, int columns, const Padding& padding,
                         const Padding& itemPadding) {
  Place(items, GridCoords(items.size(), itemWidth, itemHeight, columns, padding, itemPadding));
}

float LayoutUtility::GetMaxWidth(const Items& items) {
  float max = 0;
  for (const auto* item : items) max = std::max(max, item->Width());
  return max;
}

float LayoutUtility::GetMaxHeight(const Items& items) {
  float max = 0;
  for (const auto* item : items) max = std::max(max, item->Height());
  return max;
}

void LayerUtility::SetLayerToChildren(Node& node, int layer) {
  for (Node* child = node.FirstChild(); child; child = child->NextSibling()) {
    child->Layer = layer;
    SetLayerToChildren(*child, layer);
  }
}

}  // namespace Halvo
