#pragma once
// Easing functions: how the progress of a motion depends on the time.
#include <array>
#include <memory>
#include <string_view>

#include "engine/data/Curve.h"

namespace Engine {

/// Data files contain these numbers. The Flash functions blink between start and end, at a speed that may change.
enum class Ease {
  Default,
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce,
  Flash,
  InFlash,
  OutFlash,
  InOutFlash,
};
constexpr auto EnumNames(Ease) {
  return std::to_array<std::string_view>(
      {"default",    "linear",       "inSine",     "outSine",   "inOutSine", "inQuad",     "outQuad",   "inOutQuad",
       "inCubic",    "outCubic",     "inOutCubic", "inQuart",   "outQuart",  "inOutQuart", "inQuint",   "outQuint",
       "inOutQuint", "inExpo",       "outExpo",    "inOutExpo", "inCirc",    "outCirc",    "inOutCirc", "inElastic",
       "outElastic", "inOutElastic", "inBack",     "outBack",   "inOutBack", "inBounce",   "outBounce", "inOutBounce",
       "flash",      "inFlash",      "outFlash",   "inOutFlash"});
}

/// Returns the progress at a fraction of the time, 0 to 1.
float At(Ease ease, float part);

/// An easing function or a curve. Its values may lie outside of 0 to 1, and a curve may end at any value.
class Easing {
 public:
  Easing(Ease ease = Ease::Default) : _ease(ease) {}
  Easing(int number);  // Ease::Default for numbers that no Ease has
  Easing(Curve curve) : _curve(std::make_shared<const Curve>(std::move(curve))) {}

  float At(float part) const { return _curve ? _curve->At(part) : Engine::At(_ease, part); }

 private:
  Ease _ease = Ease::Default;
  std::shared_ptr<const Curve> _curve;
};

}  // namespace Engine
