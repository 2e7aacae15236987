// Tests of the notices: the guided tour of the first login, and opening them later.
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/notices/AppriseView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;
using testing::Not;

namespace {

class NoticesTest : public SceneTest {
 protected:
  static constexpr const char* BONUS =
      R"({"step":1,"list":[{"type":"coin","value":10},{"type":"item","code":"seed","value":2},{}]})";

  void SetUp() override {
    SceneTest::SetUp();
    news = std::make_shared<InformationNewsData>();
    Replies["InformationUI.GetInformationNews"] = news;
    Answers = {{"announce.list", "{}"}, {"announcelp.list", "{}"}, {"gift.list", "{}"}, {"loginbonus.get", "{}"}};
  }
  template <class T> static std::shared_ptr<T> Read(const std::string& json) {
    return ReadResponse<T>(*Json::Parse(json));
  }

  void OpenNotices(const char* form = "ShowPanel") {
    if (form == std::string("ShowPanel")) Open("Apprise", "ShowPanel", false);
    else Open("Apprise", std::string(form));
    view = World::FindComponent<AppriseView>();
  }
  /// Returns the tabs with their badges. The chosen one is in brackets.
  std::string Tabs() const {
    std::string all;
    for (auto* tab : World::FindNode("window")->FindAllInSubtree<YRTab>()) {
      const Node& mark = *tab->Host().Find("notificationIcon");
      std::string text = tab->Host().Find("button/label")->Get<YRText>()->Text();
      if (mark.Active()) text += mark.Find("notificationText")->Get<YRText>()->Text() + "!";
      all += (tab->IsSelected() ? "[" + text + "]" : text) + " ";
    }
    return all;
  }
  void Next() {
    Tap(*World::FindNode("forceStepButton"));
    Wait(0.6);
  }
  template <class T> static std::vector<T*> Seen() {
    return World::FindComponent<AppriseView>() ? World::FindNode("window")->FindAllInSubtree<T>(false)
                                               : std::vector<T*>();
  }

  std::shared_ptr<InformationNewsData> news;
  WeakRef<AppriseView> view;
};

}  // namespace

TEST_F(NoticesTest, TheFirstVisitOfADayShowsAllNews) {
  news->Announce = Read<AnnounceListData>(R"({"notification":120,"list":[{"code":"a","title":"A","isNew":true}]})");
  news->Pickup = Read<AnnounceLpListData>(R"({"list":[{"buttons":[{"type":"gacha"}]},{},{},{}]})");
  news->Loginbonus = Read<LoginBonusGetData>(std::string(R"({"normal":)") + BONUS + R"(,"comeback":)" + BONUS +
                                             R"(,"cumulative":[{"days":1000,"list":[{"name":"かぶ"}]},{"days":1}]})");
  Replies["CommonUI.IsActiveLoading"] = true;
  OpenNotices("ShowFirstAccessPanel");
  Wait(1.5);
  EXPECT_TRUE(Sent.empty()) << "the area is still loading";
  EXPECT_THAT(TakeCalls(), AllOf(Contains("CommonUI.HideLoading,False"),
                                 Contains(testing::StartsWith("GlobalUI.ReservationDropItem"))));
  EXPECT_EQ(World::FindNode("congratulationText")->Get<YRText>()->Text(), "祝1,000日ログイン！");
  Tap(view->TotalLoginBonusView().CloseButton());
  Wait(0.5);
  EXPECT_TRUE(view->TotalLoginBonusView().IsActive()) << "the next milestone";
  Tap(view->TotalLoginBonusView().CloseButton());
  Wait(0.1);

  EXPECT_EQ(Tabs(), "お知らせ! [ボーナス] PICKUP1! PICKUP1! PICKUP1! ギフト ");
  const auto stamps = [] {
    const auto days = Seen<LoginBonusItem>();
    return std::ranges::count_if(days, [](auto* day) { return day->Host().Find("getIcon")->Active(); });
  };
  EXPECT_EQ(stamps(), 2);
  EXPECT_TRUE(World::FindNode("comebackView"));
  Next();
  EXPECT_TRUE(World::FindNode("baseView"));
  Next();
  EXPECT_EQ(Tabs(), "お知らせ! ボーナス [PICKUP] PICKUP1! PICKUP1! ギフト ");
  EXPECT_FALSE(World::FindNode("openModuleButton")) << "no way out yet";
  Next();
  Next();
  Next();
  EXPECT_EQ(Tabs(), "[お知らせ] ボーナス PICKUP PICKUP PICKUP ギフト ") << "there are no presents";
  EXPECT_FALSE(news->Announce || news->Pickup || news->Loginbonus) << "all is seen";
  TakeCalls();
  Next();
  EXPECT_FALSE(Call("IsOpen").Or(true));
  EXPECT_THAT(TakeCalls(), AllOf(Contains("Area.FirstAccessOnTheDay"), Contains("InformationUI.EndFirstAppriseNews"),
                                 Contains(testing::StartsWith("GlobalUI.StartReservationDropItem,1.39"))));
}

