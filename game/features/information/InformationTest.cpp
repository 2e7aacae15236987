// Tests of the icons beside the garden: what they show and open.
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/information/InformationUIPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;
using testing::Not;

namespace {

class SignsTest : public SceneTest {
 protected:
  static constexpr const char* STORY =
      R"("base":{"questId":"story02_02_v2","list":[{"isCleared":true},{"isNow":true},{}]})";

  void OpenSigns() {
    Answers["bbs.checkAvailable"] = R"({"isAvailable":true})";
    Answers["bbs.notification.check"] = R"({"new":120})";
    Open("InformationUI", "WillEnterArea");
    list = World::FindComponent<InformationListView>();
  }
  void Tell(const std::string& information) {
    Answers["information.get"] = "{" + information + "}";
    Call("RequestInformationGet");
    RunFrames(1);
  }
  void ShowColumn() {
    Call("DidEnterArea");
    Wait(1.5);
    TakeCalls();
  }
  std::string EventType() { return Call("EventIconType").Or(std::string()); }
  static std::string Mark(const InformationIcon& icon) {
    const Node& mark = *icon.Host().Find("notiImage");
    return mark.Active() ? "(" + mark.Find("notiText")->Get<YRText>()->Text() + ")" : "";
  }

  WeakRef<InformationListView> list;
};

}  // namespace

TEST_F(SignsTest, IconsOpenTheirPanels) {
  OpenSigns();
  Tell(STORY + std::string(R"(,"event":{"eventId":"fair","status":"join","list":[{"isNow":true}]})"));
  Call("SetAbundanceData", true, 0.5f, false, "", false);
  ShowColumn();
  const std::pair<InformationIconKind, const char*> ways[]{{InformationIconKind::News, "Apprise.ShowPanel,False"},
                                                           {InformationIconKind::Event, "Quest.OpenEventPanel"},
                                                           {InformationIconKind::Base, "Quest.OpenBasePanel"},
                                                           {InformationIconKind::Spot, "Quest.OpenSpotPanel"},
                                                           {InformationIconKind::Bbs, "Bbs.ToggleSelfBbs,120"},
                                                           {InformationIconKind::Abundance, "Abundance.OpenAbundance"}};
  for (auto& [sign, way] : ways) {
    InformationIcon& icon = list->Icon(sign);
    ASSERT_TRUE(icon.IsActive()) << way;
    Tap(icon);
    Wait(1);
    const auto calls = TakeCalls();
    EXPECT_THAT(calls, Contains(way));
    EXPECT_THAT(calls, Contains("GlobalUI.CloseMenu,0")) << "the finger was on the sign";
    EXPECT_FALSE(icon.IsEnter);
  }
  Replies["Quest.CurrentType"] = "event";
  Tap(list->EventIcon());
  EXPECT_THAT(TakeCalls(), AllOf(Contains("Quest.CloseQuestView,True,True"), Not(Contains("Quest.OpenEventPanel"))));

  Call("QuestmotionLockScreen");
  Tap(list->BaseIcon());
  EXPECT_THAT(TakeCalls(), testing::IsEmpty());
  Call("OnUpdateInformation");
  Wait(0.5);
  DoubleTap(list->BaseIcon());
  EXPECT_EQ(std::ranges::count(TakeCalls(), "Quest.OpenBasePanel"), 1) << "who clicks twice wants to see it";
}

TEST_F(SignsTest, LockedIconsExplainWhy) {
  OpenSigns();
  Main->Model.IsTutorial = true;
  Tell(STORY + std::string(R"(,"event":{"eventId":"fair","status":"start","isLocked":true})"));
  ShowColumn();
  EXPECT_TRUE(Call("IsEventLock").Or(false));
  for (const InformationIconKind sign :
       {InformationIconKind::News, InformationIconKind::Event, InformationIconKind::Spot, InformationIconKind::Bbs}) {
    Tap(list->Icon(sign));
    Wait(0.5);
    EXPECT_THAT(TakeCalls(), AllOf(Contains("Apprise.CloseView,True,True"), Not(Contains("Area.SetInformationMode"))));
    int visible = 0;
    for (auto* balloon : list->Host().FindAllInSubtree<YRBalloon>())
      visible += balloon->Host().FindAllInSubtree<GraphicGroup>().front()->Alpha > 0.9f;
    EXPECT_EQ(visible, 1);
  }
  EXPECT_FALSE(list->BaseIcon().IsLocked());

  Main->Model.IsTutorial = false;
  Tell(STORY + std::string(R"(,"event":{"eventId":"fair","status":"start"})"));
  EXPECT_FALSE(list->NewsIcon().IsLocked() || list->EventIcon().IsLocked());
}

