#pragma once
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Scroll view whose bars and background can be coloured.
class VeskScrollBehaviour final : public YRScroll {
 public:
  VeskScrollBehaviour& SetScrollBarColor(uint32_t barColor, uint32_t handleColor, float barAlpha = 1,
                                         float handleAlpha = 1) {
    return SetScrollBarColor(Colour::Rgb(barColor, barAlpha), Colour::Rgb(handleColor, handleAlpha));
  }
  VeskScrollBehaviour& SetScrollBarColor(Colour bar, Colour handle);
  VeskScrollBehaviour& SetBackgroundColor(uint32_t color, float alpha = 1) {
    return SetBackgroundColor(Colour::Rgb(color, alpha));
  }
  VeskScrollBehaviour& SetBackgroundColor(Colour color) { return _background->Tint = color, *this; }

  void Describe(auto& field) {
    YRScroll::Describe(field);
    FIELDS(field, _background);
  }

 private:
  WeakRef<Image> _background;
};

}  // namespace Halvo
