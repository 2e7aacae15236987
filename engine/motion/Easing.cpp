#include "engine/motion/Easing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Engine {
namespace {

constexpr float PI = std::numbers::pi_v<float>;

// Functions for easing in. Easing out is the same in reverse.

template <int N> float Power(float p) { return p * Power<N - 1>(p); }
template <> float Power<1>(float p) { return p; }
float Sine(float p) { return 1 - std::cos(p * PI / 2); }
float Expo(float p) { return p == 0 ? 0 : std::exp2(10 * (p - 1)); }
float Circ(float p) { return 1 - std::sqrt(1 - p * p); }
template <int PERIOD> float ElasticSwing(float p) {  // period in hundredths
  constexpr float LENGTH = PERIOD / 100.f;
  return p == 0 || p == 1 ? p : -std::exp2(10 * (p - 1)) * std::sin((p - 1 - LENGTH / 4) * 2 * PI / LENGTH);
}
constexpr float BACK = 1.70158f;
float Elastic(float p) { return ElasticSwing<30>(p); }
float Back(float p) { return p * p * ((BACK + 1) * p - BACK); }
float WideBack(float p) { return p * p * ((BACK * 1.525f + 1) * p - BACK * 1.525f); }
float Bounce(float p) {
  const float q = (1 - p) * 2.75f;  // reversed in time, this is a fall with three bounces
  const auto arc = [q](float middle, float top) { return top - (q - middle) * (q - middle); };
  return q < 1 ? arc(0, 1) : q < 2 ? arc(1.5f, 0.25f) : q < 2.5f ? arc(2.25f, 0.0625f) : arc(2.625f, 0.015625f);
}

constexpr float (*FAMILIES[])(float) = {Sine, Power<2>, Power<3>, Power<4>, Power<5>,
                                        Expo, Circ,     Elastic,  Back,     Bounce};

/// Returns the progress for `direction` 0: in, 1: out, 2: in and out.
float Shape(float (*family)(float), int direction, float p) {
  if (direction == 0) return family(p);
  if (direction == 1) return 1 - family(1 - p);
  if (family == Elastic) family = ElasticSwing<45>;  // in and out together need a larger swing to be noticed
  if (family == Back) family = WideBack;
  return p < 0.5f ? family(2 * p) / 2 : 1 - family(2 - 2 * p) / 2;
}

/// Alternates between 0 and 1: two and a half cycles.
float Blink(float p) { return std::abs(p * 5 - 2 * std::round(p * 2.5f)); }

}  // namespace

float At(Ease ease, float part) {
  const float p = std::clamp(part, 0.f, 1.f);
  if (ease == Ease::Default) return p * (2 - p);  // the same as OutQuad
  if (ease == Ease::Linear) return p;
  if (ease == Ease::Flash) return Blink(p);
  if (ease > Ease::Flash) return Blink(Shape(Power<2>, int(ease) - int(Ease::InFlash), p));
  const int shape = int(ease) - int(Ease::InSine);
  return Shape(FAMILIES[shape / 3], shape % 3, p);
}

Easing::Easing(int number) {
  if (number > 0 && number <= int(Ease::InOutFlash)) _ease = Ease(number);
}

}  // namespace Engine
