// Scenes that open over each other, the calls between them, the order of their canvases, their locks and jobs.
#include "engine/scene/Layout.h"
#include "game/core/CoreTest.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/MotionNotices.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/core/services/Watcher.h"
#include "game/core/services/StringUtility.h"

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
    Leave();  // is on its way already
  }
  void Leave() { Main().CloseScene(ProjectScene::Parse(name)); }
  void Say(int number) { trace += name + std::to_string(number); }
  std::string Ask() { return "answer of " + name; }
  void Publish(Calls& calls) override {
    BasePresenter::Publish(calls);
    calls.Add("Say", *this, &Room::Say);
    calls.Add("Ask", *this, &Room::Ask);
    calls.Add("Leave", *this, &Room::Leave);
  }
  using BasePresenter::Pipe;
  using BasePresenter::PipeWakeIfNotRunning;
};

class Framework : public CoreTest {
 protected:
  void SetUp() override {
    Kinds::All().Add<Room>("Room");
    for (const char* name : {"Area", "Quest", "Faq", "Setting"}) {
      Files::Write(Folder + "/layouts/" + name + ".xml",
                   StringUtility::join("<scene><node><Room scene=\"", name, "\"/></node></scene>"));
    }
    Files::Write(Folder + "/layouts/Bbs.xml", "<scene><node/></scene>");  // nobody will register there
    trace.clear();
  }
};

TEST_F(Framework, OpensScenesOneByOneAndCarriesCalls) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Quest", "Say", {1}}, false);  // dropped
  root.PipeScene({"Quest", "Say", {1}}, true);
  root.PipeScene({"Area", "Say", {2}}, true);
  root.PipeScene({"Quest", "Say", {"no number"}}, true);
  root.PipeScene({"Quest", "Nothing"}, true);
  root.PipeScene({"Quest", "Say", {3}}, true);
  EXPECT_TRUE(trace.empty());
  PlayUntil([&] { return trace.ends_with("Area2"); });
  EXPECT_EQ(trace, "Quest+Quest1Quest3Area+Area2");
  EXPECT_EQ(root.ReciprocateScene({"Quest", "Ask"}).As<std::string>(), "answer of Quest");
  EXPECT_TRUE(root.ReciprocateScene({"Faq", "Ask"}).None());

  Play(3);
  trace.clear();
  root.OpenScene(ProjectScene::Quest(), false);  // is there
  root.OpenScene(ProjectScene::Quest(), true);
  PlayUntil([&] { return !root.IsLoadedScene(ProjectScene::Quest()); });
  EXPECT_EQ(trace, "Quest-");

  root.PipeScene({"Setting", "Say", {1}}, true);
  PlayUntil([&] { return trace.ends_with("Setting1"); });
  Play(3);
  const size_t open = Scenes::All().size();
  root.CloseScene(ProjectScene::Setting());  // whose presenter takes itself away
  Play(3);
  EXPECT_EQ(Scenes::All().size(), open - 1);
}

TEST_F(Framework, GoesOnAfterScenesThatFail) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Nowhere", "Say", {1}}, true);  // there is no such layout
  root.PipeScene({"Bbs", "Say", {1}}, true);      // has no presenter
  root.PipeScene({"Faq", "Say", {1}}, true);      // fails while it begins
  root.PipeScene({"Setting", "Say", {4}}, true);
  PlayUntil([&] { return trace.ends_with("Setting4"); });
  EXPECT_EQ(trace, "Faq+Faq-Setting+Setting4");
  EXPECT_EQ(Scenes::All().size(), 1u);
}

