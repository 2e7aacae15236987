// Tests which listeners get which events of fingers, and in which order.
#include <gmock/gmock.h>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GraphicGroup.h"
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::string events;

class TestGraphic final : public Graphic {
 public:
  void Paint(Painter&, const Brush&) override {}
};

/// Records its events.
class EventRecorder final : public Component, public PointerListener {
 public:
  unsigned Kinds = Tap;
  Callback<void(std::string)> Then;

  unsigned HandledEvents() const override { return Kinds; }
  void OnEnter(const Pointer&) override { Write("enter"); }
  void OnDown(const Pointer&) override { Write("down"); }
  void OnUp(const Pointer& now) override { Write(now.Dragging ? "up(dragging)" : "up"); }
  void OnClick(const Pointer&) override { Write("click"); }
  void OnExit(const Pointer&) override { Write("exit"); }
  void OnBeginDrag(const Pointer&) override { Write("begin"); }
  void OnDrag(const Pointer&) override { Write("drag"); }
  void OnEndDrag(const Pointer&) override { Write("end"); }

 private:
  void Write(std::string what) {
    events += (events.empty() ? "" : " ") + Host().Name + ":" + what;
    Then(what);
  }
};

/// A list that can be dragged, with the buttons "a" and "b" in it, and the button "c" beside it.
class PointerTest : public testing::Test {
 protected:
  void SetUp() override {
    events.clear();
    canvas = &Node::Create("canvas");
    canvas->Add<Canvas>();
    list = &Add("list", canvas, {0, 0, 200, 100}, PointerListener::Drag);
    a = &Add("a", list, {0, 0, 100, 100});
    b = &Add("b", list, {100, 0, 100, 100});
    c = &Add("c", canvas, {300, 0, 100, 100});
    World::Step(0.03);
  }
  void TearDown() override {
    canvas->Destroy();
    for (int i = 0; i < 4; ++i) World::Step(0.03);
  }

  static Node& Add(std::string name, Node* parent, Box place, unsigned kinds = PointerListener::Tap) {
    Node& node = Node::Create(std::move(name), parent);
    node.Rectangle().SetPosition({place.x, -place.y});
    node.Rectangle().SetSizeDelta(place.Size());
    node.Add<TestGraphic>();
    node.Add<EventRecorder>().Kinds = kinds;
    return node;
  }

  /// Plays a script like "down a, move b+5, up c, frame, pause". Positions are the centres of the nodes, plus pixels to
  /// the right.
  void Play(std::string_view script) {
    static const OrderedMap<InputEvent::Kind> KINDS{{"down", InputEvent::Press},
                                                    {"move", InputEvent::Move},
                                                    {"up", InputEvent::Release},
                                                    {"cancel", InputEvent::Cancel}};
    for (const std::string_view step : Strings::Split(script, ',')) {
      const auto words = Strings::Words(step);
      const InputEvent::Kind* const kind = KINDS.Find(words[0]);
      if (!kind) {
        for (int i = words[0] == "pause" ? 15 : 1; i > 0; --i) World::Step(0.03);
        continue;
      }
      const auto place = Strings::Split(words[1], '+');
      const Node& node = place[0] == "list" ? *list : place[0] == "a" ? *a : place[0] == "b" ? *b : *c;
      const Vec2 middle = node.GetWorldTransform().World(node.RectangleOrNull()->Area().Centre());
      const float right = place.size() > 1 ? *ParseNumber<float>(place[1]) : 0;
      const int finger = words.size() > 2 ? 1 : 0;
      Input::QueueEvent({.Action = *kind, .Finger = finger, .Position = middle / 2 + Vec2{568 + right, 320}});
      World::Step(0.03);
    }
  }

  Node *canvas, *list, *a, *b, *c;
};

}  // namespace

TEST_F(PointerTest, Gestures) {
  const struct {
    const char *name, *script, *expected;
  } CASES[] = {
      {"tap", "down a, up a", "a:enter a:down a:up a:click a:exit"},
      {"press and slide off", "down c, move c+150, up c+150", "c:enter c:down c:exit c:up"},
      {"slide off and back", "down c, move c+150, up c", "c:enter c:down c:exit c:enter c:up c:click c:exit"},
      {"slide from one to another", "down c, move a, up a", "c:enter c:down c:exit a:enter c:up a:exit"},
      {"a shaking finger still taps", "down a, move a+9, up a+9", "a:enter a:down a:up a:click a:exit"},
      {"drag from a button in a list", "down a, move a+20, move b, up b",
       "a:enter a:down a:up(dragging) list:begin list:drag a:exit b:enter list:drag list:end b:exit"},
      {"two fingers", "down a, down c 2, up a, up c 2",
       "a:enter a:down c:enter c:down a:up a:click a:exit c:up c:click c:exit"},
      {"the system takes the finger away", "down a, cancel a", "a:enter a:down a:up(dragging) a:exit"},
  };
  for (auto& one : CASES) {
    events.clear();
    Play(one.script);
    Play("frame, frame");
    EXPECT_EQ(events, one.expected) << one.name;
  }
}

