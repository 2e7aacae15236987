// A group of 100 whose standings come again and again, with pictures from a host.
#include <thread>

#include "engine/data/KeyValueStore.h"
#include "game/features/quest/ranking/RankingWindow.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/PictureHost.h"
#include "game/ui/toolkit/SceneStage.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

class Group {
 public:
  Group() {
    KeyValueStore::Open(_folder + "/preferences.json");
    ITextureLoader::MakeForView = [this] {
      auto loader = std::make_unique<CountedPictures>(_makeReal());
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
    Fill([] { SceneStage::Play(1); });
    Play(90);
  }
  ~Group() {
    ITextureLoader::MakeForView = _makeReal;
    Files::Remove(_folder);
  }

  /// As a touch of the tab does when there is something new.
  void Fill(const std::function<void()>& frame) {
    Answer();
    _stage.Call("EnableUpdateRanking");
    World::First<RankingWindow>()->OnSelectTab(RankingWindow::GROUP);
    for (int i = 0; i < 10; ++i) frame();
  }
  /// With time for the pictures.
  static void Play(int frames) {
    for (int i = 0; i < frames; ++i) {
      SceneStage::Play(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  double Alive() const {
    double pixels = 0;
    for (auto& loader : _loaders) pixels += loader ? loader->Alive() : 0;
    return pixels;
  }

 private:
  /// The ranks change all the time. The one without a code is the player.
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
  const std::function<std::unique_ptr<ITextureLoader>()> _makeReal = ITextureLoader::MakeForView;
  std::vector<WeakRef<CountedPictures>> _loaders;
  SceneStage _stage{"Quest"};
  PictureHost _host;
  int _turn = 0;
};

const Bench::Row STALL("ranking-stall", [] {
  Group group;
  return Bench::MeasureLongestFrame([&](auto& frame) { group.Fill(frame); });
});

const Bench::Row MEMORY("ranking-memory", [] {
  Group group;
  Bench::Result alive;
  for (int i = 2; i <= 20; ++i) {
    group.Fill([] { SceneStage::Play(1); });
    Group::Play(90);
    if (i == 2) alive.reference = group.Alive();
  }
  alive.ours = group.Alive();
  return alive;
});

}  // namespace
}  // namespace Halvo