TEST_F(NoticesTest, DailyBonusesAreAnimatedOnce) {
  news->Loginbonus = Read<LoginBonusGetData>(std::string(R"({"normal":)") + BONUS + "}");
  OpenNotices();
  EXPECT_THAT(TakeCalls(), Contains(testing::StartsWith("GlobalUI.ReservationDropItem")));
  Call("ShowPanel", false);
  EXPECT_FALSE(Call("IsOpen").Or(true)) << "the second tap closes it";
  EXPECT_THAT(TakeCalls(), Contains("Area.SetNormalMode"));
  Call("ShowPanel", false);
  EXPECT_THAT(TakeCalls(), Not(Contains(testing::StartsWith("GlobalUI.ReservationDropItem"))));
}

TEST_F(NoticesTest, ReopeningTheBonusPageShowsTheNewBonus) {
  OpenNotices();
  view->ChangePage("LoginBonus");
  Call("CloseView", false, true);
  news->Loginbonus = Read<LoginBonusGetData>(std::string(R"({"cumulative":[{"days":10}],"normal":)") + BONUS + "}");
  OpenNotices();
  EXPECT_EQ(Tabs(), "お知らせ [ボーナス] ギフト ");
  EXPECT_TRUE(view->TotalLoginBonusView().HasData());
}

TEST_F(NoticesTest, ButtonsOfAnnouncementsOpenTheirScenes) {
  Answers["announce.list"] = R"({"banners":[{"buttons":[{"type":"shop","shopCode":"s","areaCode":"here"}]}],"list":[
      {"code":"a","title":"A","date":1586358000000,"isNew":true,"buttons":[{"type":"gacha","gachaCode":"g"}]},{"title":"B"}]})";
  Answers["announce.read"] = "{}";
  Replies["Area.GetAreaId"] = "here";
  OpenNotices();
  Wait(0.3);
  EXPECT_EQ(Seen<AppriseBanner>().size(), 1U);
  ASSERT_EQ(Seen<AppriseInformationLink>().size(), 2U);
  EXPECT_EQ(World::FindNode("dateText")->Get<YRText>()->Text(), "04/09");
  TakeCalls();
  Tap(*Seen<AppriseInformationLink>().front());
  Wait(0.2);
  EXPECT_THAT(Sent, Contains(R"(announce.read:{"code":"a"})"));
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.OnClickGachaButton,g,"));
  EXPECT_FALSE(Call("IsOpen").Or(true));
  Call("ShowPanel", false);
  Wait(0.3);
  Tap(*Seen<AppriseBanner>().front());
  Wait(0.2);
  EXPECT_THAT(TakeCalls(), Contains("Area.TryAreaNpcTap,shop"));
}

TEST_F(NoticesTest, ALostListIsRequestedAgain) {
  Answers["announce.list"] = "!cluster.timeout";
  OpenNotices();
  EXPECT_EQ(Seen<AppriseInformationLink>().size(), 0U);
  Answers["announce.list"] = R"({"list":[{"code":"a","title":"A"}]})";
  RequestRefetch();
  Wait(0.3);
  EXPECT_EQ(Seen<AppriseInformationLink>().size(), 1U);
}

