// What a step of the water costs with far more fish than any spot has.
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/data/Store.h"
#include "engine/device/LocalDevice.h"
#include "engine/render/Render.h"
#include "engine/ui/Ui.h"
#include "game/features/fishing/water/Headings.h"
#include "game/features/fishing/water/Pond.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int FISH = 50;
constexpr float STEP = 0.02f;

class Stage {
 public:
  Stage() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    Store::Open(_folder + "/preferences.json");
    Resources::SetRoot(std::getenv("TOBUVESK_ASSETS"));
    AddRender(Kinds::All());
    AddUi(Kinds::All());
    AddMotion(Kinds::All());
    Random::Seed(1);
    Water = std::make_unique<Pond>();
    std::string names;
    for (int i = 0; i < FISH; ++i) names += char('0' + i);
    Water->Manager.UpdateFishSignsData(Pond::SignsOf(names));
    Water->Manager.PreparationFish();
    int i = 0;
    for (auto* fish : Water->Fish()) {  // all in the water, and all on their way up
      Node& body = fish->FishBody().Host();
      body.SetPosition({-200 + 20.f * float(i % 10), -100 + 15.f * float(i / 10)});
      body.SetTurn(90);
      fish->StartSwim(0);
      ++i;
    }
  }
  ~Stage() {
    World::Close();
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  void Move() { Water->Manager.OnFixedStep(STEP); }

  std::unique_ptr<Pond> Water;

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("water" + std::to_string(getpid()));
};

/// The same sums on plain numbers.
struct Plain {
  Vec2 Place;
  float Heading, Newton, Mass;
  double Size;
  bool IsSlow;
};

void Move(std::vector<Plain>& all) {
  constexpr float APART = 35;
  for (Plain& one : all) {
    const auto isClose = [&](const Plain& other) {
      const Vec2 way = other.Place - one.Place;
      return &other != &one && way.x * way.x + way.y * way.y < APART * APART && one.Size <= other.Size;
    };
    if (one.IsSlow && std::ranges::any_of(all, isClose)) one.IsSlow = false;
    one.Newton += (40 - one.Newton) / (STEP * 1000);
    one.Heading += 0.1f;
    one.Place += Headings::Ahead(one.Heading) * (one.Newton / one.Mass * STEP);
  }
}

const Bench::Row TIME("fishing-step", [] {
  Stage stage;
  for (int i = 0; i < 1000; ++i) World::Step(STEP);
  std::vector<Plain> plain;
  for (auto* fish : stage.Water->Fish()) {
    plain.push_back({fish->GetFishCanvasPosition(), fish->FishBody().Host().Turn(), 0, 1.5f, fish->SignData()->Size,
                     !fish->IsMoveForward()});
  }
  return Bench::Compare(
      [&] {
        for (int i = 0; i < 100; ++i) stage.Move();
      },
      [&] {
        for (int i = 0; i < 100; ++i) Move(plain);
      });
});

/// They swim at full force: nobody begins anything new for at least two seconds.
const Bench::Row MEMORY("fishing-allocations", [] {
  Stage stage;
  for (int i = 0; i < 60; ++i) stage.Move();
  return Bench::Result{double(Bench::Allocations([&] {
                         for (int i = 0; i < 60; ++i) stage.Move();
                       })),
                       0};
});

}  // namespace
}  // namespace Halvo
