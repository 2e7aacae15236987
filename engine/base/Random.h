#pragma once
#include <cstdint>

namespace Engine::Random {

/// Every number from the first to the last is as likely as the others.
int64_t Between(int64_t first, int64_t last);
/// From 0 up to, but not, 1.
float Fraction();
/// For tests: the same seed gives the same numbers, on this thread.
void Seed(uint64_t seed);

}  // namespace Engine::Random
