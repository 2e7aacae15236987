#include "engine/motion/Motion.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

struct MotionTest : testing::Test {
  Node& node = Node::Create("node");
  std::string trace;

  ~MotionTest() override { node.DestroyNow(); }
  Callback<void()> Note(const char* text) {
    return [this, text] { trace += text; };
  }
  float X() const { return node.Position().x; }
  static void Frames(int count, double dt = 0.05) {
    for (int i = 0; i < count; ++i) World::Step(dt);
  }
};

TEST(EasingTest, RunsFromStartToEnd) {
  for (int number = 0; number <= 35; ++number) {
    EXPECT_NEAR(Easing(number).At(0), 0, 1e-6) << number;
    EXPECT_NEAR(Easing(number).At(1), 1, 1e-6) << number;
  }
  struct {
    Ease ease;
    float quarter, half;
  } const cases[]{
      {Ease::Default, 0.4375f, 0.75f},
      {Ease::OutSine, 0.382683f, 0.707107f},
      {Ease::InQuad, 0.0625f, 0.25f},
      {Ease::InOutCubic, 0.0625f, 0.5f},
      {Ease::InExpo, 0.005524f, 0.03125f},
      {Ease::OutCirc, 0.661438f, 0.866025f},
      {Ease::InBack, -0.064137f, -0.087698f},
      {Ease::InOutBack, -0.099682f, 0.5f},
      {Ease::InOutElastic, 0.011969f, 0.5f},
      {Ease::OutBounce, 0.472656f, 0.765625f},
      {Ease::Flash, 0.75f, 0.5f},
  };
  for (auto& [ease, quarter, half] : cases) {
    EXPECT_NEAR(Easing(ease).At(0.25f), quarter, 1e-5) << int(ease);
    EXPECT_NEAR(Easing(ease).At(0.5f), half, 1e-5) << int(ease);
  }
  EXPECT_EQ(Easing(99).At(0.5f), 0.75f);
}

TEST_F(MotionTest, StartsAfterItsDelayFromTheCurrentValue) {
  Motion::MoveX(node, 20, 0.2f)
      .Delay(0.1f)
      .With(Ease::Linear)
      .OnStart([this] {
        trace += "s";
        node.SetPosition({10, 3});
      })
      .OnStep(Note("."))
      .OnEnd(Note("e"));
  Frames(1);
  EXPECT_EQ(trace, "");
  Frames(1);
  EXPECT_EQ(trace, "s.");
  node.SetPosition({X(), 4});
  Frames(2);
  EXPECT_FLOAT_EQ(X(), 15);
  Frames(5);
  EXPECT_EQ(trace, "s.....e");
  EXPECT_EQ(node.Position(), Vec3(20, 4));  // y is left unchanged
}

TEST_F(MotionTest, LengthZeroEndsInTheNextUpdate) {
  const Tween tween = Motion::Move(node, {5, 5}, 0).OnStart(Note("s")).OnStep(Note(".")).OnEnd(Note("e"));
  EXPECT_EQ(trace, "");
  EXPECT_TRUE(tween.Playing());
  Frames(1);
  EXPECT_EQ(trace, "s.e");
  EXPECT_EQ(X(), 5);
  EXPECT_FALSE(tween.Playing());
}

TEST_F(MotionTest, CancelSelectsChannelsAndKeepsValues) {
  Motion::Move(node, {10, 10}, 1).OnEnd(Note("xy"));
  Motion::MoveX(node, 10, 1).Delay(0.5f).OnEnd(Note("x"));
  Motion::Scale(node, {2, 2}, 0.1f).OnEnd(Note("scale"));
  Motion::Number(node, 0, 1, 0.1f, [](float) {}).OnEnd(Note(" number"));
  Motion::Sequence(node, {{Motion::Pause(0.1f)}, {Motion::MoveY(node, 5, 0.1f)}}).OnEnd(Note("sequence"));
  Motion::Cancel(node, Channel::Y);
  Frames(1);
  EXPECT_EQ(X(), 0);
  Motion::Cancel(node, Channel::X);
  Frames(40);
  EXPECT_EQ(trace, "scale number");
  EXPECT_EQ(X(), 0);

  Motion::Number(node, 0, 1, 0.1f, [](float) {}).OnEnd(Note(" never"));
  Motion::Cancel(node);
  Frames(5);
  EXPECT_EQ(trace, "scale number");
}

