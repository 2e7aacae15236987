#pragma once
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

struct TextUtility {
  /// By the size that the text wants. Gives the place.
  static Vec2 CenteringTextByTextPreferred(const BaseUIComponent& container, YRText& text, float addedWidth = 0,
                                           bool withHeight = false, float addedHeight = 0) {
    const float x = (container.Width() - text.TextPreferredWidth() + addedWidth) / 2,
                y = withHeight ? -(container.Height() - text.TextPreferredHeight() + addedHeight) / 2 : 0;
    text.SetPosition(x, y);
    return {x, y};
  }
};

/// Writes over elements how large they are and where they lie, for who looks for faults.
class DebugUtility {
 public:
  static void DrawSizeRectangle(BaseUIComponent& component, uint32_t color, float alpha, int fontSize,
                                uint32_t fontColor);
  /// For all below it too, hidden ones included.
  static void DrawSizeRectangleChildren(BaseUIComponent& component, bool isChildrenOnly, uint32_t color, float alpha,
                                        int fontSize, uint32_t fontColor);
};

}  // namespace Halvo
