#include "engine/base/Random.h"

#include <random>

namespace Engine::Random {

static std::mt19937_64& Source() {
  thread_local std::mt19937_64 source{std::random_device()()};
  return source;
}

int64_t Between(int64_t first, int64_t last) { return std::uniform_int_distribution<int64_t>(first, last)(Source()); }
float Fraction() { return float(Source()() >> 40) * 0x1p-24f; }
void Seed(uint64_t seed) { Source().seed(seed); }

}  // namespace Engine::Random
