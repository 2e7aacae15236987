// Measures the longest frames of a gacha draw and of opening the details.
#include "engine/async/Background.h"
#include "game/features/gacha/GachaView.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

using Frame = std::function<void()>;

/// Loader that creates a new picture for each request, as large as those of the content host and prepared in the
/// background like them.
class Painter final : public Owner, public ITextureLoader {
 public:
  ~Painter() override { CancelOwned(); }
  Task<TextureRef> CreateLoadTask(std::string) override {
    constexpr int SIZE = 192;
    const auto make = co_await Background([] {
      return Texture::Prepare(Picture(SIZE, SIZE, {255, 200, 200, 255}), false);
    });
    co_return make();
  }
  bool ClearCacheFile(std::string_view) override { return false; }
};

std::string Items(int count) {
  static constexpr const char* RARITIES[]{"superRare", "highRare", "rare", "normal"};
  std::string items;
  for (int i = 0; i < count; ++i) {
    items += (i ? "," : "") + (R"({"code":"furniture_)" + std::to_string(i) + R"(","name":"はたかざり","rarity":")" +
                               RARITIES[i % 4] + R"(","single":{"normal":"0.33"},"double":{"normal":"0.66"}})");
  }
  return "[" + items + "]";
}

std::string Gacha(const std::string& code, int count) {
  return R"({"code":")" + code + R"(","gachaCode":")" + code + R"(","name":"ガチャの き","playedCount":1,
      "tesselCoin":{"balance":500},"payment":[{"times":1,"price":5},{"times":10,"price":45}],"items":)" +
         Items(count) + R"(,"nextItems":)" + Items(count) + "}";
}

/// Scene with two gachas of 300 items each.
class Tree : public BenchmarkScene {
 public:
  Tree() : BenchmarkScene("Gacha") {
    const auto loader = std::exchange(ITextureLoader::CreateForView, [] { return std::make_unique<Painter>(); });
    YREffectManager::Instance().Initialize();
    Start(RootNode, []() -> Task<> { co_await YREffectManager::Instance().Load(); });
    while (!YREffectManager::Instance().IsLoaded()) RunFrames(1);
    Answers["gacha.top"] =
        R"({"tesselCoin":{"balance":500},"list":[)" + Gacha("gacha_1", 300) + "," + Gacha("gacha_2", 300) + "]}";
    Answers["gacha.buy"] = Gacha("gacha_1", 10);
    Open();
    ITextureLoader::CreateForView = loader;
    Call("Open", "", false, "");
    RunFrames(90);
    View = World::FindComponent<GachaView>();
  }
  WeakRef<GachaView> View;
};

/// First draw of ten items after opening the scene, from the tap to the last item.
const Bench::Row STALL("gacha-stall", 2, [] {
  constexpr int TREES = 5;
  Bench::StallTurns draws;
  for (int i = 0; i < TREES; ++i) {
    Tree tree;
    draws.Add([&](const Frame& frame) {
      tree.View->ConfirmView().OnClickBuy(false, true);
      while (!tree.View->ConsecutiveResultView().BackButton().IsActive()) frame();
    });
  }
  return draws.Longest();
});

const Bench::Row DETAIL_STALL("gacha-detail-stall", 2, [] {
  constexpr int UNTIL_FILLED = 20;
  Tree tree;
  int gacha = 0;
  return Bench::MeasureLongestFrame([&](const Frame& frame) {
    tree.View->GachaListView().OnChangeGachaHandler(++gacha % 2);
    frame();
    tree.View->ShowDetail(true);
    for (int i = 0; i < UNTIL_FILLED; ++i) frame();
    tree.View->DetailView().Hide();
    frame();
  });
});

}  // namespace
}  // namespace Halvo