TEST_F(SignsTest, TappingAnIconShowsItsBalloonAtOnce) {
  OpenSigns();
  Tell(R"("base":{"questId":"story02_02_v2","isCleared":true,"list":[{"isCleared":true}]})");
  ShowColumn();
  BalloonTurn other;
  other.TakeFirst();
  Tap(list->BaseIcon());
  Wait(0.3);
  EXPECT_TRUE(list->BaseIcon().JustWaitBalloon()->Host().Find("origin/balloon")->Active());
}

TEST_F(SignsTest, TheArrowPointsToAnUnfinishedStoryQuest) {
  OpenSigns();
  ShowColumn();
  const std::string step = R"("base":{"questId":"story02_02_v2","list":[{}],"isCleared":)";
  Tell(step + "false}");
  Call("SetupBaseIconArrow");
  Wait(1);
  const auto* const arrow = World::FindComponent<YRArrow>();
  ASSERT_TRUE(arrow);
  EXPECT_TRUE(arrow->IsActive());
  Tell(step + "true}");
  Wait(1);
  EXPECT_FALSE(arrow->IsActive());
  Call("SetupBaseIconArrow");
  Wait(1);
  EXPECT_FALSE(arrow->IsActive()) << "nothing is to be done there";
}

TEST_F(SignsTest, TheEventIconShowsTheCurrentEvent) {
  OpenSigns();
  const std::pair<const char*, const char*> cases[]{
      {R"("event":{"eventId":"a","status":"join","list":[{"isNow":true}]})", "event"},
      {R"("event":{"eventId":"a","status":"join","isCleared":true,"ranking":{},"list":[{"isCleared":true}]})",
       "ranking"},
      {R"("event":{"eventId":"a","status":"end","ranking":{"state":"result"}})", "ranking"},
      {R"("event":{"eventId":"a","status":"notice","ranking":{}})", "event"},
      {R"("event":{"eventId":"a"},"archive":{"eventId":"b","list":[{"isNow":true}]})", "archive"},
      {R"("event":{"eventId":"a","status":"join","list":[{}]},"archive":{"eventId":"b","list":[{"isCleared":true}]})",
       "archive"},
      {R"("event":{"eventId":"a"})", "archiveList"},
      {"", "archiveList"}};
  for (auto& [information, type] : cases) {
    Tell(information);
    EXPECT_EQ(EventType(), type) << information;
  }
  const auto hasPicture = [&] { return list->EventIcon().Host().Find("iconImage")->Active(); };
  Tell("");
  EXPECT_TRUE(hasPicture()) << "there is still none, but some of before";
  Call("OnUpdateInformation");
  EXPECT_TRUE(hasPicture()) << "a step of the story was done";
  Call("SetEventIconMode", "archive", false);
  EXPECT_EQ(EventType(), "archiveList") << "there is none";
}

TEST_F(SignsTest, QuestStepsAreCountedAndStored) {
  OpenSigns();
  Tell(STORY + std::string(R"(,"event":{"eventId":"fair","status":"join","list":[{},{}]})"));
  EXPECT_EQ(LocalPreferences::StoryQuestCode.Get(), "story02_02_v2");
  const auto complete = [&](const char* label, const char* code, int step, int total) {
    const auto quest = std::make_shared<QuestCompleteData>();
    quest->Label = label;
    quest->QuestId = code;
    quest->Step = step;
    quest->Total = total;
    Call("OnQuestComplete", quest);
    Call("OnUpdateInformation");
  };
  complete("event", "event_other_01", 2, 2);
  EXPECT_FALSE(list->EventIcon().Host().Find("clearImage")->Active()) << "that is another event";
  complete("event", "event_fair_02", 2, 2);
  EXPECT_TRUE(list->EventIcon().Host().Find("clearImage")->Active());
  EXPECT_FALSE(list->BaseIcon().IsShowNoti());
  complete("base", "story02_03", 3, 5);
  EXPECT_EQ(LocalPreferences::StoryQuestCode.Get(), "story02_03_v2");
  EXPECT_TRUE(list->BaseIcon().IsShowNoti());
}

