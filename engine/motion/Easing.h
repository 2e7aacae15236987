#pragma once
// How far a movement has come at each part of its time.
#include <array>
#include <memory>
#include <string_view>

#include "engine/data/Curve.h"

namespace Engine {

/// Data names these by their numbers. Flash blinks between start and end, faster or slower with time.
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

/// How far it has come at a part of the time, from 0 to 1.
float At(Ease ease, float part);

/// One of the eases, or a curve. It may leave 0 to 1 on its way, and a curve need not end at 1.
class Easing {
 public:
  Easing(Ease ease = Ease::Default) : _ease(ease) {}
  Easing(int number);  // what no ease has is the default
  Easing(Curve curve) : _curve(std::make_shared<const Curve>(std::move(curve))) {}

  float At(float part) const { return _curve ? _curve->At(part) : Engine::At(_ease, part); }

 private:
  Ease _ease = Ease::Default;
  std::shared_ptr<const Curve> _curve;
};

}  // namespace Engine
