// Tests of past events: the list, buying days, and the end.
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/quest/QuestPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

constexpr double DAY = 24 * 3600 * 1000., HOUR = DAY / 24;

/// Returns {"start":…,"end":…} with an end in `left` milliseconds.
std::string Term(double left) {
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  return R"({"start":)" + std::to_string(now - int64_t(DAY)) + R"(,"end":)" + std::to_string(now + int64_t(left)) + "}";
}

class ArchivesTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Time::SetClock([this] { return start + ahead; });
    ModeUtility::CurrentAreaMode = SelectMode::Normal;
    LocalPreferences::IsVerifiedFirstArchive.Set(true);
    Replies["Area.IsEndAreaEnterProcess"] = true;
    Answers["archive.list"] = R"({"sale":)" + Sale(1500) +
                              R"(,"list":[{"code":"event_lamb","eventId":"lamb","name":"Lamb","quest":{"total":1}},
      {"code":"event_boat","eventId":"boat","name":"Star\nboat","openTerm":)" +
                              Term(40 * DAY) + R"(,"quest":{"step":1,"total":2}}]})";
    Refresh("{}");
    status = std::make_shared<UserStatusData>();
  }

  /// Returns a sale of one to three days, for `gems` or 1500 time sand per day.
  static std::string Sale(int gems, double left = HOUR) {
    std::string list;
    for (int days = 1; days <= 3; ++days) {
      if (days > 1) list += ",";
      list += R"({"days":)" + std::to_string(days) + R"(,"item":{"value":)" + std::to_string(1500 * days) +
              R"(},"price":{"originalPrice":9999,"tesselCoin":)" + std::to_string(gems * days) + "}}";
    }
    return R"({"term":)" + Term(left) + R"(,"list":[)" + list + "]}";
  }
  static std::string Conditions(const std::string& more, double openLeft = 40 * DAY) {
    return R"({"eventId":"boat","title":"Star\nboat","openTerm":)" + Term(openLeft) + R"(,"sale":)" + Sale(1500) + "," +
           more + "}";
  }
  static std::string Boat(double left, bool isCleared = false) {
    return R"({"archive":{"eventId":"boat","areaCategory":"lake","term":)" + Term(left) +
           R"(,"list":[{"questId":"event_boat_1","title":"Boat","step":1,"total":1,)" +
           (isCleared ? R"("isCleared":true)" : R"("isNow":true)") +
           R"(,"tasks":[{"type":"till","code":"","quantity":1}]}]}})";
  }
  void Refresh(const std::string& news) {
    auto data = std::make_shared<InformationGetData>();
    ReadJson(*Json::Parse(news), *data);
    if (!World::FindComponent<QuestView>()) Open("Quest", "OnRequestInformationGet", data);
    else Call("OnRequestInformationGet", data);
    Wait(0.2);
    TakeCalls();
    Sent.clear();
  }
  /// Sets the clock forward.
  void Pass(double milliseconds) {
    ahead += std::chrono::milliseconds(int64_t(milliseconds));
    Wait(2);
  }
  void SetBalance(int gems, int sand) {
    status->TesselCoin->Balance = gems;
    status->TimeSand = sand;
    Main->Model.SetUserStatusData(status);
  }
  static std::string Reads(const char* node) { return World::FindNode(node)->Get<YRText>()->Text(); }
  static bool Sees(const char* node) {
    const Node* const found = World::FindNode(node);
    return found && found->ActiveInTree();
  }

  std::shared_ptr<UserStatusData> status;
  const DateTime start = Time::UtcNow();
  Ticks ahead{};
};

}  // namespace

TEST_F(ArchivesTest, RequestsTheListOnceWhileThePanelIsOpen) {
  Call("OpenArchiveListPanel");
  Wait(1);
  EXPECT_THAT(Sent, ElementsAre("archive.list:{}"));
  std::vector<std::string> names;
  for (auto* const row : World::FindComponent<ArchiveListView>()->Host().FindAllInSubtree<ArchiveListItem>(false)) {
    names.push_back(row->Host().Find("nameText")->Get<YRText>()->Text() + " " +
                    row->Host().Find("step/stepText")->Get<YRText>()->Text());
  }
  EXPECT_THAT(names, ElementsAre("Starboat 1/2", "Lamb 0/1"));
  EXPECT_TRUE(Sees("saleTermBackground"));
  for (int i = 0; i < 2; ++i) Call("OpenArchiveListPanel");  // closes and reopens the list
  Wait(1);
  EXPECT_EQ(Sent.size(), 1u);

  Pass(HOUR + 1);  // the sale has ended, so the list is requested again
  EXPECT_FALSE(Sees("saleTermBackground"));
  for (int i = 0; i < 2; ++i) Call("OpenArchiveListPanel");
  Wait(1);
  EXPECT_EQ(Sent.size(), 2u);

  Refresh("{}");
  Call("OpenArchiveListPanel");
  Call("OpenArchiveListPanel");
  Wait(1);
  EXPECT_THAT(Sent, testing::IsEmpty()) << "the panel was closed again before the request was sent";
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "");
}

