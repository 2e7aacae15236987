// Measures the heap allocations of a burst of 150 icons over a garden. Everything has been loaded by an earlier burst.
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/DrawList.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/ui/Ui.h"
#include "game/ui/drops/DropBurst.h"
#include "game/ui/drops/DropItemManager.h"
#include "game/ui/effects/YREffectManager.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;
constexpr int THINGS = 800, FRAMES = 360;

class Stage {
 public:
  Stage() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    _camera = &Node::Create("eye", &_all).Add<Camera>();
    _camera->HalfHeight = 640;
    const auto picture = Resources::Get<Sprite>("garden/tomato-4");
    for (int i = 0; i < THINGS; ++i) {
      Node& thing = Node::Create("thing", &_all);
      thing.SetPosition({float(i % 40) * 50 - 1000, float(i / 40) * 50 - 500, 0});
      thing.Add<SpriteRenderer>().Image = picture;
    }
    Node& canvas = Node::Create("canvas", &_all);
    canvas.Add<Canvas>();
    _burst = &canvas.Add<DropBurst>();
    _burst->Canvas = canvas;
    DropItemManager::Instance().Initialize();
    auto& effects = YREffectManager::Instance();
    effects.Initialize();
    Start(effects, [&effects]() -> Task<> { co_await effects.Load(); });
    while (!effects.IsLoaded()) World::Step(FRAME);
  }
  ~Stage() {
    YREffectManager::Instance().Host().Destroy();
    DropItemManager::Instance().Host().Destroy();
    _all.Destroy();
    World::Step(FRAME);
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  void Fall() {
    for (const char* type : {"coin", "tesselCoin", "garden", "stamina"}) {
      const auto drop = std::make_shared<DropData>();
      drop->Type = type;
      drop->Value = type == std::string_view("coin") ? 39999 : 9999;
      _drops.push_back(drop);
    }
    _burst->ShowDropItem(_drops, 568, 200, 0, false);
    _drops.clear();
  }

  void Frame() {
    World::Step(FRAME);
    _painter.Clear();
    DrawList::Paint(*_camera, nullptr, Screen::Size(), _painter);
  }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("drops" + std::to_string(getpid()));
  Node& _all = Node::Create("stage");
  Camera* _camera;
  DropBurst* _burst;
  DropBurst::Drops _drops;
  Painter _painter;
};

const Bench::Row ALLOCATIONS("drops-allocations", 0, [] {
  constexpr int TURNS = 10;
  Stage stage;
  size_t min = SIZE_MAX;  // during the first bursts, sounds are still being loaded
  for (int turn = 0; turn < TURNS; ++turn) {
    stage.Fall();
    min = std::min(min, Bench::Allocations([&] {
                     for (int i = 0; i < FRAMES; ++i) stage.Frame();
                   }));
  }
  return Bench::Result{double(min), 0};
});

}  // namespace
}  // namespace Halvo
