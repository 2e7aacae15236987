// Tests loading and closing scenes, and the calls between them.
#include "engine/scene/Layout.h"
#include "game/core/CoreTest.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/SceneKeepAlive.h"
#include "game/framework/UIMotionUtility.h"

using namespace Halvo;

static std::string trace;

struct Room : BasePresenter {
  std::string name;
  void Describe(auto& field) { field("scene", name); }
  std::string SceneName() const override { return name; }
  void OnInitialize() override {
    trace += name + "+";
    if (name == "Faq") throw std::runtime_error("thrown by a test");
  }
  void Close() override {
    trace += name + "-";
    if (name == "Setting") return Host().Destroy();
    Leave();  // the scene is already being closed
  }
  void Leave() { Main().CloseScene(ProjectScene::Parse(name)); }
  void SetOpen(bool on) { _isOpen = on; }
  void Say(int number) { trace += name + std::to_string(number); }
  std::string Ask() { return "answer of " + name; }
  void Publish(MethodTable& methods) override {
    BasePresenter::Publish(methods);
    methods.Add("Say", *this, &Room::Say);
    methods.Add("Ask", *this, &Room::Ask);
    methods.Add("Leave", *this, &Room::Leave);
  }
  using BasePresenter::Pipe;
  using BasePresenter::PipeWakeIfNotRunning;
};

class Framework : public CoreTest {
 protected:
  void SetUp() override {
    ComponentRegistry::Instance().Add<Room>("Room");
    for (const char* name : {"Area", "Quest", "Faq", "Setting"}) {
      Files::Write(Folder + "/layouts/" + name + ".xml",
                   StringUtility::join("<scene><node><Room scene=\"", name, "\"/></node></scene>"));
    }
    Files::Write(Folder + "/layouts/Bbs.xml", "<scene><node/></scene>");  // a scene without presenter
    trace.clear();
  }
};

TEST_F(Framework, OpensScenesOneByOneAndPassesOnCalls) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Quest", "Say", {1}}, false);  // this call is dropped, since the scene isn't loaded
  root.PipeScene({"Quest", "Say", {1}}, true);
  root.PipeScene({"Area", "Say", {2}}, true);
  root.PipeScene({"Quest", "Say", {"no number"}}, true);
  root.PipeScene({"Quest", "Nothing"}, true);
  root.PipeScene({"Quest", "Say", {3}}, true);
  EXPECT_TRUE(trace.empty());
  RunUntil([&] { return trace.ends_with("Area2"); });
  EXPECT_EQ(trace, "Quest+Quest1Quest3Area+Area2");
  EXPECT_EQ(root.ReciprocateScene({"Quest", "Ask"}).As<std::string>(), "answer of Quest");
  EXPECT_TRUE(root.ReciprocateScene({"Faq", "Ask"}).IsNull());

  RunFrames(3);
  trace.clear();
  root.OpenScene(ProjectScene::Quest(), false);  // this scene is already loaded
  root.OpenScene(ProjectScene::Quest(), true);
  RunUntil([&] { return !root.IsLoadedScene(ProjectScene::Quest()); });
  EXPECT_EQ(trace, "Quest-");

  root.PipeScene({"Setting", "Say", {1}}, true);
  RunUntil([&] { return trace.ends_with("Setting1"); });
  RunFrames(3);
  const size_t open = Scenes::All().size();
  root.CloseScene(ProjectScene::Setting());  // the scene's presenter destroys itself
  RunFrames(3);
  EXPECT_EQ(Scenes::All().size(), open - 1);
}

TEST_F(Framework, ContinuesAfterScenesThatFailToLoad) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Nowhere", "Say", {1}}, true);  // there is no such layout
  root.PipeScene({"Bbs", "Say", {1}}, true);      // this scene has no presenter
  root.PipeScene({"Faq", "Say", {1}}, true);      // this scene throws while it is initialized
  root.PipeScene({"Setting", "Say", {4}}, true);
  RunUntil([&] { return trace.ends_with("Setting4"); });
  EXPECT_EQ(trace, "Faq+Faq-Setting+Setting4");
  EXPECT_EQ(Scenes::All().size(), 1u);
}

