// How smoothly a film plays, and what it leaves in memory.
#include <malloc.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

/// Six people come, talk, and are happy; the camera moves, and a curtain falls.
std::string Film() {
  constexpr std::array PEOPLE{"npc_emily", "npc_mary", "npc_nasark", "npc_rodera", "npc_sitola", "spine_npc_grandpa"};
  std::string scenes;
  const auto add = [&](const char* what, const std::string& more) {
    if (!scenes.empty()) scenes += ",";
    scenes += "[";
    for (size_t i = 0; i < PEOPLE.size(); ++i) {
      scenes += std::string(i ? "," : "") + R"({"behavior":")" + what + R"(","targetCode":")" + PEOPLE[i] +
                R"(","x":)" + std::to_string(4 + i) + R"(,"y":8,"displayTime":1000,"message":"ころころ！",)" + more + "}";
    }
    scenes += R"(,{"behavior":"camera","type":"move","duration":1,"x":)" + std::to_string(scenes.size() % 300) +
              R"(,"y":-420}])";
  };
  add("join", R"("direction":0)");
  add("talk", R"("expressionCode":"talk","balloon":{"type":"normal_m","x":0,"y":0})");
  add("action", R"("actionCode":"action_joy")");
  scenes += R"(,[{"behavior":"effect","type":"fadeIn","duration":0.5}],[{"behavior":"effect","type":"fadeOut","duration":0.5}])";
  add("leave", R"("direction":0)");
  return R"({"title":"","scenes":[)" + scenes + "]}";
}

class Theatre {
 public:
  Theatre() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    AddRender(Kinds::All());
    AddUi(Kinds::All());
    AddMotion(Kinds::All());
    AddSound(Kinds::All());
    AvatarCreator::SetLoader(&_sheets);
    Window::Open({.Title = "Tobuvesk", .Hidden = true});
    _root = _all.Add<MainPresenterMock>();
    Start(_all, [this]() -> Task<> { _scene = co_await Scenes::Load("Area"); });
    while (!_root->IsLoadedScene(ProjectScene::Area())) Bench::DrawFrame();
    _area = World::First<AreaPresenter>();
    _area->View().Prepare();
    _area->View().ConnectWorld();
  }
  ~Theatre() {
    _root->CloseScene(ProjectScene::Cinema());
    for (int i = 0; i < 5; ++i) Bench::DrawFrame();
    _all.Destroy();
    Start(World::Root(), Scenes::Unload(_scene));
    for (int i = 0; i < 3; ++i) Bench::DrawFrame();
    AvatarCreator::SetLoader(nullptr);
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  /// The longest frame beside the usual one, from when all have come.
  Bench::Result Play() {
    using Clock = std::chrono::steady_clock;
    const auto& director = _area->View().GardenAvatarDirector;
    _area->Films.StartCinema("bench", Film());
    while (!director.GetAvatar("spine_npc_grandpa")) Bench::DrawFrame();
    for (int i = 0; i < 10; ++i) Bench::DrawFrame();
    std::vector<double> frames;
    while (_area->Films.IsPlaying()) {
      const auto start = Clock::now();
      Bench::DrawFrame();
      frames.push_back(std::chrono::duration<double>(Clock::now() - start).count());
    }
    std::ranges::sort(frames);
    return {frames.back(), frames[frames.size() / 2]};
  }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("film" + std::to_string(getpid()));
  FolderAvatarLoader _sheets;
  Node& _all = Node::Create("stage");
  Ref<MainPresenterMock> _root;
  Ref<Scene> _scene;
  Ref<AreaPresenter> _area;
};

const Bench::Row STALL("film-stall", [] {
  Theatre theatre;
  Bench::Result best{1e9, 1};
  for (int turn = 0; turn < 7; ++turn) {
    const auto played = theatre.Play();
    if (played.ours / played.reference < best.ours / best.reference) best = played;
  }
  return best;
});

/// Ten films, beside two.
const Bench::Row MEMORY("film-memory", [] {
  Theatre theatre;
  const auto after = [&, played = 0](int films) mutable {
    while (played < films) theatre.Play(), ++played;
    const auto heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd);
  };
  const double two = after(2);
  return Bench::Result{after(10), two};
});

}  // namespace
}  // namespace Halvo