TEST_F(Framework, ScenesCloseWheneverTheyLike) {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  World::Step(0.03);
  root.PipeScene({"Quest", "Leave"}, true);  // as soon as it is there
  root.PipeScene({"Quest", "Say", {1}}, true);
  PlayUntil([] { return trace == "Quest+Quest-"; });
  root.PipeScene({"Quest", "Say", {2}}, true);  // before its loading has ended
  PlayUntil([] { return trace.ends_with("Quest+Quest2"); });
  World::First<Room>()->Host().Destroy();  // all by itself
  root.PipeScene({"Quest", "Say", {3}}, true);
  PlayUntil([] { return trace.ends_with("Quest+Quest3"); });

  trace.clear();
  for (int frame = 0; frame < 60; ++frame) {  // a very impatient finger
    root.OpenScene(frame % 3 ? ProjectScene::Quest() : ProjectScene::Area(), true);
    World::Step(0.03);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  Play(5);
  root.PipeScene({"Quest", "Say", {4}}, true);
  root.PipeScene({"Area", "Say", {5}}, true);
  PlayUntil([] { return trace.find("Quest4") != trace.npos && trace.find("Area5") != trace.npos; });
}

TEST_F(Framework, ASceneRunsOnItsOwn) {
  Start(World::Root(), [&]() -> Task<> { co_await Scenes::Load("Area"); });
  PlayUntil([&] { return trace == "Area+"; });
  World::First<Room>()->PipeWakeIfNotRunning(ProjectScene::Quest(), "Say", 5);
  PlayUntil([&] { return trace.ends_with("Quest5"); });
}

TEST_F(Framework, TellsThatAnAreaIsAboutToOpen) {
  struct Root : MainPresenterMock {
    std::string told;
    void PipeScene(PipeCommand command, bool force) override {
      told += command.SceneName + (force ? "!" : "") + std::to_string(command.Args.size()) + " ";
    }
  };
  EXPECT_FALSE(UIMotionUtility::IsSelfArea());
  auto& root = Node::Create("root").Add<Root>();
  UIMotionUtility::SetMainPresenter(&root);
  UIMotionUtility::WillEnterArea(true);
  EXPECT_EQ(root.told, "Area!0 AreaUI!0 InformationUI!0 GlobalUI!1 ");
  UIMotionUtility::SetMainPresenter(nullptr);
}

TEST_F(Framework, TurnsWithTheDeviceAndBack) {
  struct Phone : LocalDevice {
    using LocalDevice::LocalDevice;
    Orientation held = Orientation::FaceUp;
    int width = 1920, height = 1080;
    Orientation HeldAs() override { return held; }
    ScreenFacts Screen() override { return {.Width = width, .Height = height}; }
    void SetResolution(int w, int h, bool) override { width = w, height = h; }
  };
  const auto phone = std::make_shared<Phone>(DeviceSettings{.Root = Folder});
  Device::Use(phone);
  phone->SetScreenOrientation(Orientation::LandscapeRight);
  RotateUtility::DenyPortrait();
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::LandscapeRight);

  RotateUtility::AllowPortrait();
  Play(10);
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::LandscapeRight) << "face up";
  phone->held = Orientation::PortraitUpsideDown;
  Play(10);
  EXPECT_TRUE(phone->ScreenOrientation() == Orientation::Portrait && phone->height == 1920);
  phone->held = Orientation::FaceDown;
  RotateUtility::DenyPortrait();
  EXPECT_TRUE(phone->ScreenOrientation() == Orientation::LandscapeRight && phone->width == 1920);
  Play(2);
  EXPECT_EQ(phone->ScreenOrientation(), Orientation::Auto);
}

TEST_F(Framework, WatchersHearOfEveryEnd) {
  Load<> asked;
  const auto work = [](Load<> load) -> Task<> { co_await load; };
  const auto done = std::make_shared<Watcher>(), ended = std::make_shared<Watcher>();
  bool seen = false;
  Start(World::Root(), Watch(work(asked), done));
  Running second = Start(World::Root(), Watch(work(asked), ended));
  Start(World::Root(), [&]() -> Task<> {
    co_await Watcher::Watch(done);
    seen = true;
  });
  second.End();
  EXPECT_TRUE(ended->IsComplete() && !done->IsComplete());
  asked.TryFail(std::make_exception_ptr(std::runtime_error("thrown by a test")));
  Play(2);
  EXPECT_TRUE(done->IsComplete() && seen);
}

// ---- canvases

