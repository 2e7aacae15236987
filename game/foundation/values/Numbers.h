#pragma once
#include <concepts>

#include "engine/base/Time.h"

namespace TobuKit {

namespace Numeric {
/// Greatest common divisor by Euclid's algorithm, without normalising the sign: Gcd(4, -6) is -2.
template <std::integral T> constexpr T Gcd(T m, T n) {
  while (n != 0) {
    const T rest = std::signed_integral<T> && n == T(-1) ? 0 : m % n;  // avoids INT_MIN % -1, which is undefined
    m = n;
    n = rest;
  }
  return m;
}
}  // namespace Numeric

/// Normally distributed random numbers. The standard deviation is only about 0.7 times Sigma; ExponentialBackoff relies
/// on that spread.
class NormalDistribution {
 public:
  double Mu, Sigma;

  NormalDistribution(double sigma, double mu) : Mu(mu), Sigma(sigma) {}
  /// Distribution over the indices of `count` items.
  static NormalDistribution From(size_t count) { return {double(count) / 6, double(count) * 0.5 - 1}; }

  double Sample() const;
  /// Rounds halves to even.
  int SampleInt() const;
  /// Returns a random number between `min` and `max`, most likely near their mean. The spread depends on the mean, not
  /// on the distance of the limits.
  static double Random(double min, double max);
};

namespace UnixTimestamp {
Engine::DateTime FromMilliseconds(double milliseconds);
inline Engine::DateTime FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
double ToMilliseconds(Engine::DateTime time);
inline double ToSeconds(Engine::DateTime time) { return ToMilliseconds(time) / 1000; }
}  // namespace UnixTimestamp

}  // namespace TobuKit
