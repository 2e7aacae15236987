// Tests of lists that are scrolled by a finger or by code.
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

using ScrollTest = ControlTest;

TEST_F(ScrollTest, ScrollingStaysInBoundsAndIsReported) {
  auto& scroll = Put(Factory().CreateScroll(100, 50, 6, "vertical"));
  const auto bars = [&] {
    return std::string(scroll.Host().Find("across")->Active() ? "a" : "") +
           (scroll.Host().Find("down")->Active() ? "d" : "");
  };
  EXPECT_EQ(bars(), "d");
  scroll.SetDirection("sideways");
  EXPECT_EQ(bars(), "ad");
  scroll.SetDirection("horizontal");
  auto& row = Factory().CreateBaseComponent(400, 50);
  for (const float x : {10.f, 200.f, 380.f}) {
    BaseUIComponent& item = Piece(20, 20);
    item.AddTo(row);
    item.SetPosition(x, 0);
  }
  scroll.SetContent(row);
  scroll.SetViewportSize(400, 50, true);
  RunFrames(1);

  int scrollEvents = 0;
  scroll.OnValueChangedHandler = [&] { ++scrollEvents; };
  scroll.SetHorizontalScrollPosition(0.5f);
  EXPECT_TRUE(scroll.ScrollingByScript && scroll.GetHorizontalScrollPosition() == 0);
  Wait(0.1);
  EXPECT_FLOAT_EQ(scroll.ContentHorizontalMoveDistance(), 150);
  EXPECT_TRUE(!scroll.ScrollingByScript && scrollEvents == 1);
  scroll.SetHorizontalScrollPositionByItemIndex(2);
  Wait(0.1);
  EXPECT_FLOAT_EQ(scroll.GetHorizontalScrollPosition(), 1);
  scroll.SetHorizontalScrollPositionByItemIndex(0, true);
  Wait(1.5);
  EXPECT_FLOAT_EQ(scroll.GetHorizontalScrollPosition(), 0);

  scroll.Lock();
  EXPECT_EQ(bars(), "");
  scrollEvents = 0;
  scroll.SetScrollPosition({1, 0});
  EXPECT_EQ(scrollEvents, 0);
  scroll.UnLock();
  EXPECT_EQ(bars(), "a");
  EXPECT_THROW(scroll.SetHorizontalScrollPositionByItemIndex(3), std::out_of_range);
  scroll.SetViewportSize(60, 50);
  scroll.SetHorizontalScrollPositionByItemIndex(1);
  Wait(0.1);
  EXPECT_EQ(scroll.GetHorizontalScrollPosition(), 0) << "the content fits";
}

TEST_F(ScrollTest, DragsAreNoTaps) {
  auto& scroll = Put(Factory().CreateScroll(100, 50, 6, "vertical"));
  std::string events;
  scroll.OnTappedHandler = [&] { events += "tap "; };
  scroll.OnBeginDragHandler = [&] { events += "begin "; };
  scroll.OnEndDragHandler = [&] { events += "end "; };
  scroll.OnClick({.PressPosition = {5, 5}, .Position = {6, 5}});
  scroll.OnClick({.PressPosition = {5, 5}, .Position = {6.01f, 5}});
  SendTouch(InputEvent::Press, scroll);
  SendTouch(InputEvent::Move, scroll, 40);
  EXPECT_TRUE(scroll.ScrollingByInput);
  SendTouch(InputEvent::Release, scroll, 40);
  EXPECT_EQ(events, "tap begin end ");
}

TEST_F(ScrollTest, StopsWhenLockedOrReset) {
  auto& scroll = Put(Factory().CreateScroll(100, 50, 6, "horizontal"));
  scroll.SetContent(Factory().CreateBaseComponent(4000, 50));
  scroll.SetViewportSize(4000, 50, true);
  const auto moves = [&] {
    const float before = scroll.ContentPosition().x;
    Wait(0.2);
    return scroll.ContentPosition().x != before;
  };
  Drag(scroll, -80);
  ASSERT_TRUE(moves());
  scroll.Lock();
  EXPECT_FALSE(moves());
  scroll.UnLock();
  Drag(scroll, -80);
  scroll.SetViewportSize(4000, 50, true);
  EXPECT_TRUE(!moves() && scroll.ContentPosition().x == 0);

  // The drag began on a field that was hidden before the finger was lifted.
  scroll.ReceiveBeginDrag({.Position = {500, 300}});
  scroll.ReceiveDrag({.Position = {900, 300}});
  EXPECT_NE(scroll.ContentPosition().x, 0);
  Wait(1);
  EXPECT_EQ(scroll.ContentPosition().x, 0);
}
