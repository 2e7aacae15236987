// Tests of the packaged effects: how they are taken from their pools, and how they return.
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "game/core/CoreTest.h"
#include "game/ui/effects/EffectDefine.h"
#include "game/ui/effects/YREffectManager.h"
#include "tools/heap/Heap.h"

using namespace Halvo;

namespace {

struct EffectsTest : CoreTest {
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "the assets have not been built";
    Resources::SetRoot(assets);
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Manager().Initialize();
    // The effects haven't been loaded yet.
    EXPECT_FALSE(Manager().Play(EffectType::CommonEmpty, "BaseUI", 0, nullptr, {}));
    Start(World::GlobalOwner(), [] { return LoadAll(); });
    RunUntil([] { return Manager().IsLoaded(); });
  }
  static Task<> LoadAll() { EXPECT_TRUE(co_await Manager().Load()); }
  static YREffectManager& Manager() { return YREffectManager::Instance(); }
  static void Wait(double seconds) { RunFrames(int(std::ceil(seconds / FRAME)) + 1); }

  EffectBase& Put(EffectType type, std::optional<EffectCustomData> data = {}) {
    return *Manager().Play(type, "BaseUI", 3, &anchor, {1, 2}, {1, 1}, true, {}, data);
  }
  static bool IsIdle(EffectType type, const EffectBase& effect) { return Manager().GetPool(type)->Contains(effect); }

  Node& anchor = Node::Create("anchor", &Node::Create("garden"));
};

}  // namespace

TEST_F(EffectsTest, EffectsReturnToThePoolWhenDoneOrStopped) {
  anchor.Layer = 5;
  for (const auto& info : EffectDefine::COMMON_EFFECT_LIST) {
    SCOPED_TRACE(GetContentId(info.effectType));
    EffectBase& effect = Put(info.effectType, EffectCustomData(10, 5, 1));
    ASSERT_FALSE(dynamic_cast<CommonEmptyEffect*>(&effect));
    const auto particles = effect.Host().FindAllInSubtree<Particles>();
    ASSERT_FALSE(particles.empty());
    for (const auto* one : particles) {
      EXPECT_EQ(one->Host().Layer, 5);
      EXPECT_EQ(one->SortingLayer, "BaseUI");
      EXPECT_EQ(one->Order, 3);
    }
    auto* const loop = dynamic_cast<ParticleLoopEffect*>(&effect);
    EXPECT_EQ(bool(loop), std::ranges::any_of(particles, &Particles::Loops));
    RunFrames(2);
    EXPECT_FALSE(IsIdle(info.effectType, effect));
    if (loop) loop->ImmediatelyStop();
    else Wait(static_cast<ParticleEffect&>(effect).Duration());
    EXPECT_TRUE(IsIdle(info.effectType, effect));
    EXPECT_FALSE(effect.Host().Active());
  }
}

TEST_F(EffectsTest, DisabledUnknownAndExhaustedEffectsDoNotPlay) {
  const auto isEmpty = [this](EffectType type) {
    const EffectBase& effect = Put(type);
    return dynamic_cast<const CommonEmptyEffect*>(&effect) && IsIdle(EffectType::CommonEmpty, effect);
  };
  EXPECT_TRUE(isEmpty(EffectType::GachaItembubble));
  const EffectBase& first = Put(EffectType::CommonCrystalup);
  EXPECT_TRUE(isEmpty(EffectType::CommonCrystalup));  // the pool is limited to one instance
  Wait(3);
  EXPECT_EQ(&Put(EffectType::CommonCrystalup), &first);
  Manager().EffectEnable = false;
  EXPECT_TRUE(isEmpty(EffectType::CommonGlittersmall));
  Manager().EffectEnable = true;
  Manager().Remove(EffectType::CommonGlittersmall);
  EXPECT_TRUE(isEmpty(EffectType::CommonGlittersmall));
}

