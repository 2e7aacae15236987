// Tests of the gacha with simulated server replies.
#include "game/core/services/VeskClock.h"
#include "game/features/gacha/GachaPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

std::string Items(int count, const std::string& rarity = "rare") {
  std::string items;
  for (int i = 0; i < count; ++i) {
    items += (i ? "," : "") + (R"({"code":"furniture_)" + std::to_string(i) + R"(","name":"もの","rarity":")" + rarity +
                               R"(","single":{"normal":"0.25"},"double":{"normal":"0.5"}})");
  }
  return "[" + items + "]";
}

struct Sample {
  std::string Code = "gacha_1", More = "";
  int Single = 5, Played = 1, Count = 3;

  std::string Json() const {
    return R"({"code":")" + Code + R"(","gachaCode":")" + Code + R"(","name":"きの ガチャ","playedCount":)" +
           std::to_string(Played) +
           R"(,"tesselCoin":{"balance":50},"lune":{"balance":1},"payment":[{"times":1,"price":)" +
           std::to_string(Single) +
           R"(,"originalPrice":5,"isEnableLune":true},{"times":10,"price":45,"originalPrice":50}],"items":)" +
           Items(Count) + More + "}";
  }
};

std::string Top(const std::vector<Sample>& gachas) {
  std::string list;
  for (auto& gacha : gachas) list += (list.empty() ? "" : ",") + gacha.Json();
  return R"({"tesselCoin":{"balance":50},"lune":{"balance":1},"list":[)" + list + "]}";
}

std::string Drawn(int count, int played = 11) {
  return R"({"gachaCode":"gacha_1","playedCount":)" + std::to_string(played) +
         R"(,"payment":[{"times":1,"price":7},{"times":10,"price":45}],"items":)" + Items(count) + R"(,"nextItems":)" +
         Items(3) + "}";
}

class GachaTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    ITextureLoader::CreateForView = {};  // don't load pictures
    Answers["exchange.lunepart.detail"] = R"({"lunepart":25,"needparts":10})";
    Answers["gacha.top"] = Top({{}, {.Code = "gacha_hello_2"}});
  }
  void OpenAll(const std::string& offer = "") {
    Open("Gacha", "Open", "", false, offer);
    Wait(2);
  }
  static Node& Part(const char* name) { return *World::FindNode(name); }
  static Node& Part(const char* parent, const char* name) { return *World::FindNode(parent)->Find(name); }
  static bool IsSeen(const char* name) { return World::FindNode(name) && World::FindNode(name)->ActiveInTree(); }
  static std::string Text(Node& node) { return node.Get<YRText>()->Text(); }
  int Asked(std::string_view command) const {
    return int(std::ranges::count_if(Sent, [&](auto& sent) { return sent.starts_with(command); }));
  }
  void SetGems(int count) {
    auto status = std::make_shared<UserStatusData>();
    status->TesselCoin->Balance = count;
    Main->Model.SetUserStatusData(status);
  }
  /// Draws ten items. Calls the handler twice, as a double tap does.
  void DrawTen() {
    Tap(Part("currentGachaView", "useConsecutiveGemButton"));
    Wait(0.3);
    Tap(Part("confirmView", "buyButton"));
    RequestAgain();
  }
  void RequestAgain() { World::FindComponent<GachaView>()->ConfirmView().OnClickBuy(false, true); }
  /// Draws once, and waits until the player can choose.
  void DrawOne() {
    Answers["gacha.buy"] = Drawn(2, 2);
    Tap(Part("currentGachaView", "useGemButton"));
    Wait(0.3);
    Tap(Part("confirmView", "buyButton"));
    RunUntil([] { return IsSeen("rightItem"); });
    Wait(0.3);
  }
};

}  // namespace

TEST(GachaWords, DiscountsAndRemainingTimesAreFormatted) {
  for (auto [price, original, percent] : {std::tuple(700, 1000, 30), {3, 8, 62}, {1, 8, 88}, {5, 5, 0}, {5, 0, 0}}) {
    EXPECT_EQ(GachaUtility::Discount(price, original), percent) << price;
  }
  const double now = double(Time::ToMilliseconds(VeskClock::UtcNow()));
  for (auto [seconds, text, over] :
       std::initializer_list<std::tuple<double, const char*, bool>>{{26 * 3600, "", false},
                                                                    {3 * 3600 + 1200, "あと3時間", false},
                                                                    {45 * 60 + 7.9, "あと45:07", false},
                                                                    {500, "あとわずか", false},
                                                                    {-1, "期間終了", true}}) {
    bool isEnd = true;
    EXPECT_EQ(GachaListView::GetRestTime(now + seconds * 1000, isEnd), text);
    EXPECT_EQ(isEnd, over) << text;
  }
}

