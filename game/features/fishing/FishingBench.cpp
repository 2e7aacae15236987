// Measures the frame time of a whole catch, and the memory that remains after visits to several fishing spots.
#include "engine/base/Random.h"
#include "engine/data/CompressedPicture.h"
#include "engine/data/KeyValueStore.h"
#include "game/features/fishing/FishingCelebration.h"
#include "game/features/fishing/FishingView.h"
#include "game/features/fishing/rod/TestAngler.h"
#include "game/protocol/commands/Area.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr const char* FISH = R"({"code":"fish_koi","type":"fish","name":"にしきごい","rarity":"highRare","size":50)";
const std::string SIGNS =
    std::string("[") + FISH + R"(,"hash":"a"},)" + FISH + R"(,"hash":"b"},)" + FISH + R"(,"hash":"c"}])";

class Shore {
 public:
  Shore() {
    KeyValueStore::Open(std::filesystem::temp_directory_path() / "fishing-bench.json");
    Random::Seed(3);
    ITextureLoader::CreateForView = {};  // there is no content host
    _stage.RootNode.FindAllInSubtree<MainPresenterMock>().front()->SetSelfAvatarData(_angler.Player, true);
    _stage.Answers["fishing.fish.nibble"] = R"({"bait":{"current":9}})";
    _stage.Answers["fishing.catch.success"] = std::string(R"({"list":[)") + FISH + R"(}],"signs":)" + SIGNS + "}";
    _stage.Answers["fishing.catch.failure"] = R"({"signs":)" + SIGNS + "}";
    _stage.Open();
  }

  /// Opens a spot and runs frames until the player can fish.
  void GoTo(int spot) {
    const std::string name = "fishing_" + std::to_string(spot);
    _stage.Call(
        "OpenScene",
        ReadResponse<AreaEnterData>(*Json::Parse(
            R"({"area":{"_id":")" + name +
            R"(","type":"fishing","fish":{"size":{"min":2,"max":90}},"skel":{"background":")" + name +
            R"(_background","overBackground":")" + name + R"(_over","overAvatar":")" + name +
            R"(_front","buoy":"fishing_buoy","sign":"fishing_sign"}},"fishing":{"bait":{"current":9},"signs":)" +
            SIGNS + "}}")));
    const auto isThere = [] { return World::FindNode("closeButton") && !World::FindNode("mistRect"); };
    while (isThere()) BenchmarkScene::RunFrames(1);
    for (int i = 0; !isThere(); ++i) {
      if (i == 20000) throw std::runtime_error("there is no way to the water");
      BenchmarkScene::RunFrames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // files load in the background
    }
    BenchmarkScene::RunFrames(60);
  }

  void Catch(const std::function<void()>& frame) {
    FishingView& view = *World::FindComponent<FishingView>();
    const auto until = [&](FishingProcess process) {
      while (view.Process() != process) frame();
    };
    view.OnPointerClick({-150, 0});
    until(FishingProcess::BITE);
    view.OnPointerClick({-150, 0});
    until(FishingProcess::WIN);
    for (int i = 0; i < 40; ++i) frame();
    World::FindComponent<FishingCelebration>()->Continue();
    until(FishingProcess::WALKING);
    for (int i = 0; i < 60; ++i) frame();
  }

 private:
  BenchmarkScene _stage{"Fishing"};
  TestAngler _angler;
};

const Bench::Row STALL("catch-stall", 2, [] {
  Shore shore;
  shore.GoTo(1);
  shore.Catch([] { Bench::DrawFrame(); });
  return Bench::MeasureLongestFrame([&](auto& frame) { shore.Catch(frame); }, 5);
});

// Measured without drawing, since the graphics driver's memory varies.
const Bench::Row MEMORY("fishing-memory", 1.05, [] {
  const auto used = [] {
    CompressedPicture::Trim();
    return Bench::Memory();
  };
  Shore shore;
  Window::Close();
  CompressedPicture::Trim();  // remove what earlier measures have left
  shore.GoTo(1);
  Bench::Result result;
  result.reference = used();
  for (const int spot : {2, 3, 1}) shore.GoTo(spot);
  result.ours = used();
  return result;
});

}  // namespace
}  // namespace Halvo
