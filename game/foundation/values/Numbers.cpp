#include "game/foundation/values/Numbers.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace TobuKit {

namespace {

double Deviate() {
  const double distance = std::sqrt(-std::log(1 - double(Engine::Random::Fraction())));
  return distance * std::sin(2 * std::numbers::pi * Engine::Random::Fraction());
}

}  // namespace

double NormalDistribution::Sample() const { return Deviate() * Sigma + Mu; }

int NormalDistribution::SampleInt() const { return int(std::nearbyint(Sample())); }

double NormalDistribution::Random(double min, double max) {
  const double middle = (min + max) / 2;
  if (!(min < max)) return middle;
  for (;;) {
    const double value = middle + middle / 2 * Deviate();
    if (min <= value && value <= max) return value;
  }
}

Engine::DateTime UnixTimestamp::FromMilliseconds(double milliseconds) {
  constexpr double MAX = 1e15;  // keeps the conversion to an integer defined; DateTime clamps further
  return Engine::Time::FromMilliseconds(std::llround(std::clamp(milliseconds, -MAX, MAX)));
}

double UnixTimestamp::ToMilliseconds(Engine::DateTime time) {
  return std::chrono::duration<double, std::milli>(time.time_since_epoch()).count();
}

}  // namespace TobuKit