TEST_F(Framework, ScenesMayCloseAtAnyTime) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Quest", "Leave"}, true);  // this scene closes as soon as it has loaded
  root.PipeScene({"Quest", "Say", {1}}, true);
  RunUntil([] { return trace == "Quest+Quest-"; });
  root.PipeScene({"Quest", "Say", {2}}, true);  // this call arrives before the scene has finished loading
  RunUntil([] { return trace.ends_with("Quest+Quest2"); });
  World::FindComponent<Room>()->Host().Destroy();  // destroys the presenter without closing the scene
  root.PipeScene({"Quest", "Say", {3}}, true);
  RunUntil([] { return trace.ends_with("Quest+Quest3"); });

  trace.clear();
  for (int frame = 0; frame < 60; ++frame) {  // toggles the scenes very quickly
    root.OpenScene(frame % 3 ? ProjectScene::Quest() : ProjectScene::Area(), true);
    World::Step(0.03);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  RunFrames(5);
  root.PipeScene({"Quest", "Say", {4}}, true);
  root.PipeScene({"Area", "Say", {5}}, true);
  RunUntil([] { return trace.find("Quest4") != trace.npos && trace.find("Area5") != trace.npos; });
}

TEST_F(Framework, ARestartAlsoClosesScenesThatAreLoading) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  root.PipeScene({"Area", "Say", {1}}, true);
  RunUntil([] { return trace == "Area+Area1"; });
  root.PipeScene({"Quest", "Say", {2}}, true);
  root.PipeScene({"Setting", "Say", {3}}, true);
  bool isClosed = false;
  Start(root, [&]() -> Task<> {
    std::vector<std::string> staying{"Main"};
    co_await root.CloseAllScenesBut(std::move(staying));
    isClosed = true;
  });
  RunUntil([&] { return isClosed; });
  EXPECT_EQ(trace.find_first_of("23"), trace.npos) << trace;
  EXPECT_TRUE(Scenes::All().empty());
}

TEST_F(Framework, ScenesOpenedAgainWhileTheyCloseStay) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Quest", "Say", {1}}, true);
  RunUntil([] { return trace == "Quest+Quest1"; });
  auto& room = *World::FindComponent<Room>();
  std::optional<SceneKeepAlive> answer(std::in_place, room);
  for (const bool isOpenedAgain : {true, false}) {
    room.SetOpen(false);
    root.CloseScene(ProjectScene::Quest());
    RunFrames(2);
    EXPECT_EQ(trace, "Quest+Quest1") << "the scene still waits for an answer";
    if (!isOpenedAgain) continue;
    room.SetOpen(true);
    answer.reset();
    RunFrames(2);
    EXPECT_EQ(trace, "Quest+Quest1");
    answer.emplace(room);
  }
  answer.reset();
  RunFrames(2);
  EXPECT_EQ(trace, "Quest+Quest1Quest-");
}

TEST_F(Framework, ASceneRunsWithoutTheRestOfTheGame) {
  Start(World::GlobalOwner(), [&]() -> Task<> { co_await Scenes::Load("Area"); });
  RunUntil([&] { return trace == "Area+"; });
  World::FindComponent<Room>()->PipeWakeIfNotRunning(ProjectScene::Quest(), "Say", 5);
  RunUntil([&] { return trace.ends_with("Quest5"); });
}

TEST_F(Framework, NotifiesScenesBeforeAnAreaOpens) {
  struct Root : MainPresenterMock {
    std::string calls;
    void PipeScene(PipeCommand command, bool force) override {
      calls += command.SceneName + (force ? "!" : "") + std::to_string(command.Args.size()) + " ";
    }
  };
  EXPECT_FALSE(UIMotionUtility::IsSelfArea());
  auto& root = Node::Create("root").Add<Root>();
  UIMotionUtility::SetMainPresenter(&root);
  UIMotionUtility::WillEnterArea(true);
  EXPECT_EQ(root.calls, "Area!0 AreaUI!0 InformationUI!0 GlobalUI!1 ");
  UIMotionUtility::SetMainPresenter(nullptr);
}

TEST_F(Framework, RotatesWithTheDeviceAndBack) {
  struct Phone : LocalDevice {
    using LocalDevice::LocalDevice;
    Orientation held = Orientation::FaceUp;
    int width = 1920, height = 1080;
    Orientation PhysicalOrientation() override { return held; }
    ScreenInfo Screen() override { return {.Width = width, .Height = height}; }
    void SetResolution(int w, int h, bool) override { width = w, height = h; }
  };
  const auto phone = std::make_shared<Phone>(DeviceSettings{.Root = Folder});
  Device::Use(phone);
  phone->SetScreenOrientation(Orientation::LandscapeRight);
  RotateUtility::DenyPortrait();
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::LandscapeRight);

  RotateUtility::AllowPortrait();
  RunFrames(10);
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::LandscapeRight) << "face up";
  phone->held = Orientation::PortraitUpsideDown;
  RunFrames(10);
  EXPECT_TRUE(phone->ScreenOrientation() == Orientation::Portrait && phone->height == 1920);
  phone->held = Orientation::FaceDown;
  RotateUtility::DenyPortrait();
  EXPECT_TRUE(phone->ScreenOrientation() == Orientation::LandscapeRight && phone->width == 1920);
  RunFrames(2);
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::Auto);
}
