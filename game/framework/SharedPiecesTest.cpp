// Tests PagedSource, Throttle, and windows that lock what lies behind them.
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/async/AsyncResult.h"
#include "engine/device/LocalDevice.h"
#include "engine/ui/Image.h"
#include "game/core/CoreTest.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"
#include "game/framework/SceneCanvasManager.h"

using namespace Halvo;
using testing::ElementsAre;

namespace {

/// A list of consecutive numbers, three per page. The test decides when the replies arrive.
class PagedLists : public CoreTest {
 protected:
  struct Reply {
    std::vector<int> List;
    int Page = 0, Size = 0, Maxpage = 0, Total = 0;
  };
  using Page = std::shared_ptr<Reply>;

  void SetUp() override {
    CoreTest::SetUp();
    list.OnPage = [this](const Page& page) {
      std::string text = std::to_string(page->Page) + ":";
      for (const int one : page->List) text += " " + std::to_string(one);
      seen.push_back(text);
    };
    list.OnFailed = [this] { seen.push_back("failed"); };
  }
  PagedSource<Reply>::Request Of(int first, int count) {
    return [this, first, count](int page, int size) -> Task<Page> {
      asked.push_back(std::to_string(page) + "x" + std::to_string(size));
      const AsyncResult<> arrives;
      waits.push_back(arrives);
      co_await arrives;
      const auto reply = std::make_shared<Reply>();
      *reply = {{}, page, size, (count + size - 1) / size};
      for (int i = (page - 1) * size; i < std::min(count, page * size); ++i) reply->List.push_back(first + i);
      co_return reply;
    };
  }
  /// Lets all requested pages arrive, the latest first, and returns what the list has reported.
  std::vector<std::string> Arrive() {
    while (!waits.empty()) {
      const AsyncResult<> newest = waits.back();
      waits.pop_back();
      newest.TrySet();
      RunFrames(1);
    }
    return std::exchange(seen, {});
  }

  Node& owner = Node::Create("screen");
  PagedSource<Reply> list{owner, 3};
  std::vector<AsyncResult<>> waits;
  std::vector<std::string> asked, seen;
};

}  // namespace

TEST_F(PagedLists, LoadPageByPage) {
  list.Open(Of(0, 7));
  list.More();  // this call is ignored while the first page is loading
  EXPECT_THAT(Arrive(), ElementsAre("1: 0 1 2"));
  for (int i = 0; i < 4; ++i) {
    RunFrames(20);
    list.More();
    list.More();
    Arrive();
  }
  EXPECT_THAT(asked, ElementsAre("1x3", "2x3", "3x3")) << "the list has ended";
  EXPECT_FALSE(list.HasMore());

  RunFrames(20);
  list.Refresh();
  EXPECT_THAT(Arrive(), ElementsAre("1: 0 1 2", "2: 3 4 5", "3: 6"));
  EXPECT_EQ(asked.back(), "1x9");
}

TEST_F(PagedLists, ReloadAllPagesWhileTheEndIsVisible) {
  list.Open(Of(0, 12));
  Arrive();
  RunFrames(20);
  list.More();
  Arrive();
  list.OnPage = [this, note = list.OnPage](const Page& page) {
    note(page);
    list.More();
  };
  RunFrames(20);
  list.Refresh();
  EXPECT_THAT(Arrive(), ElementsAre("1: 0 1 2", "2: 3 4 5"));
  RunFrames(20);
  EXPECT_EQ(Arrive().front(), "3: 6 7 8");
}

TEST_F(PagedLists, LimitHugeNumbers) {
  Page got;
  list.OnPage = [&](const Page& page) { got = page; };
  list.Open([](int, int) -> Task<Page> {
    co_return std::make_shared<Reply>(Reply{{1, 2}, 2'000'000, 100'000'000, INT32_MAX, INT32_MAX});
  });
  RunFrames(1);
  ASSERT_TRUE(got);
  EXPECT_EQ(got->Page, 1);
  EXPECT_EQ(got->Size, 3);
  EXPECT_EQ(got->Total, MAX_LIST_TOTAL);
}