TEST_F(GachaTest, ListsThePersonalOfferFirst) {
  Answers["gacha.top"] = Top({{}, {.Code = "gacha_hello_2", .More = R"(,"label":"target")", .Single = 0, .Played = 0}});
  OpenAll("gacha_hello");
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
  EXPECT_TRUE(IsSeen("freeGemButton") && !Part("currentGachaView", "useGemButton").Active());
  EXPECT_EQ(Text(Part("ribbonLabel")), "あなただけ！");
  const auto banners = Part("gachaListView").FindAllInSubtree<GachaListBanner>(false);
  ASSERT_EQ(banners.size(), 2u);
  EXPECT_EQ(Text(*banners[0]->Host().Find("labelBackground/label")), "10％OFF");
  EXPECT_EQ(Text(*banners[1]->Host().Find("labelBackground/label")), "初回無料");
  EXPECT_TRUE(banners[1]->IsSelected());
  Tap(*banners[0]);
  EXPECT_TRUE(IsSeen("useGemButton") && !IsSeen("freeGemButton"));
  SetGems(10);
  EXPECT_TRUE(Part("currentGachaView", "useGemButton").Active());
  EXPECT_TRUE(Part("currentGachaView", "buyConsecutiveGemButton").Active())
      << "visible though the gems don't suffice for ten draws";
}

TEST_F(GachaTest, TenDrawsArePaidOnceAndShowTheirPrizes) {
  Answers["gacha.top"] =
      Top({{.More = R"(,"bonusList":[{"type":"item","code":"a","count":1},{"type":"item","code":"b","count":11}])"}});
  OpenAll();
  DrawTen();
  EXPECT_EQ(Asked("gacha.buy"), 1);
  TakeCalls();
  ASSERT_TRUE(Answer("gacha.buy", Drawn(9)));  // one item less than expected
  RunFrames(1);
  const auto calls = TakeCalls();
  EXPECT_EQ(std::ranges::count_if(calls, [](auto& one) { return one.starts_with("GlobalUI.ReservationDropItem"); }), 10)
      << "nine prizes and a bonus item";
  EXPECT_THAT(calls, testing::IsSupersetOf({"Main.RequestUserInformationGet", "GlobalUI.RequestTargetGachaCheck"}));
  EXPECT_FALSE(IsSeen("closeButton"));
  RunUntil([] { return IsSeen("retryButton"); });
  EXPECT_EQ(World::FindComponent<GachaView>()->CurrencyView().GetGem(), 5)
      << "subtracts the price of this draw, not that of the next one";
  EXPECT_TRUE(IsSeen("item8") && !IsSeen("item9"));
  Tap(Part("consecutiveResultView", "backButton"));
  EXPECT_TRUE(IsSeen("currentGachaView") && !IsSeen("consecutiveResultView"));
}

TEST_F(GachaTest, OneOfTwoPrizesCanBeChosenOnce) {
  OpenAll();
  DrawOne();
  TakeCalls();
  Tap(Part("rightItem"));
  Wait(0.3);
  Tap(Part("rightChoiceButton"));
  Tap(Part("leftItem"));
  EXPECT_FALSE(IsSeen("leftChoiceButton")) << "hidden while the choice is sent";
  EXPECT_THAT(Sent, Contains(R"(gacha.select:{"index":1})"));
  ASSERT_TRUE(Answer("gacha.select", "!gacha.invalidParams"));
  Wait(0.1);
  EXPECT_TRUE(IsSeen("rightChoiceButton")) << "the player can choose again";
  Tap(Part("rightChoiceButton"));
  ASSERT_TRUE(
      Answer("gacha.select", R"({"code":"furniture_1","name":"やたい","rarity":"rare","currentBonus":{"code":"c"}})"));
  RunUntil([] { return IsSeen("resultView"); });
  EXPECT_EQ(Text(Part("itemLabel")), "やたい");
  EXPECT_EQ(Asked("gacha.select"), 2);
  const auto calls = TakeCalls();
  EXPECT_EQ(std::ranges::count_if(calls, [](auto& one) { return one.starts_with("GlobalUI.ReservationDropItem"); }), 2);
}