/// Once, effects with a limit didn't play any more after their instances had been destroyed with an area or to save
/// memory.
TEST_F(EffectsTest, DestroyedEffectsAreReplaced) {
  Put(EffectType::CommonCrystalup);
  anchor.Destroy();
  RunFrames(1);
  Node& other = Node::Create("other");
  const auto play = [&] { return Manager().Play(EffectType::CommonCrystalup, "Object", 0, &other, {}); };
  EXPECT_FALSE(dynamic_cast<CommonEmptyEffect*>(play()));
  Wait(3);
  Manager().Shrink();
  EXPECT_EQ(Manager().GetPool(EffectType::CommonCrystalup)->IdleCount(), 0);
  EXPECT_FALSE(dynamic_cast<CommonEmptyEffect*>(play()));
}

TEST_F(EffectsTest, ShrinkingHalvesThePoolDownToItsMinimum) {
  EffectPool& pool = *Manager().GetPool(EffectType::CommonGlittersmall);  // keeps at least 5 instances
  for (const auto& [waiting, left] : {std::pair{16, 8}, {10, 5}, {6, 5}}) {
    Start(World::GlobalOwner(), Manager().Preload(EffectType::CommonGlittersmall, waiting, 2));
    RunFrames(20);
    Manager().Shrink();
    EXPECT_EQ(pool.IdleCount(), left);
  }
}

TEST_F(EffectsTest, AStoppedLoopFadesOutInPlaceWhenItsAnchorIsHidden) {
  auto& effect = static_cast<ParticleLoopEffect&>(Put(EffectType::CommonRareglowloop));
  Wait(1);
  effect.Stop();
  anchor.SetActive(false);
  RunFrames(1);
  EXPECT_EQ(effect.Host().Parent(), anchor.Parent());
  EXPECT_FALSE(IsIdle(EffectType::CommonRareglowloop, effect));
  Wait(5);
  EXPECT_TRUE(IsIdle(EffectType::CommonRareglowloop, effect));
  effect.Stop();  // stopping twice has no effect
  EXPECT_EQ(Manager().GetPool(EffectType::CommonRareglowloop)->IdleCount(), 10);
}

TEST_F(EffectsTest, ARibbonFliesInAnArcToItsTarget) {
  EffectCustomData data(80, -50, 0.9f);
  data.HiY = 30;
  data.MotionSpPer = 1 / 3.f;
  EffectBase& effect = Put(EffectType::CommonDropribbon, data);
  const Node& flight = *effect.Host().Find("flight");
  RunFrames(11);  // playback begins in the next frame
  EXPECT_NEAR(flight.Position().y, 30, 2);
  Wait(0.7);
  EXPECT_NEAR(flight.Position().x, 80, 0.01);
  EXPECT_NEAR(flight.Position().y, -50, 0.01);
}

TEST_F(EffectsTest, TheLayoutCanFixColourAndOrder) {
  Node& node = Node::Create("one");
  auto& particles = node.Add<Particles>();
  particles.StartColour = Colour(0, 0, 1, 0.5f);
  node.Add<EffectParticleSystemApplyColor>();
  node.Add<EffectForceSortingOrder>().SetSortingOrder(7);
  auto& effect = node.Add<ParticleEffect>();
  effect.Initalize();
  effect.SetSortingOrder(3);
  EXPECT_EQ(particles.Order, 7);
  effect.SetColor(Colour(1, 0, 0, 1));
  EXPECT_EQ(particles.StartColour, Colour(1, 0, 0, 1));
  effect.SetColor({});
  EXPECT_EQ(particles.StartColour, Colour(0, 0, 1, 0.5f));
}

TEST_F(EffectsTest, RepeatedEffectsAllocateNothing) {
  const auto playAll = [this](bool everyInstance) {
    for (const auto& info : EffectDefine::COMMON_EFFECT_LIST) {
      for (int i = 0; everyInstance && i < info.preload; ++i) Put(info.effectType).Stop(true);
      EffectBase& effect = Put(info.effectType, EffectCustomData(10, 5, 1));
      RunFrames(30);
      effect.Stop(true);
      RunFrames(30);
    }
  };
  playAll(true);
  Wait(20);
  const size_t before = CountHeapAllocations();
  playAll(false);
  EXPECT_EQ(CountHeapAllocations() - before, 0u);
}
