// Measures a group of 100 players whose standings are refreshed repeatedly, with portraits from a local host.
#include <thread>

#include "engine/data/KeyValueStore.h"
#include "game/features/quest/ranking/RankingWindow.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "game/ui/toolkit/TestContentHost.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

class Group {
 public:
  Group() {
    KeyValueStore::Open(_folder + "/preferences.json");
    ITextureLoader::CreateForView = [this] {
      auto loader = std::make_unique<CountingTextureLoader>(_makeReal());
      _loaders.push_back(*loader);
      return loader;
    };
    Answer();
    _stage.Open();
    auto information = std::make_shared<InformationGetData>();
    ReadJson(*Json::Parse(R"({"event":{"eventId":"fair","status":"start","ranking":{"state":"running"},"list":[{}]}})"),
             *information);
    _stage.Call("OnRequestInformationGet", information);
    _stage.Call("OpenRankingPanel");
    Play(60);
    Fill([] { BenchmarkScene::RunFrames(1); });
    Play(90);
  }
  ~Group() {
    ITextureLoader::CreateForView = _makeReal;
    Files::Remove(_folder);
  }

  /// Refreshes the standings, as when the player touches the tab after a change.
  void Fill(const std::function<void()>& frame) {
    Answer();
    _stage.Call("EnableUpdateRanking");
    World::FindComponent<RankingWindow>()->OnSelectTab(RankingWindow::GROUP);
    for (int i = 0; i < 10; ++i) frame();
  }
  /// Runs frames with pauses, so that pictures can load.
  static void Play(int frames) {
    for (int i = 0; i < frames; ++i) {
      BenchmarkScene::RunFrames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  double Alive() const {
    double pixels = 0;
    for (auto& loader : _loaders) pixels += loader ? loader->PixelsInMemory() : 0;
    return pixels;
  }

 private:
  /// Shifts all ranks by one. The player's own entry has an empty code.
  void Answer() {
    std::string ranks;
    for (int i = 0; i < 100; ++i) {
      const int player = (i + _turn) % 100;
      ranks +=
          (i ? "," : "") + std::string(R"({"userCode":")") + (i == 50 ? "" : "player" + std::to_string(player)) +
          R"(","rank":)" + std::to_string(i + 1) + R"(,"point":)" + std::to_string(9000 - i * 10 + _turn) +
          R"(,"rewards":[{"type":"item","code":"instant_heal_10","value":2},{"type":"item","code":"instant_luck_1","value":1}]})";
    }
    ++_turn;
    _stage.Answers["ranking.get"] = R"({"state":"running","groupState":"running","ranking":[)" + ranks + "]}";
  }

  const std::string _folder = std::filesystem::temp_directory_path() / ("ranking" + std::to_string(getpid()));
  const std::function<std::unique_ptr<ITextureLoader>()> _makeReal = ITextureLoader::CreateForView;
  std::vector<WeakRef<CountingTextureLoader>> _loaders;
  BenchmarkScene _stage{"Quest"};
  TestContentHost _host;
  int _turn = 0;
};

const Bench::Row STALL("ranking-stall", 2, [] {
  Group group;
  return Bench::MeasureLongestFrame([&](auto& frame) { group.Fill(frame); });
});

const Bench::Row MEMORY("ranking-memory", 1.05, [] {
  Group group;
  Bench::Result alive;
  for (int i = 2; i <= 20; ++i) {
    group.Fill([] { BenchmarkScene::RunFrames(1); });
    Group::Play(90);
    if (i == 2) alive.reference = group.Alive();
  }
  alive.ours = group.Alive();
  return alive;
});

}  // namespace
}  // namespace Halvo