TEST_F(PointerTest, DoubleClicksOnlyClickTheFirstTarget) {
  Node* target = nullptr;
  const auto label = [](Node& node, const char* words) {
    Node& text = Node::Create("text", &node);
    text.Add<Text>().Set(words);
    text.Get<Text>()->Touchable = false;
  };
  const auto replace = [&](const char* name, const char* words) {
    target->Destroy();
    label(Add(name, canvas, {300, 0, 100, 100}), words);
  };
  const struct {
    const char* name;
    std::function<void()> firstClick;
    const char *script, *expected;
  } CASES[] = {
      {"the same button", [] {}, "down c, up c, down c, up c", "x:click x:click"},
      {"the same button, if it wants one click", [&] { target->Get<EventRecorder>()->Kinds |= PointerListener::Once; },
       "down c, up c, down c, up c, pause, down c, up c", "x:click x:click"},
      {"something else on the same canvas",
       [&] {
         Add("new", canvas, {300, 0, 100, 100});
       },
       "down c, up c, down c, up c", "x:click"},
      {"what lay below", [&] { target->Destroy(); }, "down c, up c, down c, up c", "x:click"},
      {"the same after a pause", [&] { target->Destroy(); }, "down c, up c, pause, down c, up c", "x:click c:click"},
      {"another place", [&] { target->Destroy(); }, "down c, up c, down a, up a", "x:click a:click"},
      {"a row that was built anew", [&] { replace("row", "carrot"); }, "down c, up c, down c, up c",
       "x:click row:click"},
      {"the next row", [&] { replace("row", "onion"); }, "down c, up c, down c, up c", "x:click"},
      {"a third press", [&] { target->Destroy(); },
       "down c, up c, frame, frame, down c, up c, frame, frame, down c, up c", "x:click"},
      {"the list that lies there can be dragged",
       [&] {
         Add("new", canvas, {300, 0, 100, 100}, PointerListener::Drag);
       },
       "down c, up c, down c, move c+30, up c+30", "x:click new:begin new:end"},
      {"after a drag", [] {}, "down a, move a+30, up a+30, down a+30, up a+30", "list:begin list:end a:click"},
  };
  for (auto& one : CASES) {
    Play("pause");
    target = &Add("x", canvas, {300, 0, 100, 100});  // covers c
    label(*target, "carrot");
    target->Get<EventRecorder>()->Then = [&, isDone = false](const std::string& what) mutable {
      if (what == "click" && !std::exchange(isDone, true)) one.firstClick();
    };
    events.clear();
    Play(one.script);
    Play("frame");
    std::string clicks;
    for (const std::string_view word : Strings::Words(events)) {
      const bool counts = word.ends_with(":click") || word.ends_with(":begin") || word.ends_with(":end");
      if (counts) clicks += (clicks.empty() ? "" : " ") + std::string(word);
    }
    EXPECT_EQ(clicks, one.expected) << one.name;
    for (const char* name : {"x", "new", "row"}) {
      if (Node* const remaining = canvas->Find(name)) remaining->Destroy();
    }
  }
}

TEST_F(PointerTest, DoubleClicksOutsideOfTheUiCountToo) {
  const auto press = [](Vec2 at) {
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      Input::QueueEvent({.Action = what, .Position = at});
      World::Step(0.03);
    }
  };
  Node* opened = nullptr;
  press({900, 100});
  opened = &Add("opened", canvas, {0, 0, 568, 320});
  press({900, 100});
  EXPECT_EQ(events, "");
  Play("pause");
  press({900, 100});
  EXPECT_EQ(events, "opened:enter opened:down opened:up opened:click opened:exit");
  opened->Destroy();
  Input::QueueEvent({.Action = InputEvent::Press, .Position = {900, 100}});
  World::Step(0.03);
  EXPECT_FALSE(Ui::MayClick(0)) << "the click closed the window and wasn't for the world behind it";
  Input::QueueEvent({.Action = InputEvent::Release, .Position = {900, 100}});
  World::Step(0.03);
}

TEST_F(PointerTest, WindowsThatHaveJustOpenedCannotBeClicked) {
  Node& window = Node::Create("window");
  window.Add<Canvas>().Order = 1;
  Add("yes", &window, {300, 0, 100, 100});
  window.Get<Canvas>()->BlockInputBriefly();
  Play("down c, up c");
  EXPECT_EQ(events, "");
  Play("pause, down c");
  window.Get<Canvas>()->BlockInputBriefly();  // the window shows another question
  Play("pause, up c");
  EXPECT_EQ(events, "yes:enter yes:down yes:up(dragging) yes:exit");
  events.clear();
  Play("down c, up c");
  EXPECT_EQ(events, "yes:enter yes:down yes:up yes:click yes:exit");
  window.Destroy();
}