TEST_F(PagedLists, ListEachItemOnceIfTheOrderChanges) {
  std::vector<int> order{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
  list.Open([&](int page, int size) -> Task<Page> {
    const auto reply = std::make_shared<Reply>(Reply{{}, page, size, (int(order.size()) + size - 1) / size});
    for (int i = (page - 1) * size; i < std::min(int(order.size()), page * size); ++i) reply->List.push_back(order[i]);
    co_return reply;
  });
  const auto more = [&] {
    list.More();
    RunFrames(20);
  };
  RunFrames(1);
  list.Reorder();
  order = {0, 2, 3, 4, 5, 6, 7, 1, 8, 9};  // item 1 is no favourite any more
  more();
  more();
  list.Reorder();
  order = {4, 0, 2, 3, 5, 6, 7, 1, 9};  // item 4 has become a favourite, and item 8 has been removed
  more();
  more();
  EXPECT_THAT(seen, ElementsAre("1: 0 1 2", "2: 3 4 5", "3: 6 7 8", "4: 9"));
  EXPECT_FALSE(list.HasMore());
}

TEST_F(PagedLists, SkipNoItemsIfOthersAreRemoved) {
  std::vector<int> order{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
  std::vector<int> totals;
  list.OnPage = [&, note = list.OnPage](const Page& page) {
    note(page);
    totals.push_back(page->Total);
  };
  list.Open([&](int page, int size) -> Task<Page> {
    const int total = int(order.size());
    const auto reply = std::make_shared<Reply>(Reply{{}, page, size, (total + size - 1) / size, total});
    for (int i = (page - 1) * size; i < std::min(total, page * size); ++i) reply->List.push_back(order[i]);
    co_return reply;
  });
  RunFrames(1);
  for (const auto& next :
       {std::vector{0, 2, 3, 4, 5, 6, 7, 8, 9}, {0, 2, 3, 4, 5, 6, 7, 8, 9}, {0, 2, 4, 6, 7, 8, 9}}) {
    order = next;
    list.More();
    RunFrames(20);
  }
  EXPECT_THAT(seen, ElementsAre("1: 0 1 2", "2: 3 4 5", "3: 6 7 8", "4: 9"));
  EXPECT_THAT(totals, ElementsAre(10, 10, 10, 10)) << "removed items are still listed";
  EXPECT_FALSE(list.HasMore());
}

TEST_F(PagedLists, OnlyTheLatestRequestCounts) {
  for (const int first : {10, 20, 30}) list.Open(Of(first, 2));
  EXPECT_EQ(asked.size(), 1u) << "the other requests were too soon";
  RunFrames(20);
  EXPECT_EQ(asked.size(), 2u);
  EXPECT_THAT(Arrive(), ElementsAre("1: 30 31"));
  list.Open(Of(40, 2));
  RunFrames(20);
  list.Reset();
  EXPECT_THAT(Arrive(), ElementsAre());
}

TEST_F(PagedLists, CanBeRequestedAgainAfterAFailure) {
  list.Open(Of(0, 6));
  waits.back().TryFail(std::make_exception_ptr(std::runtime_error("refused")));
  waits.clear();
  RunFrames(20);
  EXPECT_THAT(std::exchange(seen, {}), ElementsAre("failed"));
  list.More();
  EXPECT_THAT(Arrive(), ElementsAre("1: 0 1 2"));
}

TEST_F(PagedLists, LoadWhenTheConnectionIsBack) {
  for (const int page : {1, 2}) {
    page == 1 ? list.Open(Of(0, 6)) : list.More();
    waits.back().TryFail(std::make_exception_ptr(std::runtime_error("disconnected")));
    waits.clear();
    RunFrames(20);
    EXPECT_THAT(std::exchange(seen, {}), ElementsAre("failed"));
    Refetch();
    EXPECT_THAT(Arrive(), ElementsAre(page == 1 ? "1: 0 1 2" : "2: 3 4 5"));
    RunFrames(20);
    Refetch();
    EXPECT_TRUE(waits.empty()) << "no answer was lost";
  }
}

TEST_F(PagedLists, AutomaticRequestsDontDelayThePlayers) {
  std::string calls;
  Throttle requests{2};
  const auto note = [&](const char* name) { return [&calls, name] { calls += name; }; };
  requests.RunIfFree(note("a"));
  requests.RunIfFree(note("b"));  // this request is dropped, since it comes too soon
  EXPECT_TRUE(requests.Run(owner, note("c")));
  EXPECT_FALSE(requests.Run(owner, note("d")));
  EXPECT_EQ(calls, "ac");
  RunFrames(int(2.1 / FRAME));
  requests.RunIfFree(note("e"));  // this request is dropped, since the player's request has just been sent
  EXPECT_EQ(calls, "acd");
}

namespace {

class SceneWindows : public CoreTest {
 protected:
  void SetUp() override {
    CoreTest::SetUp();
    auto& manager = SceneCanvasManager::Instance();
    manager.ManageSortingOrder("Gacha");
    for (Canvas*& canvas : canvases) {
      canvas = &Node::Create("canvas").Add<Canvas>();
      manager.SetSortingOrder("Gacha", *canvas);
    }
  }
  static int Locks(const Canvas& canvas) {
    return int(std::ranges::count_if(canvas.Host().Children(), [](auto& child) { return child->Name == "lockLayer"; }));
  }

  std::array<Canvas*, 2> canvases{};
};

/// Which overlays the root presenter shows while a shop opens, by the answer of the account service.
TEST_F(SceneWindows, LoadedShopsOpenWithoutALoadingScreen) {
  struct Root final : MainPresenterMock {
    std::string Methods;
    bool IsLoadedScene(const ProjectScene&) const override { return true; }
    void PipeScene(PipeCommand command, bool) override { Methods += std::string(command.MethodName) + " "; }
  };
  struct Account final : PlatformService {
    AsyncResult<std::string> Answer;
    AsyncResult<std::string> Call(std::string, std::string) override { return Answer; }
  };
  struct Caller final : SceneCalls {
    explicit Caller(IMainPresenter& main) : _main(main) {}
    IMainPresenter& Main() const override { return _main; }
    using SceneCalls::OpenShopBehindLoading;

   private:
    IMainPresenter& _main;
  };
  const auto device = std::make_shared<LocalDevice>(DeviceSettings{.Root = std::filesystem::temp_directory_path()});
  const auto account = std::make_shared<Account>();
  device->Connect(Device::Service::Account, account);
  Device::Use(device);
  auto& root = Node::Create("root").Add<Root>();
  const ProjectScene& gacha = ProjectScene::Gacha();
  const auto open = [&] { return PipeCommand(gacha, "Open"); };
  account->Answer("{}");
  Caller(root).OpenShopBehindLoading(gacha, open);
  RunFrames(3);
  EXPECT_EQ(std::exchange(root.Methods, ""), "Open ");
  account->Answer = AsyncResult<std::string>();
  Caller(root).OpenShopBehindLoading(gacha, open);
  RunUntil([&] { return !root.Methods.empty(); });
  EXPECT_EQ(root.Methods, "HoldLoading ") << "a slow connection needs the loading screen";
  account->Answer("{}");
  RunFrames(3);
  EXPECT_EQ(root.Methods, "HoldLoading ReleaseLoading Open ");
}

}  // namespace

TEST_F(SceneWindows, RemoveOnlyTheirOwnLocks) {
  using Place = SceneCanvas::Gacha;
  auto& manager = SceneCanvasManager::Instance();
  auto &confirm = Node::Create("confirm").Add<BaseUIComponent>(),
       &detail = Node::Create("detail").Add<BaseUIComponent>();
  ModalOpener first, second;
  first.Open(confirm, Place::Back);
  second.Open(detail, Place::Back);
  second.Open(detail, Place::Back);
  EXPECT_TRUE(Locks(*canvases[0]) == 2 && detail.IsActive());
  manager.UnlockScreen("Gacha", 0);
  manager.UnlockScreen("Gacha");
  manager.UnlockFadeScreen("Gacha", 0, true);
  EXPECT_EQ(Locks(*canvases[0]), 2) << "only its own key removes the lock";

  manager.LockScreen("Gacha", 1);
  second.Close();
  second.Close();
  EXPECT_TRUE(!detail.IsActive() && Locks(*canvases[0]) == 1 && Locks(*canvases[1]) == 1);
  first.Close();
  EXPECT_TRUE(Locks(*canvases[0]) == 0 && Locks(*canvases[1]) == 1);

  first.Open(confirm, Place::Back);
  manager.UnmanageSortingOrder("Gacha");
  first.Close();  // the window's lock was removed with its scene
  EXPECT_FALSE(first.IsOpen());
}
