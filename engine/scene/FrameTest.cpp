// Tests of the order within a frame, and of objects that are created and destroyed during it.
#include <gtest/gtest.h>

#include "engine/async/Lifecycle.h"
#include "engine/scene/World.h"

using namespace Engine;

static std::string trace;
static void Note(std::string_view what) { trace += (trace.empty() ? "" : " ") + std::string(what); }

struct Recorder : Component {
  std::string name;
  void OnStart() override { Note(name + "start"); }
  void OnFixedStep(float) override { Note(name + "fixed"); }
  void OnUpdate(float) override { Note(name + "update"); }
  void OnLateUpdate(float) override { Note(name + "late"); }
  void OnDestroy() override { Note(name + "destroy"); }
};

static Recorder& Make(std::string name, int order = 0) {
  auto& component = Node::Create(name).Add<Recorder>();
  component.HookOrder = order;
  component.name = std::move(name);
  return component;
}

TEST(Frame, RunsItsPhasesInOrder) {
  World::Close();
  World::AddFrameFunction(Stage::Input, [] { Note("input"); });
  World::AddFrameFunction(Stage::Tweens, [] { Note("tweens"); });
  World::AddFrameFunction(Stage::Animation, [] { Note("animation"); });
  World::AddFrameFunction(Stage::Layout, [] { Note("layout"); });
  World::AddFrameFunction(Stage::Draw, [] { Note("draw"); });

  auto& recorder = Make("");
  World::Post([] { Note("posted"); });
  After(World::GlobalOwner(), 0, [] { Note("timer"); });
  const auto flow = [](Phase phase, std::string_view what) -> Task<> {
    co_await NextFrame(1, phase);
    Note(what);
  };
  Start(World::GlobalOwner(), flow(Phase::EndOfFrame, "end"));
  Start(World::GlobalOwner(), flow(Phase::LateUpdate, "lateflow"));
  Start(World::GlobalOwner(), flow(Phase::Tasks, "task"));
  recorder.Host().Destroyed.Subscribe(World::GlobalOwner(), [] { Note("destroyed"); });
  After(World::GlobalOwner(), 0.05, [&] { recorder.Host().Destroy(); });

  trace.clear();
  World::Step(0.025);
  EXPECT_EQ(trace, "input posted start fixed update timer task tweens animation late lateflow layout draw end");
  trace.clear();
  World::Step(0.025);
  // The timer destroys the component, so its OnLateUpdate doesn't run.
  EXPECT_EQ(trace, "input fixed update tweens animation layout draw destroy destroyed");
}

TEST(Frame, RunsHooksByOrderThenCreation) {
  auto& second = Make("b");
  auto& third = Make("c", 1);
  auto& first = Make("a", -1);
  trace.clear();
  World::Step(0.001);
  EXPECT_TRUE(trace.find("astart bstart cstart aupdate bupdate cupdate") != trace.npos) << trace;
  for (auto* one : {&first, &second, &third}) one->Host().DestroyNow();
}

/// Component whose update creates a node, destroys another node and itself, and throws.
struct Disturber : Component {
  WeakRef<Recorder> other;
  void OnUpdate(float) override {
    Make("new");
    other->Host().Destroy();
    Destroy();
    throw std::runtime_error("thrown by a test");
  }
};

TEST(Frame, TheGameClockStopsWhileHiddenIfAskedTo) {
  World::Pause(true);
  const double before = World::Now();
  {
    const PauseWhileHidden film;
    World::Step(0.05);
    EXPECT_EQ(World::Now(), before);
  }
  World::Step(0.05);
  EXPECT_GT(World::Now(), before);
  World::Pause(false);
}

TEST(Frame, HooksMayCreateDestroyAndThrow) {
  auto& disturber = Node::Create("meddler").Add<Disturber>();
  disturber.other = Make("old");
  Make("other");
  trace.clear();
  World::Step(0.001);
  EXPECT_TRUE(trace.find("otherupdate") != trace.npos && trace.find("oldupdate") == trace.npos) << trace;
  EXPECT_TRUE(trace.find("newstart") != trace.npos && trace.find("newupdate") == trace.npos) << trace;
  trace.clear();
  World::Step(0.001);
  EXPECT_TRUE(trace.find("newupdate") != trace.npos) << trace;
  World::Close();
}
