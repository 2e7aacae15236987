// Tests how touches outside of the UI become gestures.
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Ui.h"
#include "game/core/CoreTest.h"
#include "game/framework/GestureDetectorBehaviour.h"

using namespace Halvo;

class Gestures : public CoreTest {
 protected:
  void SetUp() override {
    RegisterUiTypes(ComponentRegistry::Instance());
    auto& detector = Node::Create("garden").Add<GestureDetectorBehaviour>();
    const auto write = [&](const GestureEvent& event, std::string name) {
      event.Subscribe(detector, [this, name](const GestureInformation& gesture) {
        if (!gestures.ends_with(name)) gestures += (gestures.empty() ? "" : " ") + name;
        last = gesture;
      });
    };
    write(detector.OnPointerDown, "down");
    write(detector.OnPointerUp, "up");
    write(detector.OnTap, "tap");
    write(detector.OnSwipe, "swipe");
    write(detector.OnPinchIn, "in");
    write(detector.OnPinchOut, "out");
    write(detector.OnLongPressing, "pressing");
    write(detector.OnLongPressed, "pressed");
    write(detector.OnLongPressingCanceled, "cancelled");
    detector.OnCancelled.Subscribe(detector, [this] { gestures += " abandoned"; });
  }

  void Do(InputEvent::Kind what, Vec2 where, int finger = 0) {
    Input::QueueEvent({.Action = what, .Finger = finger, .Position = where});
    RunFrames(1);
  }
  std::string TakeGestures() { return std::exchange(gestures, {}); }

  std::string gestures;
  GestureInformation last;
};

TEST_F(Gestures, DistinguishTapsSwipesAndLongPresses) {
  Do(InputEvent::Press, {100, 100});
  Do(InputEvent::Move, {110, 110});
  Do(InputEvent::Release, {110, 110});
  EXPECT_EQ(TakeGestures(), "down cancelled tap");

  Do(InputEvent::Press, {100, 100});
  Do(InputEvent::Move, {125, 100});
  EXPECT_TRUE(last.Origin == Vec3(100, 100) && last.Current == Vec3(125, 100) && last.Delta == Vec3(25, 0));
  Do(InputEvent::Move, {126, 100});
  RunFrames(50);
  Do(InputEvent::Release, {126, 100});
  EXPECT_EQ(TakeGestures(), "down swipe cancelled up");

  Do(InputEvent::Press, {100, 100});
  Do(InputEvent::Move, {160, 100});
  Do(InputEvent::Release, {160, 100});
  EXPECT_EQ(last.Delta, Vec3(60, 0)) << "a flick keeps the speed of its last movement";
  TakeGestures();

  Do(InputEvent::Press, {100, 100});
  Input::QueueEvent({.Action = InputEvent::Move, .Position = {300, 100}});
  Do(InputEvent::Release, {400, 100});
  EXPECT_EQ(TakeGestures(), "down swipe cancelled up") << "the whole swipe in one slow frame";

  Do(InputEvent::Press, {100, 100});
  RunFrames(8);  // 0.27 s, less than a long press
  EXPECT_EQ(TakeGestures(), "down");
  RunFrames(40);
  EXPECT_GT(last.Delta.x, 1.3f);
  Do(InputEvent::Release, {100, 100});
  EXPECT_EQ(TakeGestures(), "pressing pressed cancelled tap");
}

TEST_F(Gestures, PinchesReportTheDistanceOfTwoFingers) {
  Do(InputEvent::Press, {100, 100});
  Do(InputEvent::Press, {200, 100}, 1);
  TakeGestures();
  for (auto [x, expected] : {std::pair{210, "in"}, {208, "in"}, {202, "out"}}) {
    Do(InputEvent::Move, {float(x), 100}, 1);
    EXPECT_EQ(TakeGestures(), expected) << x;
    EXPECT_EQ(last.DistanceBetweenFingers, x - 100);
  }
  EXPECT_EQ(last.DistanceDelta, -6);
  Do(InputEvent::Release, {202, 100}, 1);
  Do(InputEvent::Release, {100, 100});
  EXPECT_EQ(TakeGestures(), "cancelled up") << "lifting a pinch is no tap";
  RunFrames(2);
}

TEST_F(Gestures, IgnoreTouchesOnTheUi) {
  auto& canvas = Node::Create("canvas");
  canvas.Add<Canvas>();
  auto& button = Node::Create("button", &canvas);
  button.Add<Image>();
  button.Rectangle().SetAnchors({0, 0}, {0, 0});
  button.Rectangle().SetPivot({0, 0});
  button.Rectangle().SetPosition({0, 0});
  RunFrames(1);
  const Vec2 on = Ui::ToScreen(button, {20, 20});
  Do(InputEvent::Press, on);
  RunFrames(50);
  Do(InputEvent::Release, on);
  EXPECT_EQ(TakeGestures(), "");

  // A finger that slides off a button doesn't swipe either.
  const Vec2 beside = on + Vec2{400, 300};
  Do(InputEvent::Press, on);
  Do(InputEvent::Move, beside);
  Do(InputEvent::Move, beside + Vec2{30, 0});
  Do(InputEvent::Release, beside);
  EXPECT_EQ(TakeGestures(), "");

  // ContinueDrag() passes a drag from the UI on to the gestures.
  Do(InputEvent::Press, on);
  World::FindComponent<GestureDetectorBehaviour>()->ContinueDrag(on);
  Do(InputEvent::Move, beside);
  Do(InputEvent::Release, beside);
  EXPECT_EQ(TakeGestures(), "swipe cancelled up");
  Do(InputEvent::Press, on);
  Do(InputEvent::Move, beside);
  World::FindComponent<GestureDetectorBehaviour>()->ContinueDrag(beside);
  RunFrames(2);
  EXPECT_EQ(TakeGestures(), "swipe") << "counts as a movement even if the finger rests";
  Do(InputEvent::Release, beside);
  EXPECT_EQ(TakeGestures(), "cancelled up");

  // A press that ends over the UI is cancelled.
  Do(InputEvent::Press, beside);
  Do(InputEvent::Move, beside + Vec2{30, 0});
  Do(InputEvent::Move, on);
  Do(InputEvent::Release, on);
  RunFrames(50);
  EXPECT_EQ(TakeGestures(), "down swipe abandoned");
  Do(InputEvent::Press, beside);
  Do(InputEvent::Release, beside);
  EXPECT_EQ(TakeGestures(), "down cancelled tap");
}
