// Measures what plants cost per frame while none of them reaches a new state.
#include "engine/scene/World.h"
#include "game/area/model/GrowthModel.h"
#include "game/core/services/VeskClock.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

/// Frame time with 784 plants, compared to a frame without any.
static const Bench::Row CLOCKS("growth-clocks", 1.5, [] {
  constexpr int PLANTS = 784;
  const auto frame = [] { World::Step(1e-6); };
  const double bare = Bench::Compare(frame, frame).ours;
  std::vector<std::unique_ptr<PlantModel>> plants;
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow()), day = 24 * 3600 * 1000;
  for (int i = 0; i < PLANTS; ++i) {
    plants.push_back(std::make_unique<PlantModel>(uint64_t(i)));
    plants.back()->SetTime({now, now + 9 * day, now + day + i * 60'000});
  }
  return Bench::Result{Bench::Compare(frame, frame).ours, bare};
});