TEST_F(NoticesTest, PresentsCanBeReceivedSinglyOrAllAtOnce) {
  Time::SetClock([] { return Time::FromMilliseconds(1'600'000'000'000); });
  VeskClock::Adjust(1'600'000'000'000);
  Answers["gift.list"] =
      R"({"list":[{"code":"a","name":"A","rewards":[{"value":3}],"term":{"end":1600011100000}},{"code":"b"}]})";
  OpenNotices();
  view->ChangePage(std::string(AppriseView::GIFT));
  Wait(0.3);
  EXPECT_EQ(Main->GiftCount(), 2);
  EXPECT_EQ(Tabs(), "お知らせ ボーナス [ギフト2!] ");
  const auto gifts = Seen<AppriseGiftGetButton>();
  ASSERT_EQ(gifts.size(), 2U);
  EXPECT_EQ(gifts[0]->Host().Find("base/termText")->Get<YRText>()->Text(), "受取期限：のこり03時間05分");
  TakeCalls();
  Tap(*gifts[0]);
  Answers["gift.list"] = R"({"notification":9})";
  EXPECT_TRUE(Answer("gift.receive", R"({"drops":[{"type":"item","code":"seed","name":"たね","value":3}]})"));
  Wait(0.3);
  EXPECT_EQ(World::FindNode("itemName")->Get<YRText>()->Text(), "たね");
  EXPECT_THAT(TakeCalls(), Contains(testing::StartsWith("GlobalUI.ReservationDropItem")));
  EXPECT_EQ(Tabs(), "お知らせ ボーナス [ギフト] ") << "the list counts, not what the server says";
  EXPECT_FALSE(view->GiftView().BulkGetButton().Enabled());
  Tap(view->GetItemWindow().CancelButton());
  Wait(0.3);
  Answers["gift.history.list"] =
      R"({"list":[{"time":1614643500000,"rewards":[{"name":"たね","value":3}]},{"expired":true}]})";
  Tap(view->GiftView().HistoryButton());
  Wait(0.3);
  const auto history = Seen<AppriseGiftHistoryItem>();
  ASSERT_EQ(history.size(), 2U);
  EXPECT_EQ(history[0]->Host().Find("termText")->Get<YRText>()->Text(), "2021/03/02 09:05");
  EXPECT_EQ(history[1]->Host().Find("termText")->Get<YRText>()->Text(), "期限切れ");
  RequestRefetch();
  Wait(0.3);
  EXPECT_EQ(Seen<AppriseGiftHistoryItem>().size(), 2U) << "somebody reads it";
  Tap(view->GiftView().BackListButton());
  Wait(0.3);
  EXPECT_THAT(Seen<AppriseGiftHistoryItem>(), testing::IsEmpty());
}

TEST_F(NoticesTest, RemainingPresentsKeepTheirRows) {
  Answers["gift.list"] = R"({"list":[{"code":"a"},{"code":"b"},{"code":"c"}]})";
  OpenNotices();
  view->ChangePage(std::string(AppriseView::GIFT));
  Wait(0.3);
  const auto before = Seen<AppriseGiftGetButton>();
  ASSERT_EQ(before.size(), 3U);
  const float second = before[1]->Y();
  Tap(*before[1]);
  Answers["gift.list"] = R"({"list":[{"code":"a"},{"code":"c"},{"code":"d"}]})";
  EXPECT_TRUE(Answer("gift.receive", "{}"));
  Wait(0.3);
  const auto after = Seen<AppriseGiftGetButton>();
  ASSERT_EQ(after.size(), 3U);
  EXPECT_TRUE(after[0] == before[0] && after[1] == before[2]);
  EXPECT_EQ(after[1]->Y(), second);
}

TEST_F(NoticesTest, PresentsShowTheirRemainingTime) {
  int64_t now = 1'600'000'000'000;
  Time::SetClock([&] { return Time::FromMilliseconds(now); });
  VeskClock::Adjust(double(now));
  Answers["gift.list"] = R"({"list":[{"code":"a","term":{"end":1600000062000}}]})";
  OpenNotices();
  view->ChangePage(std::string(AppriseView::GIFT));
  Wait(0.3);
  const auto term = [] {
    return Seen<AppriseGiftGetButton>().at(0)->Host().Find("base/termText")->Get<YRText>()->Text();
  };
  EXPECT_EQ(term(), "受取期限：のこり01分02秒");
  now += 60'000;
  RequestRefetch();
  Wait(0.3);
  EXPECT_EQ(term(), "受取期限：のこり02秒") << "the row is the same, its time isn't";
  Time::SetClock(nullptr);
}