TEST_F(ArchivesTest, OpensTheHelpAtTheFirstVisit) {
  LocalPreferences::IsVerifiedFirstArchive.Set(false);
  Call("OpenArchiveListPanel");
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("Faq.OpenManualPage,memorialevent")));
  Call("OpenFirstArchiveAttentionView");  // called when the help has closed
  EXPECT_TRUE(Sees("archiveAttentionView"));
  EXPECT_TRUE(LocalPreferences::IsVerifiedFirstArchive.Get());
}

TEST_F(ArchivesTest, DaysCostGemsOrSand) {
  struct Case {
    int Gems, Sand;
    const char *Button, *Days, *Args;  // button that is enabled with this balance, its days, and the request
  };
  const Case cases[]{
      {3000, 0, "useGemButton", "2日間（3,000ジェム）", R"({"eventId":"boat","days":2,"isTesselCoin":true})"},
      {2999, 3000, "useTimeSandButton", "2日間（時の砂3000個）", R"({"eventId":"boat","days":2,"isTesselCoin":false})"},
  };
  Answers["archive.condition.get"] = Conditions(R"("isFirst":true)");
  Answers["archive.open"] = R"({"success":true})";
  for (const Case& one : cases) {
    SetBalance(one.Gems, one.Sand);
    Call("OpenArchiveListPanel");
    Wait(1);
    Pass(2000);
    Tap(*World::FindComponent<ArchiveListItem>());
    Wait(1);
    Tap("radioButton2");
    EXPECT_EQ(Sees("buyGemButton"), one.Gems < 3000);
    Tap(one.Button);
    Wait(0.2);
    EXPECT_EQ(Reads("daysText"), one.Days);
    Tap("cancelButton");
    Tap(one.Button);
    Tap("submitButton");
    Wait(1);
    EXPECT_EQ(Sent.back(), "archive.open:" + std::string(one.Args));
    EXPECT_EQ(Call("CurrentType").As<std::string>(), "");
    const auto calls = TakeCalls();
    EXPECT_THAT(calls, Contains("InformationUI.OnArchiveOpen"));
    EXPECT_THAT(calls, Contains("InformationUI.RequestInformationGet"));
  }
}

TEST_F(ArchivesTest, DisablesMoreDaysThanTheEventHasLeft) {
  ArchiveEntryView& entry = *World::FindComponent<QuestView>()->Host().FindAllInSubtree<ArchiveEntryView>().front();
  for (const int left : {0, 1, 2, 3}) {
    ArchiveConditionGetData data;
    ReadJson(*Json::Parse(Conditions(R"("isFirst":true)", left * DAY + HOUR)), data);
    entry.UpdateData(data);
    std::string usable;
    for (auto* const choice : entry.Host().FindAllInSubtree<ArchiveRadioButton>())
      usable += choice->Enabled() ? "1" : "0";
    EXPECT_EQ(usable, left < 2 ? "100" : left == 2 ? "110" : "111") << left;
  }
}

TEST_F(ArchivesTest, AsksAboutTheEndWhenNothingElseIsOpen) {
  Refresh(Boat(HOUR));
  ModeUtility::CurrentAreaMode = SelectMode::Plant;
  Pass(HOUR);
  EXPECT_THAT(Sent, testing::IsEmpty()) << "the player plants";
  Replies["CommonUI.IsActiveLoading"] = true;
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  Wait(2);
  EXPECT_THAT(Sent, testing::IsEmpty()) << "another screen opens";
  Replies.erase("CommonUI.IsActiveLoading");
  Wait(0.1);
  EXPECT_EQ(Sent.size(), 1u);
}

/// The second check starts before the first request is answered.
TEST_F(ArchivesTest, AsksAboutTheEndWhenTwoScreensClose) {
  Refresh(Boat(-1));
  Answers["archive.condition.get"] = Conditions(R"("term":)" + Term(DAY));
  Call("OnCheckArchiveTimeUp");
  Call("OnCheckArchiveTimeUp");
  Wait(0.5);
  EXPECT_FALSE(Sees("archiveContinueView"));
  Pass(2000);
  Wait(1);
  EXPECT_TRUE(Sees("archiveContinueView"));
}

/// A celebration closes all panels just when the days are found to be over.
TEST_F(ArchivesTest, AsksAboutTheEndAfterACelebration) {
  Refresh(Boat(-1));
  Answers["archive.condition.get"] = Conditions(R"("term":)" + Term(DAY));
  Call("OnCheckArchiveTimeUp");
  const auto quest = std::make_shared<QuestCompleteData>();
  quest->QuestId = "favour";
  quest->Label = QuestLabel::Spot;
  Call("OnQuestComplete", DataList<QuestCompleteData>{quest}, "area.save", DataList<PresentchanceData>());
  Wait(6);
  Call("OnRequestInformationSpotGet", std::make_shared<InformationSpotData>());  // reply that the celebration waits for
  Wait(6);
  EXPECT_TRUE(Sees("archiveContinueView"));
}