static std::vector<Canvas*> Register(SceneCanvasManager& manager, const std::string& scene, int count) {
  manager.ManageSortingOrder(scene);
  std::vector<Canvas*> canvases;
  for (int i = 0; i < count; ++i) {
    canvases.push_back(&Node::Create(scene).Add<Canvas>());
    manager.SetSortingOrder(scene, *canvases.back());
  }
  return canvases;
}

TEST_F(Framework, CanvasesHaveTheirOrder) {
  auto& manager = SceneCanvasManager::Instance();
  for (auto [scene, count] : std::vector<std::pair<const char*, int>>{
           {"Main", 3}, {"Area", 1}, {"AreaUI", 4}, {"GlobalUI", 6}, {"InformationUI", 1}, {"CommonUI", 10}, {"Quest", 3}}) {
    Register(manager, scene, count);
  }
  struct Case {
    const char* scene;
    int canvas, order;
  };
  for (auto& [scene, canvas, order] : std::vector<Case>{{"Main", 2, 2},
                                                        {"Area", 0, 10},
                                                        {"AreaUI", 1, 21},
                                                        {"InformationUI", 0, 30},
                                                        {"GlobalUI", 0, 40},
                                                        {"GlobalUI", 5, 45},
                                                        {"AreaUI", 2, 46},  // lifted over the status
                                                        {"AreaUI", 3, 47},
                                                        {"Quest", 0, 50},
                                                        {"CommonUI", 9, 69},
                                                        {"Faq", 0, 0}}) {
    EXPECT_EQ(manager.GetSortingOrder(scene, canvas), order) << scene << " " << canvas;
  }
  EXPECT_EQ(SceneCanvasManager::GetCanvasName("GlobalUI", 5), "Front");
}

TEST_F(Framework, OneLockShowsTheDim) {
  auto& manager = SceneCanvasManager::Instance();
  const auto back = Register(manager, "Area", 2), front = Register(manager, "Quest", 2);
  const auto dim = [](const Canvas* canvas) {
    const Node* layer = canvas->Host().Find("lockLayer");
    return layer ? layer->Get<Image>()->Tint.a : -1;
  };
  manager.LockScreen("Area", 1, 0.6f);
  manager.LockScreen("Quest", 0, 0.3f);
  EXPECT_TRUE(dim(front[0]) == 0 && dim(back[1]) == 0.6f) << "it moves softly";
  Play(10);
  EXPECT_TRUE(dim(front[0]) == 0.6f && dim(back[1]) == 0);
  manager.LockScreen("Quest", 0, 0, true);  // the same lock; its own dim is fixed
  Play(10);
  EXPECT_TRUE(dim(front[0]) == 0 && dim(back[1]) == 0.6f);
  manager.UnlockScreen("Area", 3);  // takes another if none fits
  EXPECT_EQ(dim(back[1]), -1);
  manager.UnmanageSortingOrder("Quest");
  EXPECT_EQ(dim(front[0]), -1);

  bool done = false;
  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1, 0, [&] { done = true; });
  PlayUntil([&] { return done; });
  manager.UnlockFadeScreen("Area", 0, true, [&] { done = false; });
  EXPECT_TRUE(!done && dim(back[0]) == -1);

  manager.LockFadeScreen("Area", 0, 0, 1, 0);
  manager.UnlockFadeScreen("Area", 0);
  manager.LockScreen("Area", 0, 0.5f);  // while the curtain clears
  Play(20);
  EXPECT_EQ(dim(back[0]), 0.5f);
  manager.UnlockScreen("Area", 0);

  manager.LockFadeScreen("Area", 0, 0.3f, 0, 1, 0, [&] { manager.UnlockFadeScreen("Area", 0); });
  manager.LockFadeScreen("Area", 1, 0.3f, 0, 0.8f);  // cuts the other short
  Play(20);
  EXPECT_TRUE(dim(back[0]) == -1 && back[1]->Host().Children().back()->Get<Image>()->Tint.a == 0.8f);
}

// ---- jobs

