// Fingers on the screen, and who hears of them in which order.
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
#include "engine/ui/Ui.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::string heard;

class Patch final : public Graphic {
 public:
  void Paint(Painter&, const Brush&) override {}
};

/// Writes down what it hears.
class Scribe final : public Component, public PointerListener {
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
    heard += (heard.empty() ? "" : " ") + Host().Name + ":" + what;
    Then(what);
  }
};

/// A garden's toolbar: a list that scrolls, with the buttons "a" and "b" in it; "c" lies beside it.
class PointerTest : public testing::Test {
 protected:
  void SetUp() override {
    heard.clear();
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
    node.Add<Patch>();
    node.Add<Scribe>().Kinds = kinds;
    return node;
  }

  /// "down a, move b+5, up c, frame": places are the middles of nodes, numbers pixels to the right.
  void Play(std::string_view script) {
    static const OrderedMap<InputEvent::Kind> KINDS{{"down", InputEvent::Press},
                                                    {"move", InputEvent::Move},
                                                    {"up", InputEvent::Release},
                                                    {"cancel", InputEvent::Cancel}};
    for (const std::string_view step : Strings::Split(script, ',')) {
      const auto words = Strings::Words(step);
      const InputEvent::Kind* const kind = KINDS.Find(words[0]);
      if (!kind) {
        World::Step(0.03);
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
    heard.clear();
    Play(one.script);
    Play("frame, frame");
    EXPECT_EQ(heard, one.expected) << one.name;
  }
}

TEST_F(PointerTest, WhatHasJustOpenedTakesNoPress) {
  Node& window = Node::Create("window");
  window.Add<Canvas>().Order = 1;
  Add("yes", &window, {300, 0, 100, 100});
  window.SetActive(false);
  c->Get<Scribe>()->Then = [&](const std::string& what) {
    if (what != "click") return;
    window.SetActive(true);
    window.Get<Canvas>()->BlockInputBriefly();
  };
  Play("down c, up c, down c, move c+9, up c");  // clicks everything twice
  EXPECT_EQ(heard, "c:enter c:down c:up c:click c:exit");
  for (int i = 0; i < 3; ++i) {  // made before it opens, but waiting for their frames on a slow device
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      const Vec2 middle = c->GetWorldTransform().World(c->RectangleOrNull()->Area().Centre());
      Input::QueueEvent({.Action = what, .Position = middle / 2 + Vec2{568, 320}});
    }
  }
  window.Get<Canvas>()->BlockInputBriefly();
  for (int i = 0; i < 9; ++i) World::Step(0.1);
  EXPECT_EQ(heard, "c:enter c:down c:up c:click c:exit");
  for (int i = 0; i < 14; ++i) World::Step(0.03);
  heard.clear();
  Play("down c, up c");
  EXPECT_EQ(heard, "yes:enter yes:down yes:up yes:click yes:exit");
  window.Destroy();
}

TEST_F(PointerTest, WhatLayBelowAClosedWindowTakesNoSecondClick) {
  Node& window = Node::Create("window");
  window.Add<Canvas>().Order = 1;
  Add("no", &window, {0, 0, 100, 100}).Get<Scribe>()->Then = [&](const std::string& what) {
    if (what == "click") window.SetActive(false);
  };
  Play("down a, up a, down a, up a");  // clicks everything twice
  EXPECT_EQ(heard, "no:enter no:down no:up no:click");
  heard.clear();
  Play("down b, up b");
  EXPECT_EQ(heard, "b:enter b:down b:up b:click b:exit") << "who touches another place means it";
  window.Destroy();
}

TEST_F(PointerTest, WhatIsHiddenInMidPressHearsNoMore) {
  const struct {
    const char* name;
    void (*change)(Node& pressed);
    const char* heardThen;
  } CASES[] = {
      {"hidden", [](Node& pressed) { pressed.SetActive(false); }, "c:enter c:exit"},
      {"disabled", [](Node& pressed) { pressed.Get<Scribe>()->SetEnabled(false); }, ""},
      {"destroyed", [](Node& pressed) { pressed.Destroy(); }, "c:enter c:exit"},
      {"its group ceases to take touches", [](Node& pressed) { pressed.Get<GraphicGroup>()->TakesTouches = false; },
       "x:exit c:enter x:up c:exit"},
  };
  for (auto& one : CASES) {
    const WeakRef<Node> pressed = Add("x", canvas, {300, 0, 100, 100});  // over c, at the same place
    pressed->Add<GraphicGroup>();
    Play("down c");
    heard.clear();
    one.change(*pressed);
    Play("frame, up c, frame");
    EXPECT_EQ(heard, one.heardThen) << one.name;
    if (pressed) pressed->Destroy();
  }
}

TEST_F(PointerTest, TheFrontGraphicCatchesTheTouch) {
  Node& veil = Add("veil", canvas, {0, 0, 568, 320}, 0);
  const auto tap = [&] {
    heard.clear();
    Play("down a, up a, frame");
    return heard.empty() ? "nobody" : "a";
  };
  EXPECT_STREQ(tap(), "nobody");
  veil.Get<Patch>()->Tint.a = 0;
  EXPECT_STREQ(tap(), "nobody");  // what cannot be seen still catches
  veil.Get<Patch>()->Touchable = false;
  EXPECT_STREQ(tap(), "a");
  veil.Get<Patch>()->Touchable = true;
  veil.Add<GraphicGroup>().TakesTouches = false;
  EXPECT_STREQ(tap(), "a");
  veil.Get<GraphicGroup>()->Destroy();
  veil.SetScale({0, 1});
  EXPECT_STREQ(tap(), "a");
  veil.SetScale({1, 1});
  Node& window = Add("window", canvas, {300, 0, 100, 100}, 0);
  window.Add<Mask>();
  veil.SetParent(&window);
  EXPECT_STREQ(tap(), "a");  // outside the mask
  veil.SetParent(canvas);
  Node& above = Node::Create("above", canvas);  // a canvas that lies behind
  above.Rectangle().SetPosition({});
  above.Add<Canvas>().Order = -1;
  veil.SetParent(&above);
  EXPECT_STREQ(tap(), "a");
  above.Get<Canvas>()->Order = 1;
  EXPECT_STREQ(tap(), "nobody");
  auto& camera = Node::Create("eye", canvas).Add<Camera>();
  camera.HalfHeight = 640;
  camera.Mask = 1;  // does not see the other one's layer
  above.Layer = 9;
  EXPECT_STREQ(tap(), "a");
}

TEST_F(PointerTest, TouchesStandStillForAFrame) {
  const auto add = [](InputEvent::Kind what, Vec2 at) { Input::QueueEvent({.Action = what, .Position = at}); };
  add(InputEvent::Press, {900, 100});  // a whole tap between two frames, beside the UI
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
  EXPECT_TRUE(Ui::IsPointerOver(0));  // also in the frame of its release
  Play("frame");
  EXPECT_FALSE(Ui::IsPointerOver(0));
  EXPECT_THAT(Ui::GraphicsAt({10, 630}), ElementsAre(a, list));
}

TEST_F(PointerTest, AwayFromTheUiTheWheelPinches) {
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
