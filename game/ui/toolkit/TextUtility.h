#pragma once
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

struct TextUtility {
  /// Centres a text by its preferred size, and returns its position.
  static Vec2 CenteringTextByTextPreferred(const BaseUIComponent& container, YRText& text, float addedWidth = 0,
                                           bool withHeight = false, float addedHeight = 0) {
    const float x = (container.Width() - text.TextPreferredWidth() + addedWidth) / 2,
                y = withHeight ? -(container.Height() - text.TextPreferredHeight() + addedHeight) / 2 : 0;
    text.SetPosition(x, y);
    return {x, y};
  }
};

/// Draws the size and position of components over them, for debugging.
class DebugUtility {
 public:
  static void DrawSizeRectangle(BaseUIComponent& component, uint32_t color, float alpha, int fontSize,
                                uint32_t fontColor);
  /// Also draws all descendants, including hidden ones.
  static void DrawSizeRectangleChildren(BaseUIComponent& component, bool isChildrenOnly, uint32_t color, float alpha,
                                        int fontSize, uint32_t fontColor);
};

}  // namespace Halvo
