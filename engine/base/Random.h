#pragma once
#include <cstdint>

namespace Engine::Random {

/// Returns a uniformly distributed number from `first` to `last`, both included.
int64_t Between(int64_t first, int64_t last);
/// Returns a number of at least 0 and less than 1.
float Fraction();
/// Makes this thread's random numbers repeatable, for tests.
void Seed(uint64_t seed);

}  // namespace Engine::Random
