#pragma once
#include <concepts>

#include "engine/base/Time.h"

namespace TobuKit {

namespace Numeric {
/// By Euclid's rule with its signs: Gcd(4, -6) is -2.
template <std::integral T> constexpr T Gcd(T m, T n) {
  while (n != 0) {
    const T rest = std::signed_integral<T> && n == T(-1) ? 0 : m % n;  // the lowest number has no quotient by -1
    m = n;
    n = rest;
  }
  return m;
}
}  // namespace Numeric

/// Random numbers around a middle. The spread is 0.7 times Sigma: that is how far retries have always been apart.
class NormalDistribution {
 public:
  double Mu, Sigma;

  NormalDistribution(double sigma, double mu) : Mu(mu), Sigma(sigma) {}
  /// Over the places of so many items.
  static NormalDistribution From(size_t count) { return {double(count) / 6, double(count) * 0.5 - 1}; }

  double Sample() const;
  /// Halves to even.
  int SampleInt() const;
  /// Between the two, most likely in the middle. How wide it spreads depends on the middle alone.
  static double Random(double min, double max);
};

namespace UnixTimestamp {
Engine::DateTime FromMilliseconds(double milliseconds);
inline Engine::DateTime FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
double ToMilliseconds(Engine::DateTime time);
inline double ToSeconds(Engine::DateTime time) { return ToMilliseconds(time) / 1000; }
}  // namespace UnixTimestamp

}  // namespace TobuKit