TEST_F(SignsTest, AnEventStaysNewUntilItIsOpened) {
  OpenSigns();
  const auto tell = [&](const char* quests) {
    Tell(STORY + std::string(R"(,"event":{"eventId":"fair","status":"join","list":)") + quests + "}");
  };
  tell(R"([{"isNow":true},{}])");
  Call("OnStandbyNoti", std::string("event"));
  tell(R"([{"isNow":true},{}])");
  EXPECT_TRUE(list->EventIcon().IsShowNoti()) << "the line was lost, and the player hasn't looked yet";
  tell(R"([{},{"isNow":true}])");
  EXPECT_FALSE(list->EventIcon().IsShowNoti());
}

TEST_F(SignsTest, ThePastEventsBadgeGoesWhenItEnds) {
  OpenSigns();
  const char* const event = R"("event":{"eventId":"fair","status":"end","ranking":{"state":"result"}})";
  Tell(std::string(event) + R"(,"archive":{"eventId":"b","list":[{"isNow":true}]})");
  Call("OnStandbyNoti", std::string("event"));
  Tell(event);
  EXPECT_EQ(EventType(), "ranking");
  EXPECT_FALSE(list->EventIcon().IsShowNoti());
}

TEST_F(SignsTest, ExpiredPresentsAreNotCounted) {
  Time::SetClock([] { return Time::FromMilliseconds(1'600'000'000'000); });
  VeskClock::Adjust(1'600'000'000'000);
  OpenSigns();
  auto news = std::make_shared<InformationNewsData>();
  news->Gift = ReadResponse<GiftListData>(
      *Json::Parse(R"({"notification":2,"list":[{"term":{"end":1600000002000}},{"term":{"end":1}}]})"));
  Call("OnInformationNews", news);
  EXPECT_EQ(list->NewsIcon().NotificationCount(), 2);
  Answers["gift.list"] = R"({"notification":1,"list":[{"term":{"end":1}}]})";
  Wait(4);
  EXPECT_EQ(list->NewsIcon().NotificationCount(), 1);
  EXPECT_EQ(std::ranges::count(Sent, "gift.list:{}"), 1);
}

TEST_F(SignsTest, ExtraRewardsAreRequestedOnceAMinute) {
  Time::SetClock([] { return Time::FromMilliseconds(1'600'000'000'000); });
  VeskClock::Adjust(1'600'000'000'000);
  const auto pass = [](double seconds) { World::Step(seconds); };
  const auto requestCount = [&] {
    const auto chances = std::ranges::count_if(Sent, [](auto& one) { return one.starts_with("presentchance.list"); });
    Sent.clear();
    return chances;
  };
  OpenSigns();
  const std::string event = R"("event":{"eventId":"a","status":"join","list":[{},{"questId":"q","isNow":true}],
      "presentList":[{"questId":"q","type":"previous","status":"current"}],"term":{"start":1,"end":)";
  Tell(event + "1700000000000}}");
  EXPECT_TRUE(list->EventIcon().Host().Find("presentBoxImage")->Active());
  pass(10);
  Call("RequestPresentchanceList", false);
  Wait(1);
  EXPECT_EQ(requestCount(), 0);
  Call("RequestPresentchanceList", true);
  Call("RequestPresentchanceList", true);
  Wait(1);
  EXPECT_EQ(requestCount(), 1);
  pass(61);
  Call("RequestPresentchanceList", false);
  EXPECT_EQ(requestCount(), 1);
  Answer("presentchance.list", R"({"list":[]})");
  EXPECT_FALSE(list->EventIcon().Host().Find("presentBoxImage")->Active());
  Tell(event + "2}}");
  pass(61);
  Call("RequestPresentchanceList", true);
  EXPECT_EQ(requestCount(), 0) << "the event is over";
}

TEST_F(SignsTest, TheIconOfAClosedBoardIsGrey) {
  OpenSigns();
  Tell("");
  const auto colour = [&](const char* isAvailable) {
    Answers["bbs.checkAvailable"] = StringUtility::join(R"({"isAvailable":)", isAvailable, "}");
    ShowColumn();
    return list->BbsIcon().Host().Find("iconImage")->Get<Image>()->Tint;
  };
  const Colour open = colour("true");
  EXPECT_NE(colour("false"), open);
  EXPECT_EQ(colour("true"), open);
}

