#pragma once
#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Colour with whole-number components from 0 to 255. Conversions truncate.
struct SimpleColor {
  int32_t R = 0, G = 0, B = 0, A = 0;

  constexpr SimpleColor() = default;
  constexpr SimpleColor(int32_t r, int32_t g, int32_t b, int32_t a) : R(r), G(g), B(b), A(a) {}
  constexpr explicit SimpleColor(Colour c)
      : SimpleColor(int32_t(c.r * 255), int32_t(c.g * 255), int32_t(c.b * 255), int32_t(c.a * 255)) {}
  bool operator==(const SimpleColor&) const = default;
};

class ColorUtility {
 public:
  // Both functions take 0xRRGGBB.
  static constexpr Colour UintToColor(uint32_t color, float alpha) { return Colour::Rgb(color, alpha); }
  static constexpr SimpleColor UintToSimpleColor(uint32_t color, float alpha) {
    return {int32_t(color >> 16 & 255), int32_t(color >> 8 & 255), int32_t(color & 255), int32_t(alpha * 255)};
  }
  /// Returns 0xAARRGGBB.
  static constexpr uint32_t ColorToUint(const SimpleColor& color) {
    return uint32_t(color.A) << 24 | uint32_t(color.R) << 16 | uint32_t(color.G) << 8 | uint32_t(color.B);
  }
};

}  // namespace Halvo
