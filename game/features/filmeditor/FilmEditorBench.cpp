// Measures scrolling through a film of 200 frames with four speaking characters each.
#include "game/features/filmeditor/CinemaCreator.h"
#include "game/ui/toolkit/BenchmarkScene.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

std::shared_ptr<ScenarioGambitData> LongFilm() {
  auto film = std::make_shared<ScenarioGambitData>();
  for (int i = 0; i < 200; ++i) {
    auto& scene = film->Scenes.emplace_back();
    for (const char* const character : {"npc_mary", "npc_nasark", "npc_merle", "npc_rodera"}) {
      scene.push_back(std::make_shared<ScenarioGambitSceneData>());
      scene.back()->Behavior = "talk";
      scene.back()->Code = character;
      scene.back()->Message = "かぶが " + std::to_string(i) + "こ ころがった";
    }
  }
  return film;
}

const Bench::Row EDITOR("editor-stall", 2, [] {
  BenchmarkScene stage("FilmEditor");
  stage.Open();
  stage.Call("Open");
  auto& editor = *World::FindComponent<CinemaCreator>();
  editor.UpdateTimeline(LongFilm(), true);
  BenchmarkScene::RunFrames(30);
  auto& strip = *editor.Host().Find("timelinePane/scroll")->Get<YRScroll>();
  return Bench::MeasureLongestFrame([&](auto& frame) {
    constexpr int FRAMES = 60;
    for (int i = 1; i <= 2 * FRAMES; ++i) {
      strip.SetScrollPosition({1 - std::abs(1 - float(i) / FRAMES), 1});
      frame();
    }
  });
});

}  // namespace
}  // namespace Halvo