TEST(VeskJobQueue, RunsBatchesInOrder) {
  std::string done;
  const auto say = [&](std::string what) {
    return std::make_shared<EmptyJob>([&done, what] { done += what; }, true);
  };
  VeskJobQueue queue(90);
  std::vector<EmptyJob*> waiting;
  const auto wait = [&] { return std::make_shared<EmptyJob>([&](EmptyJob& job) { waiting.push_back(&job); }, false); };
  queue.Register({say("a"), wait(), wait()});
  queue.Register(say("b"));
  queue.Execute();
  EXPECT_TRUE(done.empty() && queue.IsRunning());
  for (int i = 0; i < 4; ++i) World::Step(0.03);
  ASSERT_EQ(done, "a");
  queue.Interrupt({say("1"), say("2")});
  waiting[1]->Complete();
  EXPECT_EQ(done, "a");
  waiting[0]->Complete();
  EXPECT_EQ(done, "a12b");
  EXPECT_TRUE(queue.IsComplete() && queue.QueueCount() == 0);
}

TEST(VeskJobQueue, GoesOnAfterJobsThatFail) {
  std::string done;
  VeskJobQueue queue;
  const auto fail = [](const char* when) { throw std::runtime_error(when); };
  queue.Register(
      VeskBatch{std::make_shared<EmptyJob>([&] { fail("thrown by a test"); }, true),
                std::make_shared<EmptyJob>([&](EmptyJob& job) { job.Complete(), fail("when done"); }, false)});
  queue.Register(VeskBatch{});
  queue.Register(std::make_shared<EmptyJob>([&] { done += "a"; }, true));
  queue.Register(std::make_shared<EmptyJob>([&] { done += "b"; }, true));
  queue.Execute();
  EXPECT_EQ(done, "ab");
  EXPECT_TRUE(queue.IsComplete());

  auto brief = std::make_unique<VeskJobQueue>();
  brief->Register({std::make_shared<EmptyJob>([&] { brief.reset(); }, true), std::make_shared<WaitJob>(1)});
  brief->Execute();
  EXPECT_FALSE(brief);
}

TEST(VeskJobQueue, JobsMayEndWhenNobodyWaitsForThemAnyMore) {
  std::string done;
  auto queue = std::make_unique<VeskJobQueue>();
  std::vector<std::shared_ptr<EmptyJob>> late;
  const auto open = [&] { return late.emplace_back(std::make_shared<EmptyJob>([&done] { done += "."; }, false)); };
  const auto say = [&](char what) { return std::make_shared<EmptyJob>([&done, what] { done += what; }, true); };
  queue->Register(open());
  queue->Execute();
  queue->CancelAll();
  late[0]->Complete();
  queue->Register(VeskBatch{open(), open()});  // refilled
  queue->Register(say('a'));
  queue->Execute();
  late[0]->Complete();
  late[1]->Complete();
  EXPECT_EQ(done, "...") << "the cancelled one counts for nobody";

  queue->Pause();
  queue->Resume();  // before the paused batch has ended
  EXPECT_EQ(done, "...");
  late[2]->Complete();
  EXPECT_EQ(done, "...a");

  queue->Register(open());
  queue->Execute();
  queue = std::make_unique<VeskJobQueue>();
  late[3]->Complete();
  Owner ears;
  queue->OnStatusChanged().Changes(ears, [&] { queue.reset(); });  // as soon as it runs
  queue->Register(say('b'));
  queue->Execute();
  EXPECT_EQ(done, "...a.");
}

TEST(VeskJobQueue, KeepsBatchesForAnotherPass) {
  std::string done;
  VeskJobQueue queue;
  bool valid = true;
  const auto say = [&](std::string what) {
    auto job = std::make_shared<EmptyJob>([&done, what] { done += what; }, true);
    job->SetJobId(what);
    return job;
  };
  queue.Register(say("a"));
  queue.Register(std::make_shared<ValidateJob>([&] { return valid; }));
  queue.Register(say("b"));
  queue.Register(say("c"));
  queue.Execute(false, true);
  EXPECT_EQ(done, "abc");
  EXPECT_EQ(queue.JobIds(), std::vector<std::string>{"c"});
  valid = false;  // the batch after the question is passed over
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");

  queue.Pause();
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");
  queue.Resume();
  EXPECT_EQ(done, "abcacac");
}