TEST_F(NoticesTest, AfterTheTutorialAllPresentsAreReceived) {
  news->Gift = Read<GiftListData>(R"({"notification":1,"list":[{"code":"a"}]})");
  news->Loginbonus = Read<LoginBonusGetData>(R"({"cumulative":[{"days":1}]})");
  OpenNotices("ShowPanelFromTutorialEnd");
  Wait(1);
  Tap(view->TotalLoginBonusView().CloseButton());
  EXPECT_TRUE(Call("IsEndTutorialApprise").Or(false));
  EXPECT_EQ(Tabs(), "お知らせ ボーナス [ギフト1!] ");
  Next();
  EXPECT_TRUE(Answer("gift.receiveAll", R"({"drops":[{"type":"coin","value":3}]})"));
  Wait(0.3);
  EXPECT_FALSE(view->GetBulkItemWindow().IsActive());
  Next();
  EXPECT_FALSE(Call("IsEndTutorialApprise").Or(true));
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.StartReservationDropItem,1"));
}

TEST_F(NoticesTest, AnUpdateKeepsTheOpenRecommendation) {
  Answers["announcelp.list"] = R"({"list":[{"term":{"end":1586358000000}},{}]})";
  OpenNotices();
  view->ChangePage("Pickup_1");
  EXPECT_EQ(Tabs(), "お知らせ ボーナス PICKUP [PICKUP] ギフト ");
  view->SetupPickupView(*Read<AnnounceLpListData>(R"({"list":[{},{},{}]})"));
  EXPECT_EQ(Tabs(), "お知らせ ボーナス PICKUP [PICKUP] PICKUP ギフト ");
  view->SetupPickupView(*Read<AnnounceLpListData>(R"({"list":[{}]})"));
  EXPECT_EQ(Tabs(), "お知らせ ボーナス PICKUP [ギフト] ");

  const auto isOpen = [&](const char* button) {
    view->SetupPickupView(*Read<AnnounceLpListData>(StringUtility::join(R"({"list":[{"buttons":[)", button, "]}]}")));
    view->ChangePage("Pickup_0");
    return World::FindNode("openModuleButton")->Get<YRBaseButton>()->Enabled();
  };
  EXPECT_FALSE(isOpen(R"({"type":"crossPromotion","disabled":true})"));
  EXPECT_TRUE(isOpen(R"({"type":"gacha"})")) << "another one has come in its place";
}

TEST_F(NoticesTest, PresentsReceivedAfterClosingShowNoWindow) {
  Answers["gift.list"] = R"({"list":[{"code":"a","name":"A","rewards":[{"value":3}]}]})";
  OpenNotices();
  view->ChangePage(std::string(AppriseView::GIFT));
  Wait(0.3);
  Tap(*Seen<AppriseGiftGetButton>().front());
  Call("CloseView", true, true);
  TakeCalls();
  EXPECT_TRUE(Answer("gift.receive", R"({"drops":[{"type":"item","code":"seed","name":"たね","value":3}]})"));
  Wait(0.3);
  EXPECT_FALSE(view->GetItemWindow().IsActive());
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({testing::StartsWith("GlobalUI.ReservationDropItem"),
                                                  testing::StartsWith("GlobalUI.StartReservationDropItem")}));
}

TEST_F(NoticesTest, ExpiredPresentsShowNoReceivedItems) {
  Answers["gift.list"] = R"({"list":[{"code":"a","name":"A","term":{"end":1}}]})";
  OpenNotices();
  view->ChangePage(std::string(AppriseView::GIFT));
  Wait(0.3);
  Tap(view->GiftView().BulkGetButton());
  Answers["gift.list"] = "{}";
  EXPECT_TRUE(Answer("gift.receiveAll", "{}"));
  Wait(0.3);
  EXPECT_FALSE(view->GetBulkItemWindow().IsActive());
  EXPECT_EQ(Tabs(), "お知らせ ボーナス [ギフト] ");
}

TEST_F(NoticesTest, ClosingWhileOpeningHidesTheLoadingScreen) {
  OpenNotices();
  Call("CloseView", true, true);
  Replies["CommonUI.IsActiveLoading"] = true;
  Call("ShowPanel", false);
  TakeCalls();
  Call("CloseView", true, true);  // closes the window, as the celebration of a quest does
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
}
