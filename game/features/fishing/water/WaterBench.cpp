// Measures a physics step with far more fish than any spot has.
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/data/KeyValueStore.h"
#include "engine/device/LocalDevice.h"
#include "engine/render/Render.h"
#include "engine/ui/Ui.h"
#include "game/features/fishing/water/Headings.h"
#include "game/features/fishing/water/TestPond.h"
#include "game/framework/ViewConfiguration.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int FISH = 50;
constexpr float STEP = 0.02f;

class Stage {
 public:
  Stage() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    KeyValueStore::Open(_folder + "/preferences.json");
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Random::Seed(1);
    ViewConfiguration::CanvasSize = {20000, 20000};
    Water = std::make_unique<TestPond>();
    Water->Manager.SetSwimLine(5000);
    std::string names;
    for (int i = 0; i < FISH; ++i) names += char('0' + i);
    Water->Manager.UpdateFishSignsData(TestPond::SignsOf(names));
    Water->Manager.PreparationFish();
    int i = 0;
    for (auto* fish : Water->Fish()) {  // places the fish far from each other and from the edges
      fish->FishBody().Host().SetPosition({500.f * float(i % 10), 500.f * float(i / 10)});
      fish->StartSwim(0);
      ++i;
    }
  }
  ~Stage() {
    World::Close();
    ViewConfiguration::CanvasSize = ViewConfiguration::BaseReferenceResolution;
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  void Move() { Water->Manager.OnFixedStep(STEP); }

  std::unique_ptr<TestPond> Water;

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("water" + std::to_string(getpid()));
};

/// Reference: the same calculation with plain numbers.
struct Plain {
  Vec2 Place;
  float Heading, Mass;
  double Size;
  float Newton = 0;
};

void Move(std::vector<Plain>& all) {
  constexpr float APART = 35;
  for (Plain& one : all) {
    const auto isInTheWay = [&](const Plain& other) {
      const Vec2 offset = other.Place - one.Place;
      return offset.x * offset.x + offset.y * offset.y < APART * APART && &other != &one && one.Size <= other.Size;
    };
    one.Newton -= one.Newton / (STEP * 5000);
    if (std::ranges::any_of(all, isInTheWay)) one.Newton = 40;
    one.Heading += 0.1f;
    one.Place += Headings::ToVector(one.Heading) * (one.Newton / one.Mass * STEP);
  }
}

/// Measures steps in which all fish slow down. These are the most expensive, since each fish then checks the distance
/// to all others.
const Bench::Row TIME("fishing-step", 2, [] {
  constexpr double ALL_ARE_SLOW = 5;
  Stage stage;
  for (double time = 0; time < ALL_ARE_SLOW; time += STEP) World::Step(STEP);
  std::vector<Plain> plain;
  for (auto* fish : stage.Water->Fish()) {
    if (fish->IsMoveForward() || !fish->SwimsFreely()) throw std::logic_error("one doesn't slow down");
    plain.push_back({fish->GetFishCanvasPosition(), fish->FishBody().Host().Rotation(), 1.5f, fish->SignData()->Size});
  }
  return Bench::Compare([&] { stage.Move(); }, [&] { Move(plain); });
});

/// Measures the allocations of steps in which all fish swim at full speed and start no new motion.
const Bench::Row MEMORY("fishing-allocations", 0, [] {
  Stage stage;
  for (int i = 0; i < 60; ++i) stage.Move();
  return Bench::Result{double(Bench::Allocations([&] {
                         for (int i = 0; i < 60; ++i) stage.Move();
                       })),
                       0};
});

}  // namespace
}  // namespace Halvo
