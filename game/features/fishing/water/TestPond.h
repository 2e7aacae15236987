#pragma once
// For tests and benchmarks: water with fish, but without shore, rod and server.
#include <thread>

#include "engine/data/Bundle.h"
#include "engine/render/Sprite.h"
#include "engine/scene/World.h"
#include "game/features/fishing/water/FishingFishManager.h"

namespace Halvo {

/// Loads the skeletons that the build has made for the content host.
class HostSkelLoader final : public Owner, public ISkelLoader {
 public:
  Task<SkeletonRef> LoadSkel(std::string category, std::string key, bool) override {
    const std::string assets = std::getenv("TOBUVESK_ASSETS");
    const auto bundle = co_await Bundle::Open(assets + "/../host/asset/android/" + category + "/" + key + ".ab");
    if (!bundle) throw std::runtime_error("there is no " + key);
    const auto skel = co_await bundle->Get<SkeletonData>(key + "_SkeletonData");
    skel->Images = co_await bundle->Get<Atlas>(skel->AtlasName);
    co_return skel;
  }
  Task<SkeletonRef> GetSkel(std::string, std::string) override { co_return nullptr; }
};

/// Runs frames until `done` returns true, at most 30 seconds. Returns whether it did.
inline bool RunUntilLoaded(const auto& done) {
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  while (!done() && std::chrono::steady_clock::now() < deadline) {
    World::Step(0.03);
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  return done();
}

class TestPond {
 public:
  using Signs = FishingFishManager::Signs;

  TestPond() {
    YRSkel::SetContentLoader(_skels);
    Manager.AddFishAction = [this](BaseUIComponent& fish) { fish.AddTo(Water); };
    Manager.AddFishImageAction = [this](YRImage& image, bool) { image.AddTo(Air); };
    Manager.SetSwimLine(SHORE);
    Manager.UpdateAreaFishMinMax(10, 100);
    const TaskHandle loading = Start(Manager, Manager.LoadFishSkel("fishing_sign"));
    while (loading.Active()) {
      World::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // files load in the background
    }
  }

  /// Returns a sign for each letter, with fish of different sizes. The letter is the sign's hash.
  static Signs SignsOf(std::string_view names) {
    Signs signs;
    for (const char name : names) {
      auto& sign = *signs.emplace_back(std::make_shared<FishingSignData>());
      sign.Hash = name;
      sign.Type = "fish";
      sign.Rarity = signs.size() % 3 ? "normal" : "superRare";
      sign.Size = 10 + int(signs.size()) * 37 % 91;
    }
    return signs;
  }
  void Fill(const Signs& signs) {
    Manager.UpdateFishSignsData(signs);
    Manager.PreparationFish();
    Manager.StartSwimFish();
  }
  std::vector<FishingSwimFish*> Fish() const {
    auto fish = Water.Host().FindAllInSubtree<FishingSwimFish>();
    std::erase_if(fish, [](auto* one) { return one->IsDestroyed(); });
    return fish;
  }

  static constexpr float SHORE = 40;
  Node& Canvas = Node::Create("canvas");
  BaseUIComponent &Water = Layer("water"), &Air = Layer("air"), &Line = Layer("line");
  FishingFishManager& Manager = Water.Host().Add<FishingFishManager>();

 private:
  BaseUIComponent& Layer(const char* name) {
    auto& layer = Node::Create(name, &Canvas).Add<BaseUIComponent>();
    layer.SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f}).SetPivot({0.5f, 0.5f}).SetSize(0, 0);
    return layer;
  }
  HostSkelLoader _skels;
};

}  // namespace Halvo