TEST_F(MotionTest, CompletesInsideTheCall) {
  Tween tween;
  tween = Motion::MoveX(node, 7, 1).Delay(1).OnStart(Note("s")).OnEnd([&] {
    trace += tween.Playing() ? "?" : "e";
    Motion::MoveX(node, 8, 0.1f).OnEnd(Note("next"));
  });
  Motion::Complete(node);
  EXPECT_EQ(trace, "se");
  EXPECT_EQ(X(), 7);
  tween.Complete();
  Frames(5);
  EXPECT_EQ(trace, "senext");

  Tween hasty = Motion::MoveX(node, 9, 1);
  hasty.OnStart([&] { hasty.Complete(); });
  Frames(1);
  EXPECT_EQ(X(), 9);

  Tween endless = Motion::MoveX(node, 20, 0.1f).Loops(0);
  Frames(4);
  endless.Complete();
  EXPECT_EQ(X(), 20);
}

TEST_F(MotionTest, LoopsAlternateOrRestart) {
  const auto places = [this](int loops, bool back) {
    node.SetPosition({});
    Motion::MoveX(node, 4, 0.2f).With(Ease::Linear).Loops(loops, back);
    std::vector<float> found;
    for (int i = 0; i < 12; ++i) {
      Frames(1);
      found.push_back(std::round(X() * 100) / 100);
    }
    return found;
  };
  EXPECT_THAT(places(2, true), ElementsAre(1, 2, 3, 4, 3, 2, 1, 0, 0, 0, 0, 0));
  EXPECT_THAT(places(2, false), ElementsAre(1, 2, 3, 4, 1, 2, 3, 4, 4, 4, 4, 4));
}

TEST_F(MotionTest, ACurveMayEndAtItsStart) {
  Motion::MoveX(node, 10, 0.2f).With(*Curve::Parse("0,0 0.5,1 1,0"));
  Frames(2);
  EXPECT_FLOAT_EQ(X(), 10);
  Frames(3);
  EXPECT_FLOAT_EQ(X(), 0);
}

TEST_F(MotionTest, EndsSilentlyWithItsTargetOrASecondOwner) {
  auto& other = Node::Create("other");
  Owner helper;
  Motion::MoveX(node, 10, 0.1f).BindTo(other).OnEnd(Note("?"));
  Motion::MoveX(other, 10, 0.1f).BindTo(helper).OnEnd(Note("?"));
  Motion::MoveX(node, 5, 0.1f).BindTo(helper).OnEnd(Note("e"));
  other.Destroy();
  Frames(5);
  EXPECT_EQ(trace, "e");
}

TEST_F(MotionTest, CanBeAwaited) {
  Tween first, second;
  const auto flow = [&]() -> Task<> {
    co_await first;
    trace += "1";
    try {
      co_await second;
    } catch (const CancelledError&) {
      trace += "killed";
    }
  };
  first = Motion::MoveX(node, 1, 0.1f);
  second = Motion::MoveY(node, 1, 9);
  Start(node, flow);
  Frames(4);
  EXPECT_EQ(trace, "1");
  second.Cancel();
  Frames(1);
  EXPECT_EQ(trace, "1killed");
}