TEST_F(ArchivesTest, ShowsTheEndThatTheServerReports) {
  struct Case {
    std::string Conditions;
    const char *Seen, *Title, *Calls;
  };
  const Case cases[]{
      {R"("isFirst":true)", nullptr, nullptr, "InformationUI.RequestInformationGet"},
      {R"("current":{},"term":)" + Term(40 * DAY), nullptr, nullptr, nullptr},
      {R"("current":{},"term":)" + Term(-HOUR), "archiveEndView", "Star\nboat\nのチャレンジを終了しました", nullptr},
      {R"("term":)" + Term(DAY + 2 * HOUR), "archiveContinueView",
       "【 Starboat 】\nイベントが終了しました。延長しますか？", nullptr},
  };
  Refresh(Boat(-1));
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Conditions);
    Answers["archive.condition.get"] = Conditions(one.Conditions);
    Call("CloseQuestView", false, false);
    Pass(2000);
    Call("OnCheckArchiveTimeUp");
    Wait(1);
    for (const char* const window : {"archiveEndView", "archiveContinueView"}) {
      EXPECT_EQ(Sees(window), one.Seen && one.Seen == std::string_view(window)) << window;
    }
    if (one.Seen) EXPECT_EQ(World::FindNode(one.Seen)->Find("titleText")->Get<YRText>()->Text(), one.Title);
    if (one.Calls) EXPECT_THAT(TakeCalls(), Contains(one.Calls));
  }
  EXPECT_EQ(Reads("maxDaysText"), "最大2日間延長可能");

  Tap(*World::FindNode("archiveContinueView")->Find("closeButton"));  // shows a question first
  Wait(0.2);
  Tap("backButton");
  EXPECT_TRUE(Sees("archiveContinueView"));
  Tap(*World::FindNode("archiveContinueView")->Find("closeButton"));
  Wait(0.2);
  Sent.clear();
  Answers["archive.close"] = R"({"success":true})";
  Tap(*World::FindNode("archiveEndView")->Find("submitButton"));
  Wait(0.2);
  EXPECT_THAT(Sent, ElementsAre("archive.close:{}"));
  EXPECT_FALSE(Sees("archiveContinueView"));
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.RequestInformationGet"));
}

TEST_F(ArchivesTest, ShowsThatTheEventIsCleared) {
  Refresh(Boat(DAY, true));
  for (int i = 0; i < 2; ++i) {  // the second call closes the panel
    Call("OpenArchivePanel");
    Wait(0.2);
    EXPECT_EQ(World::FindNode("archiveEndView")->Find("titleText")->Get<YRText>()->Text(), "Boat\nをクリアしました");
    Call("OpenArchivePanel");
    EXPECT_FALSE(Sees("archiveEndView"));
  }
}

TEST_F(ArchivesTest, OffersNoDaysOfAClearedEvent) {
  Refresh(Boat(-1, true));
  Call("OnCheckArchiveTimeUp");
  Wait(1);
  EXPECT_THAT(Sent, testing::IsEmpty());
  EXPECT_TRUE(Sees("archiveEndView"));
}

TEST_F(ArchivesTest, EveryWaitEnds) {
  SetBalance(9999, 9999);
  const std::string list = Answers["archive.list"], conditions = Conditions(R"("isFirst":true)");
  const auto openList = [&] {
    Answers["archive.list"] = list;
    Refresh("{}");
    Call("OpenArchiveListPanel");
    Wait(1);
    Pass(2000);
    Tap(*World::FindComponent<ArchiveListItem>());
    Wait(1);
  };
  CheckAllOutcomes({
      {"archive.list", [&] { Answers.erase("archive.list"), Refresh("{}"), Call("OpenArchiveListPanel"); }},
      {"archive.condition.get", openList},
      {"archive.open",
       [&] {
         Answers["archive.condition.get"] = conditions, openList(), Tap("useGemButton"), Wait(0.2), Tap("submitButton");
       }},
      {"archive.close",
       [&] {
         Refresh(Boat(DAY, true)), Call("OpenArchivePanel"), Wait(0.2),
             Tap(*World::FindNode("archiveEndView")->Find("submitButton"));
       }},
  });
}

TEST_F(ArchivesTest, ItsOwnBookmarkLeavesTheListOpen) {
  Call("OpenArchiveListPanel");
  Wait(1);
  const Node& bookmark = *World::FindComponent<ArchiveListView>()->Host().Find("archiveButton");
  Tap(*bookmark.FindAllInSubtree<YRBaseButton>().front());
  Wait(1);
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "archiveList");
}
