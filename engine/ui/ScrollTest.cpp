// Tests ScrollView and ScrollBar.
#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"
#include "engine/ui/ScrollView.h"

using namespace Engine;

namespace {

/// A view of 100 x 100 units at the upper left corner of the screen, with 2 pixels per unit.
class ScrollTest : public testing::Test {
 protected:
  void SetUp() override {
    canvas.Add<Canvas>();
    view.Rectangle().SetPosition({});
    view.Add<Image>();
    content.Rectangle().SetPosition({});
    content.Rectangle().SetSizeDelta({100, 300});
    scroll = &view.Add<ScrollView>();
    scroll->Content = content;
    scroll->VerticalBar = MakeBar();
    scroll->Changed.Subscribe(*scroll, [this](Vec2 position) { notified.push_back(position); });
    World::Step(0.03);
  }
  void TearDown() override {
    canvas.Destroy();
    World::Step(0.03);
  }
  ScrollBar& MakeBar() {
    Node& track = Node::Create("track", &canvas);
    track.Rectangle().SetPosition({200, 0});
    track.Rectangle().SetSizeDelta({10, 100});
    track.Add<Image>();
    handle.SetParent(&track);
    handle.Rectangle().SetOffsets({}, {});
    auto& bar = track.Add<ScrollBar>();
    bar.Vertical = true;
    bar.Handle = handle;
    return bar;
  }
  void Finger(InputEvent::Kind what, float down) {
    Input::QueueEvent({.Action = what, .Position = {50, 640 - 50 - down}});
    World::Step(1 / 30.);
  }
  void Wait(int frames) {
    while (frames-- > 0) World::Step(1 / 30.);
  }

  Node& canvas = Node::Create("canvas");
  Node& view = Node::Create("view", &canvas);
  Node& content = Node::Create("content", &view);
  Node& handle = Node::Create("handle", &canvas);
  ScrollView* scroll;
  std::vector<Vec2> notified;
};

}  // namespace

TEST_F(ScrollTest, PositionsAreFractionsOfTheHiddenLength) {
  EXPECT_TRUE(notified.empty());
  EXPECT_EQ(scroll->Position(), (Vec2{0, 1}));  // at the top; horizontally there is nothing to scroll
  scroll->SetPosition({0.7f, 0.25f});
  EXPECT_EQ(scroll->Position(), (Vec2{0, 0.25f}));
  EXPECT_EQ(content.Rectangle().Position(), (Vec2{0, 150}));
  content.Rectangle().SetPosition({0, 200});
  World::Step(0.03);
  EXPECT_EQ(notified, (std::vector<Vec2>{{0, 0.25f}, {0, 0}}));  // movements by other code are notified, too

  for (const Vec2 size : {Vec2{100, 100}, Vec2{0, 0}, Vec2{20, 30}}) {
    content.Rectangle().SetSizeDelta(size);
    scroll->SetPosition({0.5f, 0.5f});
    EXPECT_EQ(scroll->Position(), (Vec2{0, 1})) << size.x;
    EXPECT_FALSE(scroll->VerticalBar->Host().Get<Image>()->Enabled()) << "hidden, since there is nothing to scroll";
  }
  Wait(60);
  EXPECT_TRUE(ApproxEqual(content.Rectangle().Position(), Vec2{}));  // small content returns to the top left
}

TEST_F(ScrollTest, FollowsTheFingerAndKeepsItsSpeed) {
  Finger(InputEvent::Press, 0);
  for (int i = 1; i <= 4; ++i) Finger(InputEvent::Move, -20.f * float(i));
  EXPECT_NEAR(content.Rectangle().Position().y, 30, 0.01);  // from where the drag began; 2 pixels are one unit
  Finger(InputEvent::Release, -80);
  const float lifted = content.Rectangle().Position().y;
  Wait(5);
  EXPECT_GT(content.Rectangle().Position().y, lifted + 5);
  Finger(InputEvent::Press, 0);  // a touch stops the movement
  const float held = content.Rectangle().Position().y;
  Wait(5);
  EXPECT_EQ(content.Rectangle().Position().y, held);
  Finger(InputEvent::Release, 0);
  scroll->Inertia = false;
  Wait(5);
  EXPECT_EQ(content.Rectangle().Position().y, held);
}

TEST_F(ScrollTest, ATouchThatStopsItTapsNothing) {
  Node& entry = Node::Create("entry", &content);
  entry.Rectangle().SetPosition({});
  entry.Rectangle().SetSizeDelta({100, 300});
  entry.Add<Image>();
  int taps = 0;
  entry.Add<Button>().Clicked.Subscribe(*scroll, [&] { ++taps; });
  const auto tap = [&] {
    Finger(InputEvent::Press, 0);
    Finger(InputEvent::Release, 0);
  };
  Finger(InputEvent::Press, 0);
  for (int i = 1; i <= 4; ++i) Finger(InputEvent::Move, -20.f * float(i));
  Finger(InputEvent::Release, -80);
  tap();
  EXPECT_EQ(taps, 0);
  tap();
  EXPECT_EQ(taps, 1);
}

TEST_F(ScrollTest, SpringsBackFromItsEdges) {
  Finger(InputEvent::Press, 0);
  Finger(InputEvent::Move, 20);
  Finger(InputEvent::Move, 220);
  const float pulled = content.Rectangle().Position().y;
  EXPECT_LT(pulled, -20);
  EXPECT_GT(pulled, -80);  // the content moves less than the finger
  Finger(InputEvent::Release, 220);
  Wait(60);
  EXPECT_EQ(scroll->Position(), (Vec2{0, 1}));
  const size_t count = notified.size();
  Wait(5);
  EXPECT_EQ(notified.size(), count);  // no notifications while the content rests

  scroll->Spring = 0;
  Finger(InputEvent::Press, 0);
  Finger(InputEvent::Move, 20);
  Finger(InputEvent::Move, 220);
  EXPECT_EQ(content.Rectangle().Position().y, 0);
  Finger(InputEvent::Release, 220);
}

TEST_F(ScrollTest, WheelAndBarScroll) {
  EXPECT_NEAR(handle.Rectangle().Size().y, 100 / 3., 0.01);

  Input::QueueEvent({.Action = InputEvent::Wheel, .Position = {50, 590}, .Notches = -1});
  World::Step(0.03);
  EXPECT_EQ(content.Rectangle().Position().y, scroll->WheelStep);
  EXPECT_NEAR(scroll->VerticalBar->Value(), 0.8, 1e-5);

  Input::QueueEvent({.Action = InputEvent::Press, .Position = {410, 640 - 190}});  // on the track, near its end
  World::Step(0.03);
  EXPECT_NEAR(scroll->Position().y, 0, 1e-5);
  Input::QueueEvent({.Action = InputEvent::Move, .Position = {410, 640}});
  World::Step(0.03);
  EXPECT_NEAR(scroll->Position().y, 1, 1e-5);
  Input::QueueEvent({.Action = InputEvent::Release, .Position = {410, 640}});
  World::Step(0.03);
  scroll->VerticalBar->SetLength(0.001f);
  EXPECT_GT(scroll->VerticalBar->Length(), 0.05) << "large enough for a finger";
}