/// Each tween starts when the previous one was due, not in the frame after that.
TEST_F(MotionTest, ChainedTweensDoNotDrift) {
  int ended = 0;
  const std::function<void()> next = [&] { Motion::MoveX(node, 1, 1 / 24.f).OnEnd([&] { ++ended, next(); }); };
  const auto flow = [&]() -> Task<> {
    for (;;) {
      co_await Motion::MoveY(node, 1, 0.1f);
      ++ended;
    }
  };
  next();
  Frames(30, 1 / 30.0);
  EXPECT_NEAR(ended, 23, 1);
  Motion::Cancel(node);
  ended = 0;
  Start(node, flow);
  Frames(60, 1 / 30.0);
  EXPECT_NEAR(ended, 19, 1);
}

TEST_F(MotionTest, ASequencePlaysItsStepsAndStartsAgain) {
  std::vector<float> places;
  const auto moves = [&] {
    return Motion::Sequence(
        node, {{Motion::MoveX(node, 2, 0.1f).With(Ease::Linear).OnEnd(Note("a")), Motion::MoveY(node, 1, 0.05f)},
               {Motion::Pause(0.05f)},
               {Motion::MoveX(node, 4, 0.1f).With(Ease::Linear).OnStart(Note("b"))}});
  };
  const auto watch = [&](int frames) {
    places.clear();
    for (int i = 0; i < frames; ++i) {
      Frames(1);
      places.push_back(std::round(X() * 100) / 100);
    }
  };
  moves().Loops(2, false).OnEnd(Note("e"));
  watch(11);
  EXPECT_THAT(places, ElementsAre(1, 2, 2, 3, 4, 1, 2, 2, 3, 4, 4));
  EXPECT_EQ(trace, "ababe");

  node.SetPosition({});
  trace.clear();
  moves().Loops(2).OnEnd(Note("e"));
  watch(11);
  EXPECT_THAT(places, ElementsAre(1, 2, 2, 3, 4, 3, 2, 2, 1, 0, 0));
  EXPECT_EQ(trace, "abe");

  moves().Complete();
  EXPECT_EQ(node.Position(), Vec3(4, 1));

  auto& other = Node::Create("other", &node);
  trace.clear();
  Motion::Sequence(node, {{Motion::MoveX(other, 1, 0.05f)}, {Motion::MoveX(node, 9, 0.1f)}}).OnEnd(Note("e"));
  Frames(1);
  Motion::Cancel(other);  // the step that moves `other` is already over
  Frames(3);
  EXPECT_EQ(trace, "e");
}

TEST_F(MotionTest, TurnsTheShorterWay) {
  struct {
    float from, to, half;
  } const cases[]{{10, 350, 0}, {350, 10, 0}, {0, 180, 90}, {180, 0, 270}, {90, 100, 95}, {0, 720, 0}};
  for (auto& [from, to, half] : cases) {
    node.SetRotation(from);
    Motion::Turn(node, to, 0.1f).With(Ease::Linear);
    Frames(1);
    EXPECT_NEAR(node.Rotation(), half, 1e-3) << from << " to " << to;
    Frames(1);
  }
  node.SetRotation(0);
  Motion::Spin(node, 720, 0.4f).With(Ease::Linear);
  Frames(1);
  EXPECT_NEAR(node.Rotation(), 90, 1e-3);
}

TEST_F(MotionTest, JumpsPunchesAndPaths) {
  Motion::Jump(node, {10, 0}, 8, 1, 0.1f).With(Ease::Linear);
  Motion::Punch(node, {1, 1}, 0.1f, 10, 0).With(Ease::Linear);
  Frames(1);
  EXPECT_EQ(node.Position(), Vec3(5, 8));
  Frames(1);
  EXPECT_EQ(node.Position(), Vec3(10, 0));
  EXPECT_NEAR(node.Scale().x, 1, 1e-5);

  Motion::Path(node, {{10, 30, 0}, {10, 40, 0}}, 0.4f).With(Ease::Linear);
  Frames(4);
  EXPECT_NEAR(node.Position().y, 20, 0.01);  // half of the curve's length
  Frames(4);
  EXPECT_EQ(node.Position(), Vec3(10, 40, 0));
}

}  // namespace
}  // namespace Engine
