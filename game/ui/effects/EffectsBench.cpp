// Measures the heap allocations of all effects when they play for the second time.
#include "engine/motion/Motion.h"
#include "engine/render/DrawList.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "game/ui/effects/EffectDefine.h"
#include "game/ui/effects/YREffectManager.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr float FRAME = 1 / 30.f;

/// Plays each effect until its first instance is reused.
void PlayAll(Camera& camera, Painter& painter) {
  for (const auto& info : EffectDefine::COMMON_EFFECT_LIST) {
    for (int turn = 0; turn < std::max(info.preload, 1); ++turn) {
      auto& effect = *YREffectManager::Instance().Play(info.effectType, "Default", 0, &camera.Host(), {}, true, {},
                                                       EffectCustomData(100, -50, 1));
      for (int i = 0; i < 100; ++i) {
        if (i == 50) effect.Stop(true);
        World::Step(FRAME);
        painter.Clear();
        DrawList::Paint(camera, nullptr, Screen::Size(), painter);
      }
    }
  }
}

const Bench::Row ALLOCATIONS("effect-allocations", 0, [] {
  RegisterRenderTypes(ComponentRegistry::Instance());
  RegisterMotionTypes(ComponentRegistry::Instance());
  auto& camera = Node::Create("eye").Add<Camera>();
  auto& manager = YREffectManager::Instance();
  manager.Initialize();
  Start(manager, [&manager]() -> Task<> { co_await manager.Load(); });
  while (!manager.IsLoaded()) World::Step(FRAME);
  if (!manager.GetPool(EffectType::CommonGlittersmall)) throw std::runtime_error("the assets have not been built");

  Painter painter;
  PlayAll(camera, painter);
  const size_t ours = Bench::Allocations([&] { PlayAll(camera, painter); });
  manager.Host().Destroy();
  camera.Host().Destroy();
  World::Step(FRAME);
  return Bench::Result{double(ours), 0};
});

}  // namespace
}  // namespace Halvo