TEST_F(PointerTest, ListenersHiddenDuringAPressGetNoMoreEvents) {
  const struct {
    const char* name;
    void (*change)(Node& pressed);
    const char* expected;
  } CASES[] = {
      {"hidden", [](Node& pressed) { pressed.SetActive(false); }, "c:enter c:exit"},
      {"disabled", [](Node& pressed) { pressed.Get<EventRecorder>()->SetEnabled(false); }, ""},
      {"destroyed", [](Node& pressed) { pressed.Destroy(); }, "c:enter c:exit"},
      {"its group ceases to take touches", [](Node& pressed) { pressed.Get<GraphicGroup>()->TakesTouches = false; },
       "x:exit c:enter x:up c:exit"},
  };
  for (auto& one : CASES) {
    const WeakRef<Node> pressed = Add("x", canvas, {300, 0, 100, 100});  // covers c
    pressed->Add<GraphicGroup>();
    Play("pause, down c");
    events.clear();
    one.change(*pressed);
    Play("frame, up c, frame");
    EXPECT_EQ(events, one.expected) << one.name;
    if (pressed) pressed->Destroy();
  }
}

TEST_F(PointerTest, TheFrontGraphicCatchesTheTouch) {
  Node& veil = Add("veil", canvas, {0, 0, 568, 320}, 0);
  const auto tap = [&] {
    events.clear();
    Play("down a, up a, frame");
    return events.empty() ? "nobody" : "a";
  };
  EXPECT_STREQ(tap(), "nobody");
  veil.Get<TestGraphic>()->Tint.a = 0;
  EXPECT_STREQ(tap(), "nobody");  // invisible graphics catch touches, too
  veil.Get<TestGraphic>()->Touchable = false;
  EXPECT_STREQ(tap(), "a");
  veil.Get<TestGraphic>()->Touchable = true;
  veil.Add<GraphicGroup>().TakesTouches = false;
  EXPECT_STREQ(tap(), "a");
  veil.Get<GraphicGroup>()->Destroy();
  veil.SetScale({0, 1});
  EXPECT_STREQ(tap(), "a");
  veil.SetScale({1, 1});
  Node& window = Add("window", canvas, {300, 0, 100, 100}, 0);
  window.Add<Mask>();
  veil.SetParent(&window);
  EXPECT_STREQ(tap(), "a");  // the touch is outside of the mask
  veil.SetParent(canvas);
  Node& above = Node::Create("above", canvas);  // a canvas behind the other one
  above.Rectangle().SetPosition({});
  above.Add<Canvas>().Order = -1;
  veil.SetParent(&above);
  EXPECT_STREQ(tap(), "a");
  above.Get<Canvas>()->Order = 1;
  EXPECT_STREQ(tap(), "nobody");
  auto& camera = Node::Create("eye", canvas).Add<Camera>();
  camera.HalfHeight = 640;
  camera.Mask = 1;  // doesn't render the layer of the canvas `above`
  above.Layer = 9;
  EXPECT_STREQ(tap(), "a");
}

TEST_F(PointerTest, TouchesStayTheSameForAFrame) {
  const auto add = [](InputEvent::Kind what, Vec2 at) { Input::QueueEvent({.Action = what, .Position = at}); };
  add(InputEvent::Press, {900, 100});  // a whole tap between two frames, outside of the UI
  add(InputEvent::Release, {900, 100});
  World::Step(0.03);
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].State, Touch::Began);
  World::Step(0.03);
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].State, Touch::Ended);
  EXPECT_FALSE(Ui::IsPointerOver(0));
  World::Step(0.03);
  EXPECT_THAT(Input::Touches(), IsEmpty());

  Play("down a");
  EXPECT_TRUE(Ui::IsPointerOver(0));
  Play("up a");
  EXPECT_TRUE(Ui::IsPointerOver(0));  // still true in the frame in which the finger is lifted
  Play("frame");
  EXPECT_FALSE(Ui::IsPointerOver(0));
  EXPECT_THAT(Ui::GraphicsAt({10, 630}), ElementsAre(a, list));
}

TEST_F(PointerTest, TheWheelPinchesOutsideOfTheUi) {
  Input::QueueEvent({.Action = InputEvent::Hover, .Position = {900, 100}});
  for (int i = 0; i < 3; ++i) Input::QueueEvent({.Action = InputEvent::Wheel, .Position = {900, 100}, .Notches = -1});
  World::Step(0.03);
  ASSERT_EQ(Input::Touches().size(), 2u);
  const Touch first = Input::Touches()[0], second = Input::Touches()[1];
  EXPECT_EQ(first.State, Touch::Stationary);
  EXPECT_EQ(second.State, Touch::Moved);
  EXPECT_EQ(second.Position - first.Position, (Vec2{100, 0}));
  EXPECT_EQ(second.Delta, (Vec2{-20, 0}));
  World::Step(0.03);
  for (const Touch& touch : Input::Touches()) EXPECT_EQ(touch.State, Touch::Ended);
  World::Step(0.03);
  EXPECT_THAT(Input::Touches(), IsEmpty());
}