TEST_F(GachaTest, ResumesAChoiceAfterALostConnection) {
  OpenAll();
  DrawTen();
  ASSERT_TRUE(Answer("gacha.buy", "!lost"));
  Wait(0.2);
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  const std::string term = R"(,"term":{"end":)" + std::to_string(now + 60'000) + "}";
  Answers["gacha.top"] = Top({{}, {.Code = "gacha_2", .More = R"(,"hasSelectList":true)" + term}});
  Answers["gacha.selectlist"] = Drawn(2);
  Tap(Part("currentGachaView", "useGemButton"));  // before the scene is asked to reload its data
  Wait(0.3);
  Tap(Part("confirmView", "buyButton"));
  RequestRefetch();
  EXPECT_EQ(Asked("gacha.top"), 2);
  RunUntil([] { return IsSeen("leftItem"); });
  EXPECT_EQ(Asked("gacha.buy"), 1);
  VeskClock::Adjust(now + 60'000);
  Wait(1.1);
  const auto banners = World::FindComponent<GachaView>()->GachaListView().Host().FindAllInSubtree<GachaListBanner>();
  EXPECT_EQ(Text(*banners[1]->Host().Find("balloonImage/countText")), "期間終了");
  VeskClock::Adjust(now);
}

TEST_F(GachaTest, LoadsAgainAfterAChoiceWithoutReply) {
  OpenAll();
  DrawOne();
  Tap(Part("rightItem"));
  Wait(0.3);
  Tap(Part("rightChoiceButton"));
  ASSERT_TRUE(Answer("gacha.select", "!cluster.timeout"));
  RunUntil([&] { return Asked("gacha.top") == 2; });
  RunUntil([] { return IsSeen("currentGachaView"); });
  Wait(2);

  DrawOne();
  Tap(Part("rightItem"));
  Wait(0.3);
  Tap(Part("rightChoiceButton"));
  ASSERT_TRUE(Answer("gacha.select", "!gacha.noStatus")) << "the server already has a choice";
  Answers["gacha.top"] = "!cluster.timeout";
  RunUntil([] { return IsSeen("currentGachaView") && IsSeen("closeButton"); });
  Answers["gacha.top"] = "!server.error";  // the former data is not valid any more
  RunUntil([&] { return !Main->IsLoadedScene(ProjectScene::Gacha()); });
}

TEST_F(GachaTest, LoadsAgainWhenAGachaEnds) {
  OpenAll();
  DrawTen();
  ASSERT_TRUE(Answer("gacha.buy", "!item.noStock"));
  RunFrames(2);
  EXPECT_TRUE(!IsSeen("currentGachaView") && IsSeen("closeButton"));
  EXPECT_EQ(Asked("gacha.top"), 1);
  RequestAgain();
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  Answers["gacha.top"] = Top({{}, {.More = R"(,"term":{"end":)" + std::to_string(now + 60'000) + "}"}});
  ASSERT_TRUE(Answer("gacha.buy", "!shop.termEnd"));
  RunUntil([&] { return Asked("gacha.top") == 2; });
  RunUntil([] { return IsSeen("currentGachaView"); });
  Wait(2);
  EXPECT_EQ(Asked("gacha.top"), 2);

  VeskClock::Adjust(now + 70'000);
  Answers["gacha.top"] = Top({{}});
  Wait(1.1);
  EXPECT_EQ(Asked("gacha.top"), 3);
  RunUntil([] {
    return World::FindComponent<GachaView>()->GachaListView().Host().FindAllInSubtree<GachaListBanner>().size() == 1;
  });
  VeskClock::Adjust(now);
}

TEST_F(GachaTest, CountsDownAnOfferStartedByADraw) {
  OpenAll();
  DrawTen();
  const int64_t end = Time::ToMilliseconds(VeskClock::UtcNow()) + 60'000;
  std::string drawn = Drawn(10);
  drawn.insert(1, R"("label":"target","term":{"end":)" + std::to_string(end) + "},");
  ASSERT_TRUE(Answer("gacha.buy", drawn));
  RunFrames(2);
  const auto banners = World::FindComponent<GachaView>()->GachaListView().Host().FindAllInSubtree<GachaListBanner>();
  EXPECT_EQ(Text(*banners.front()->Host().Find("balloonImage/countText")), "あとわずか");
}

TEST_F(GachaTest, ClosesWhileADrawIsPendingAndWithoutAList) {
  OpenAll();
  DrawTen();
  // As after a lost connection, when a choice is open.
  Call("SetWaitCommand", std::string("gacha.list"), OrderedMap<CallValue>());
  TakeCalls();
  Tap(Part("closeButton"));
  Answer("gacha.buy", Drawn(10));
  const auto isClosed = [&] { return !Main->IsLoadedScene(ProjectScene::Gacha()); };
  RunUntil(isClosed);
  auto calls = TakeCalls();
  EXPECT_THAT(calls, Contains("AreaUI.SetShowUIMode"));
  EXPECT_THAT(calls, Not(Contains(StartsWith("GlobalUI.ReservationDropItem"))));

  RunFrames(3);
  Answers["gacha.list"] = "!gacha.notExist";
  Open("Gacha", "Open", "gacha_gone", false, "");
  RunUntil(isClosed);
  calls = TakeCalls();
  EXPECT_THAT(calls, Contains("CommonUI.HideLoading,True"));
  EXPECT_THAT(calls, Contains(StartsWith("CommonUI.ShowErrorToast")));
}

TEST_F(GachaTest, CreatesOnlyVisibleDetails) {
  Answers["gacha.top"] = Top({{.Count = 300}});
  OpenAll();
  Tap(Part("currentGachaView", "detailButton"));
  Wait(1);
  Node& detail = Part("detailView");
  const size_t cells = detail.FindAllInSubtree<GachaItemThumbnail>(false).size();
  EXPECT_TRUE(cells >= 10 && cells < 60) << cells;
  EXPECT_THAT(Text(Part("itemTotalRateText")), HasSubstr("レア : 150%"));
  World::FindComponent<GachaDetailWindow>()->Host().Find("scroll")->Get<YRScroll>()->SetVerticalScrollPosition(0.4f);
  Wait(1);
  EXPECT_GT(detail.FindAllInSubtree<GachaItemRate>(false).size(), 5u);
  Tap(*detail.Find("closeButton"));
  EXPECT_FALSE(detail.Active());
}

TEST_F(GachaTest, HidesTheBalancesBehindTheDetails) {
  Answers["gacha.top"] = Top({{.More = R"(,"bonusList":[{"type":"item","code":"a","count":3}])", .Played = 0}});
  OpenAll();
  EXPECT_TRUE(IsSeen("detailView") && !IsSeen("gemBar"));
  Tap(*Part("detailView").Find("closeButton"));
  EXPECT_TRUE(!IsSeen("detailView") && IsSeen("gemBar"));
}

TEST_F(GachaTest, RunePartsBecomeRunes) {
  OpenAll();
  Tap(Part("lunePartButton"));
  Wait(0.3);
  Tap(Part("exchangeButton"));
  Tap(Part("exchangeButton"));
  EXPECT_EQ(Asked("exchange.lunepart:"), 1);
  ASSERT_TRUE(Answer("exchange.lunepart", R"({"balance":3})"));
  RunFrames(1);
  EXPECT_EQ(World::FindComponent<GachaView>()->CurrencyView().GetLune(), 3);
  EXPECT_FALSE(IsSeen("lunePartView"));
  Tap(Part("lunePartButton"));
  EXPECT_EQ(Asked("exchange.lunepart.detail"), 2) << "requested again, since parts were exchanged";
}

TEST_F(GachaTest, WaitingForTheServerDoesNotCountAsOpen) {
  Open("Gacha", "SetWaitCommand", "gacha.list",
       OrderedMap<CallValue>());  // the server reports an open choice
  EXPECT_FALSE(Call("IsOpen").Or(true)) << "otherwise a forced return to the garden would wait for it";
  Call("Open", "", false, "");
  EXPECT_TRUE(Call("IsOpen").Or(false));
}

/// Away from home, the connection breaks during a draw. At home the loading screen waits for the open choice.
TEST_F(GachaTest, OpensAgainAtHomeForAnOpenChoice) {
  struct Account final : PlatformService {
    AsyncResult<std::string> Call(std::string, std::string) override {
      const AsyncResult<std::string> answer;
      answer(R"({"user":{"token":"x"}})");
      return answer;
    }
  };
  const auto phone = std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder});
  phone->Connect(Device::Service::Account, std::make_shared<Account>());
  Device::Use(phone);
  OpenAll();
  DrawTen();
  ASSERT_TRUE(Answer("gacha.buy", "!disconnected"));
  RunFrames(2);
  Answers.erase("gacha.top");
  Call("SetWaitCommand", "gacha.list", OrderedMap<CallValue>{{"gachaCode", std::string("gacha_1")}});
  RequestRefetch();  // loads the lists, behind the loading screen of the journey
  TakeCalls();
  Call("WaitToRequest");
  RunUntil([&] { return Asked("gacha.top") == 3; });
  Answers["gacha.selectlist"] = Drawn(2);
  const std::string top = Top({{.More = R"(,"hasSelectList":true)", .Single = 9}, {.Code = "gacha_2"}});
  for (int request = 2; request <= 3; ++request) ASSERT_TRUE(Answer("gacha.top", top));
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
  RunUntil([] { return IsSeen("leftItem"); });
}

TEST_F(GachaTest, SkeletonsStayBetweenTheCanvases) {
  OpenAll();
  auto& canvases = SceneCanvasManager::Instance();
  const auto orders = [&] {
    std::vector<int> all;
    for (auto* const skel : World::FindComponent<GachaView>()->Host().FindAllInSubtree<YRSkel>())
      all.push_back(skel->SortingOrder() - canvases.GetSortingOrder("Gacha", 0));
    return all;
  };
  const auto before = orders();
  const int place = canvases.GetSortingOrder("Gacha", 0);
  canvases.ManageSortingOrder("Template");
  canvases.FrontToScene("Template", "Gacha");
  canvases.UpdateSortingOrderAll();
  EXPECT_NE(canvases.GetSortingOrder("Gacha", 0), place);
  EXPECT_EQ(orders(), before);
}
