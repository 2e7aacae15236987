#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

enum class YRAlignment { Left, Center, Right, Top, Middle, Bottom };
constexpr auto EnumNames(YRAlignment) {
  return std::to_array<std::string_view>({"left", "center", "right", "top", "middle", "bottom"});
}

/// Margins of a layout, and the gaps between its items.
struct YRLayoutPadding {
  enum class RepeatType { None, EndValue };  // gap after those in `Paddings`: none, or the last one repeated

  float Left = 0, Right = 0, Top = 0, Bottom = 0;
  std::vector<float> Paddings;
  RepeatType Repeat = RepeatType::EndValue;

  float Gap(size_t item) const {
    if (item < Paddings.size()) return Paddings[item];
    return Paddings.empty() || Repeat == RepeatType::None ? 0 : Paddings.back();
  }
};

/// Arranges elements in rows, columns and grids. x grows to the right; y is 0 at the top edge and negative below. For
/// each function there is one whose name ends in Coords, which returns the positions and moves nothing.
class LayoutUtility {
 public:
  using Items = std::vector<BaseUIComponent*>;
  using Coords = std::vector<Vec2>;
  using Padding = YRLayoutPadding;

  // Rows, aligned to the top, middle or bottom. With other alignments nothing is moved. Height 0 stands for that of the
  // highest item.
  static void Horizontal(const Items& items, YRAlignment align, const Padding& padding = {}, float height = 0);
  static Coords HorizontalCoords(const Items& items, YRAlignment align, const Padding& padding = {}, float height = 0);
  static void HorizontalTop(const Items& items, const Padding& padding);  // skips inactive items
  static Coords HorizontalTopCoords(const Items& items, const Padding& padding);
  static Coords HorizontalMiddleCoords(const Items& items, float height, const Padding& padding);
  static Coords HorizontalBottomCoords(const Items& items, float height, const Padding& padding);
  // Rows from right to left.
  static void ReverseHorizontal(const Items& items, float width, YRAlignment align, const Padding& padding = {},
                                float height = 0);
  static Coords ReverseHorizontalCoords(const Items& items, float width, YRAlignment align, const Padding& padding = {},
                                        float height = 0);
  // Rows that are centred in `width`.
  static void HorizontalTopCenter(const Items& items, float width, const Padding& padding = {});
  static void HorizontalMiddleCenter(const Items& items, float width, float height, const Padding& padding = {});
  static Coords HorizontalMiddleCenterCoords(const Items& items, float width, float height,
                                             const Padding& padding = {});
  static void HorizontalBottomCenter(const Items& items, float width, float height, const Padding& padding = {});

  // Columns, aligned to the left, center or right.
  static void Vertical(const Items& items, YRAlignment align, const Padding& padding = {}, float width = 0);
  static Coords VerticalCoords(const Items& items, YRAlignment align, const Padding& padding = {}, float width = 0);
  // Columns from bottom to top.
  static void ReverseVertical(const Items& items, float height, YRAlignment align, const Padding& padding = {},
                              float width = 0);
  static Coords ReverseVerticalCoords(const Items& items, float height, YRAlignment align, const Padding& padding = {},
                                      float width = 0);
  static void VerticalMiddleCenter(const Items& items, float width, float height, const Padding& padding = {});
  static Coords VerticalMiddleCenterCoords(const Items& items, float width, float height, const Padding& padding = {});

  /// Fills the grid row by row. With 0 columns all items are in one row.
  static void Grid(const Items& items, float itemWidth, float itemHeight, int columns, const Padding& padding,
                   const Padding& itemPadding);
  static Coords GridCoords(size_t count, float itemWidth, float itemHeight, int columns, const Padding& padding,
                           const Padding& itemPadding);

  static void AlignLeft(BaseUIComponent& item, float padding) { item.SetPosition(padding, item.Y()); }
  static void AlignCenter(BaseUIComponent& item, float width) {
    item.SetPosition((width - item.Width()) / 2, item.Y());
  }
  static void AlignRight(BaseUIComponent& item, float width, float padding) {
    item.SetPosition(width - item.Width() - padding, item.Y());
  }
  static void AlignTop(BaseUIComponent& item, float padding) { item.SetPosition(item.X(), padding); }
  static void AlignMiddle(BaseUIComponent& item, float height) {
    item.SetPosition(item.X(), -(height - item.Height()) / 2);
  }
  static void AlignBottom(BaseUIComponent& item, float height, float padding) {
    item.SetPosition(item.X(), item.Height() - height + padding);
  }

  static float GetMaxWidth(const Items& items);
  static float GetMaxHeight(const Items& items);
};

struct LayerUtility {
  /// Sets the layer of all nodes below this one, but not its own.
  static void SetLayerToChildren(Node& node, int layer);
};

}  // namespace Halvo