TEST_F(SignsTest, NewsAreCountedUntilSeen) {
  OpenSigns();
  Tell("");
  ShowColumn();
  EXPECT_EQ(Mark(list->BbsIcon()), "()") << "too many to be written";
  const auto news = std::make_shared<InformationNewsData>();
  news->Announce = std::make_shared<AnnounceListData>();
  news->Announce->Notification = 4;
  Call("OnInformationNews", news);
  EXPECT_EQ(Mark(list->NewsIcon()), "(4)");
  EXPECT_FALSE(Call("IsFirstAccess").Or(true));
  const auto gifts = std::make_shared<GiftListData>();
  gifts->Notification = 3;
  Call("OnReceiveGift", gifts);
  EXPECT_EQ(Mark(list->NewsIcon()), "(7)");
  EXPECT_EQ(Call("GetInformationNews").Or(std::shared_ptr<InformationNewsData>()), news) << "others mark it as seen";
  news->Announce = nullptr;
  Call("EndFirstAppriseNews");  // called by the notices when they close
  EXPECT_EQ(Mark(list->NewsIcon()), "(3)");

  news->Loginbonus = std::make_shared<LoginBonusGetData>();
  news->Announce = std::make_shared<AnnounceListData>();
  news->Announce->Notification = 4;
  Call("OnInformationNews", news);
  EXPECT_EQ(Mark(list->NewsIcon()), "(3)") << "the notices open by themselves";
  EXPECT_TRUE(Call("IsFirstAccess").Or(false));
  const auto bonusAfterOtherNews = [&] {
    Call("OnInformationNews", std::make_shared<InformationNewsData>());
    return Call("GetInformationNews").Or(std::shared_ptr<InformationNewsData>())->Loginbonus;
  };
  EXPECT_EQ(bonusAfterOtherNews(), news->Loginbonus) << "it hasn't been seen yet";
  Call("EndFirstAppriseNews");
  EXPECT_EQ(bonusAfterOtherNews(), nullptr);
  EXPECT_FALSE(Call("IsFirstAccess").Or(true));

  Main->Model.IsTutorial = true;
  const auto firstDay = std::make_shared<InformationNewsData>();
  const auto bonus = firstDay->Loginbonus = std::make_shared<LoginBonusGetData>();
  Call("OnInformationNews", firstDay);
  EXPECT_FALSE(Call("IsFirstAccess").Or(true));
  Main->Model.IsTutorial = false;
  EXPECT_EQ(bonusAfterOtherNews(), bonus) << "the first steps are over, and it is still to be shown";
}

TEST_F(SignsTest, LoadingContinuesAfterAFailedRequest) {
  OpenSigns();
  Answers["information.get"] = "!cluster.busy";
  Call("RequestInformationGet");
  RunFrames(1);
  EXPECT_THAT(TakeCalls(), Contains("Area.LoadedQuest"));
}

TEST_F(SignsTest, TheAppleFillsAndEmpties) {
  OpenSigns();
  Tell("");
  Call("SetAbundanceData", true, 0.5f, false, "", false);
  ShowColumn();
  const Node& apple = list->AbundanceIcon().Host();
  const auto height = [&] { return apple.Find("rectMask")->RectangleOrNull()->Size().y; };
  const auto isSeen = [&](const char* part) { return apple.Find(part)->Active(); };
  const auto balloonText = [&] {
    const Node& balloon = *list->AbundanceIcon().JustWaitBalloon()->Host().Find("origin/balloon");
    return balloon.Active() ? balloon.Find("text")->Get<YRText>()->Text() : "";
  };
  EXPECT_NEAR(height(), 12, 1) << "half the apple: there is more room above it than below";
  Call("UpdateAbundanceHarvestCount", 1.0f);
  Wait(1);
  Call("UpdateAbundanceHarvestCount", 1.2f);  // reports another harvest while the gauge is still filling
  Wait(3);
  EXPECT_NEAR(height(), 27.5, 0.1);
  EXPECT_TRUE(isSeen("fullApple") && isSeen("stringImgMax"));
  Wait(1);
  EXPECT_EQ(balloonText(), "満タンだよ！");

  Call("SetAbundanceData", false, 0.25f, true, "ほうさく中！", true);
  Call("UpdateAbundanceTime", 0.25f, "あと02:00", nullptr);
  Wait(2);
  EXPECT_NEAR(height(), 27.5 * 0.75, 0.1);
  EXPECT_TRUE(isSeen("rectMask/timerApple") && isSeen("timerDisplay") && isSeen("bonusIcon") && !isSeen("fullApple"));
  Call("UpdateAbundanceTime", 1.0f, "", nullptr);
  Wait(1);
  EXPECT_TRUE(isSeen("rectMask/apple") && !isSeen("timerDisplay"));
  EXPECT_EQ(balloonText(), "終了しました");
}
