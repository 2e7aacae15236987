// Tests of the life cycle of nodes and components: waking, cloning, starting and destruction.
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "engine/scene/World.h"

using namespace Engine;

static std::string trace;

struct Picture : Component {
  int tint = 1;
  void Describe(auto& field) { field("tint", tint); }
  void OnWake() override { trace += "w"; }
  void OnDestroy() override { trace += "x"; }
};

/// Reads a colour from another component when it wakes, and adds a label.
struct Button : Component {
  WeakRef<Picture> face, label;
  WeakRef<Node> outside;
  int enabledTint = 0;
  void Describe(auto& field) {
    field("face", face);
    field("label", label, Optional);
    field("outside", outside, Optional);
  }
  void OnWake() override {
    trace += "W";
    enabledTint = face->tint;
    if (!label) label = Node::Create("label", &Host()).Add<Picture>();
  }
  void OnEnable() override { trace += "E"; }
  void OnStart() override { trace += "S"; }
  void OnDisable() override { trace += "D"; }
  void OnDestroy() override { trace += face ? "X" : "?"; }
};

TEST(Nodes, ClonesWakeEvenIfInactive) {
  trace.clear();
  auto& world = Node::Create("world");
  auto& hidden = Node::Create("hidden", &world);
  hidden.SetActive(false);
  auto& row = Node::Create("row", &world);
  row.MakeTemplate();
  auto& button = row.Add<Button>();
  button.face = Node::Create("face", &row).Add<Picture>();
  button.face->tint = 5;
  button.outside = world;
  auto& inner = Node::Create("inner", &row);
  inner.MakeTemplate();
  inner.Add<Picture>();
  EXPECT_TRUE(trace.empty());  // hooks don't run in templates

  auto& first = Clone(button, &hidden);
  EXPECT_TRUE(trace == "wWw");  // the child's OnWake runs before the button's; the nested template stays inactive
  EXPECT_TRUE(first.enabledTint == 5 && first.face != button.face && first.outside == world);
  auto& second = Clone(first, &hidden);  // the clone has a label of its own
  EXPECT_TRUE(second.label && second.label != first.label && second.Host().Children().size() == 3);

  trace.clear();
  hidden.SetActive(true);
  EXPECT_TRUE(trace == "EE");
  World::Step(0.03);
  EXPECT_TRUE(trace == "EESS");
  row.DestroyNow();
  EXPECT_TRUE(trace == "EESS");  // OnDestroy doesn't run without OnWake
}

struct Page {
  WeakRef<Node> tab, body;
  void Describe(auto& field) { field("tab", tab), field("body", body); }
};
struct Book : Component {
  std::vector<Page> pages;
  std::optional<WeakRef<Node>> open;
  OrderedMap<WeakRef<Node>> marks;
  std::vector<bool> seen{true, false};
  void Describe(auto& field) { field("pages", pages), field("open", open), field("marks", marks), field("seen", seen); }
};

TEST(Nodes, ClonesReferToTheirOwnNodes) {
  auto& node = Node::Create("book");
  auto& tab = Node::Create("tab", &node);
  auto& book = node.Add<Book>();
  book.pages = {{tab, World::AllScenes()[0]->Top()}};
  book.open = tab;
  book.marks["first"] = tab;
  const auto& copy = Clone(book);
  const WeakRef<Node> cloned = copy.Host().FirstChild();
  EXPECT_TRUE(cloned != &tab && copy.pages[0].tab == cloned && copy.open == cloned &&
              *copy.marks.Find("first") == cloned);
  EXPECT_TRUE(copy.pages[0].body == book.pages[0].body && copy.seen == book.seen);
}

TEST(Nodes, OnStartRunsBeforeDrawing) {
  auto& window = Node::Create("window");
  window.SetActive(false);
  struct View : Component {
    bool styled = false;
    void OnStart() override { styled = true; }
  };
  auto& view = window.Add<View>();
  bool drawnStyled = false;
  After(World::GlobalOwner(), 0, [&] { window.SetActive(true); });
  Start(World::GlobalOwner(), [&]() -> Task<> {
    co_await NextFrame(1, Phase::EndOfFrame);
    drawnStyled = view.styled;
  });
  World::Step(0.03);
  EXPECT_TRUE(drawnStyled);
}

TEST(Nodes, HandlesWorkAmongObjectsDestroyedTogether) {
  struct View : Component {
    int shown = 0;
  };
  struct Presenter : Component {
    WeakRef<View> view;
    Task<> Load() {
      struct Loading {
        WeakRef<View> view;
        explicit Loading(WeakRef<View> v) : view(v) { ++view->shown; }
        ~Loading() { --view->shown; }  // if the handle were empty, this would throw and end the program
      } loading(view);
      co_await Seconds(9);
    }
  };
  auto& scene = Node::Create("scene");
  auto& view = Node::Create("view", &scene).Add<View>();
  auto& presenter = scene.Add<Presenter>();
  presenter.view = view;
  Start(presenter, presenter.Load());
  const WeakRef<View> seen = view;
  scene.Destroy();
  EXPECT_TRUE(view.shown == 0 && !seen);
  World::Step(0.03);
}

TEST(Nodes, OneFrameDestroysEverything) {
  trace.clear();
  auto& first = Node::Create("first");
  auto& second = Node::Create("second");
  for (Node* node : {&first, &second}) {
    node->Add<Picture>();
    Node::Create("inner", node).Add<Picture>();
  }
  first.Destroyed.Subscribe(World::GlobalOwner(), [&] {
    trace += "|";
    second.Destroy();
  });
  trace.clear();
  first.Destroy();
  EXPECT_TRUE(trace.empty());
  World::Step(0.03);
  EXPECT_TRUE(trace == "xx|xx");
}

/// Singleton: a second one destroys itself when it becomes active.
struct Manager : Component {
  static inline WeakRef<Manager> instance;
  void OnEnable() override {
    if (instance && instance != this) return Host().DestroyNow();
    instance = this;
  }
  void OnDestroy() override { trace += "gone"; }
};

TEST(Nodes, AHookMayDestroyItsNode) {
  trace.clear();
  auto& first = Node::Create("first").Add<Manager>();
  auto& both = Node::Create("both");
  both.SetActive(false);
  both.Add<Manager>();
  EXPECT_TRUE(trace.empty());
  both.SetActive(true);
  EXPECT_TRUE(trace == "gone" && Manager::instance == first && World::FindComponent<Manager>() == &first);
}

struct SelfDestroying : Component {
  void OnWake() override { Destroy(); }
};

TEST(Nodes, OnWakeMayDestroyAClone) {
  auto& node = Node::Create("pond");
  node.MakeTemplate();
  EXPECT_TRUE(Clone(node.Add<SelfDestroying>()).IsDestroyed());
}

struct Speaker : Component {
  WeakRef<struct Balloon> balloon;  // a handle needs only a declaration
};
struct IColoured {
  virtual ~IColoured() = default;
  virtual void SetColour(int colour) = 0;
};
struct Balloon : Component, IColoured {
  int colour = 0;
  void SetColour(int c) override { colour = c; }
};

TEST(Nodes, HandlesPointToInterfaces) {
  auto& node = Node::Create("balloon");
  auto& balloon = node.Add<Balloon>();
  auto& speaker = Node::Create("speaker").Add<Speaker>();
  speaker.balloon = balloon;
  WeakRef<IColoured> coloured = node.Get<IColoured>();
  coloured->SetColour(3);
  std::map<WeakRef<IColoured>, int> seen{{coloured, 1}, {balloon, 2}};
  EXPECT_TRUE(balloon.colour == 3 && seen.size() == 1);
  node.Destroy();
  EXPECT_TRUE(!coloured && !speaker.balloon && seen.contains(coloured));
}

TEST(Nodes, RoutinesNeedAnActiveNode) {
  trace.clear();
  auto& node = Node::Create("blinking");
  auto& picture = node.Add<Picture>();
  const auto blink = [&]() -> Task<> {
    for (;;) {
      trace += "b";
      co_await NextFrame();
    }
  };
  trace.clear();
  StartRoutine(picture, blink());
  picture.SetEnabled(false);  // routines depend only on the node
  World::Step(0.03);
  node.SetActive(false);
  World::Step(0.03);
  EXPECT_TRUE(trace == "bb" && !StartRoutine(picture, blink()).Active());
}

/// Changes its own state in OnWake.
struct SelfChanging : Component {
  TaskHandle routine;
  void OnWake() override {
    SetEnabled(false);
    SetEnabled(true);
    routine = StartRoutine(*this, []() -> Task<> { co_await Seconds(9); });
    trace += routine.Active() ? "woken " : "?";
    if (Host().Name == "hidden") Host().SetActive(false);
  }
  void OnEnable() override { trace += "enabled "; }
  void OnDisable() override { trace += "disabled "; }
};

TEST(Nodes, ChangesInOnWakeTakeEffectAfterIt) {
  trace.clear();
  Node::Create("shown").Add<SelfChanging>();
  const auto& hidden = Node::Create("hidden").Add<SelfChanging>();
  EXPECT_EQ(trace, "woken enabled woken ");
  EXPECT_FALSE(hidden.routine.Active());
}

TEST(Nodes, ACancelledRoutineMayActivateItsNode) {
  auto& component = Node::Create("shown").Add<SelfChanging>();
  struct Activator {
    Node& node;
    ~Activator() { node.SetActive(true); }
  };
  StartRoutine(component, [&]() -> Task<> {
    const Activator activator{component.Host()};
    co_await NextFrame();
  });
  trace.clear();
  component.Host().SetActive(false);
  EXPECT_TRUE(component.Active() && trace.empty());
  component.SetEnabled(false);
  EXPECT_EQ(trace, "disabled ");
}

/// Creates another one of its kind when it is destroyed.
struct Recreating : Component {
  void OnDestroy() override { Node::Create("head").Add<Recreating>(); }
};

TEST(Nodes, ClosingDestroysEverything) {
  Node::Create("hydra").Add<Recreating>();
  struct NodeCreator {
    ~NodeCreator() { Node::Create("heir").Add<Recreating>(); }
  };
  Start(World::GlobalOwner(), []() -> Task<> {
    const NodeCreator creator;
    co_await Seconds(9);
  });
  World::Close();
  EXPECT_TRUE(!World::FindComponent<Component>());
}
