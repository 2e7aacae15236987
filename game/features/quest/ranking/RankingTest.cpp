// Tests of the event's ranking with simulated server replies.
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/features/quest/QuestPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

template <class T> std::shared_ptr<T> RecordOf(const std::string& json) {
  auto record = std::make_shared<T>();
  ReadJson(*Json::Parse(json), *record);
  return record;
}

class RankingTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Main->Model.UserAvatar = std::make_shared<AvatarData>();
    Main->Model.UserAvatar->Code = "self";
    Answers["ranking.reward.list"] =
        R"({"rewards":[{"rank":"gold","list":[{"code":"tesselCoin","value":5}]},{"rank":"futaba"}]})";
    Open("Quest", "OnRequestInformationGet", Event("running"));
    view = World::FindComponent<QuestView>();
    TakeCalls();
  }

  static std::shared_ptr<InformationGetData> Event(const std::string& ranking, const std::string& status = "start",
                                                   const std::string& id = "fair") {
    return RecordOf<InformationGetData>(R"({"event":{"eventId":")" + id + R"(","status":")" + status +
                                        R"(","title":"Fair","ranking":{"state":")" + ranking +
                                        R"("},"list":[{"questId":"event_fair_1","step":1,"total":1,"isNow":true}]}})");
  }
  /// Returns standings whose terms all start and end in `seconds`.
  static std::string Standings(const std::string& state, const std::string& groupState, const std::string& ranking,
                               double seconds = 3600) {
    const std::string moment = std::to_string(Time::ToMilliseconds(VeskClock::UtcNow()) + int64_t(seconds * 1000));
    const std::string term = R"({"start":)" + moment + R"(,"end":)" + moment + "}";
    return R"({"state":")" + state + R"(","groupState":")" + groupState + R"(","requiredPoint":20,"term":{"entry":)" +
           term + R"(,"ranking":)" + term + R"(,"result":)" + term + R"(},"ranking":[)" + ranking + "]}";
  }
  static std::string Rank(const std::string& player, int points, int rank = 2, const std::string& color = "silver") {
    return R"({"userCode":")" + player + R"(","color":")" + color + R"(","point":)" + std::to_string(points) +
           R"(,"rank":)" + std::to_string(rank) + "}";
  }

  void OpenPanel() {
    Call("OpenRankingPanel");
    Wait(1);
  }
  const Node& Panel() const { return view->Panel("ranking")->Host(); }
  /// Advances the game and the server's clock by `seconds`.
  static void Pass(double seconds) {
    for (double passed = 0; passed < seconds; ++passed) {
      VeskClock::Adjust(Time::ToMilliseconds(VeskClock::UtcNow()) + 1000);
      Wait(1);
    }
  }
  void Touch(const std::string& tab) {
    Panel().Find("tabsView")->Get<YRTabsViewController>()->OnSelectTab(tab, "");
    Wait(0.1);
  }
  /// Returns the name of the visible node below the tabs, or the title of the message that is shown there.
  std::string Shown() const {
    std::string shown;
    for (const char* const part : {"disableContainer", "overallRunningView", "groupRunningView", "resultView",
                                   "overallRewardList", "groupRewardList"}) {
      if (Panel().Find(part)->Active()) shown += part;
    }
    if (shown != "disableContainer") return shown;
    return Panel().Find("disableContainer/disableTitle/disableTitleText")->Get<YRText>()->Text();
  }
  std::string Balloon() const {
    const Node& balloon = *Panel().Find("groupRankingStartBalloon");
    return balloon.Active() ? balloon.Find("groupRankingStartBalloonText")->Get<YRText>()->Text() : "";
  }
  size_t Asked() { return std::exchange(Sent, {}).size(); }

  WeakRef<QuestView> view;
};

}  // namespace

TEST_F(RankingTest, EachStateHasItsOwnView) {
  struct Case {
    const char *Tab, *State, *Expected;
    std::string Ranking = Rank("self", 30);
  };
  const Case cases[]{
      {"overall", "running", "overallRunningView"},
      {"overall", "running", "全体ランキング開催中", Rank("self", 0)},
      {"overall", "running", "全体ランキング開催中", Rank("other", 3)},
      {"overall", "aggregate", "ランキング集計中"},
      {"overall", "result", "resultView"},
      {"overall", "result", "", Rank("other", 3)},
      {"overall", "odd", ""},
      {"group", "prepare", "グループランキング準備中"},
      {"group", "running", "groupRunningView"},
      {"group", "aggregate", "グループランキング集計中"},
      {"group", "result", "resultView"},
      {"group", "expired", "グループランキングの\n参加期限が過ぎました"},
  };
  Answers["ranking.get"] = Standings("odd", "", "");
  OpenPanel();
  for (const Case& one : cases) {
    Call("EnableUpdateRanking");
    Answers["ranking.get"] = Standings(one.State, one.State, one.Ranking);
    Touch(one.Tab);
    EXPECT_EQ(Shown(), one.Expected) << one.Tab << " " << one.State;
  }
  Answers["ranking.get"] = R"({"state":"aggregate","ranking":[{}]})";  // without a term
  for (const char* const tab : {"overall", "group"}) {
    Call("EnableUpdateRanking");
    Touch(tab);
  }
  EXPECT_EQ(Shown(), "グループランキング集計中");
}

TEST_F(RankingTest, RequestsStandingsOnlyWhenTheyAreOutdated) {
  Answers["ranking.get"] = Standings("running", "running", Rank("self", 30), 50);
  OpenPanel();
  Touch("group");
  Asked();
  for (const char* const tab : {"overall", "group", "overall"}) Touch(tab);
  EXPECT_EQ(Asked(), 0u);
  Call("EnableUpdateRanking");  // as after the player has won points
  Touch("overall");
  EXPECT_EQ(Asked(), 1u);
  Pass(31);
  Touch("overall");
  EXPECT_EQ(Asked(), 1u);

  Answers["ranking.get"] =
      // The term has ended, but the server still sends "running".
      Standings("running", "running", Rank("self", 30), -1);
  Pass(25);
  EXPECT_EQ(Asked(), 1u) << "the countdown notices the end without another request";
  Pass(20);
  EXPECT_EQ(Asked(), 0u);
  Pass(12);
  EXPECT_EQ(Asked(), 1u);
}

TEST_F(RankingTest, LoadsTheResultWhileThePanelIsOpen) {
  Answers["ranking.get"] = Standings("aggregate", "expired", Rank("self", 3), 20);
  OpenPanel();
  Answers["ranking.get"] = Standings("expired", "expired", Rank("self", 3), 20);
  Touch("group");  // phase without a further change
  Touch("overall");
  EXPECT_EQ(Shown(), "ランキング集計中");
  Answers["ranking.get"] = Standings("result", "expired", Rank("self", 3), 0);
  Pass(25);
  EXPECT_EQ(Shown(), "resultView");
}

TEST_F(RankingTest, ShowsTheRewardsOfAnAnnouncedRanking) {
  Call("OnRequestInformationGet", Event("prepare", "notice"));
  OpenPanel();
  EXPECT_EQ(Shown(), "overallRewardList");
  EXPECT_FALSE(Panel().Find("overallRewardList/backButton")->Active());
  EXPECT_TRUE(Panel().Find("overallRewardList/futabaContainer")->Active());
  EXPECT_FALSE(Panel().Find("overallRewardList/silverContainer")->Active());
  Touch("group");
  EXPECT_EQ(Shown(), "groupRewardList");
  EXPECT_THAT(Sent, testing::Each(testing::StartsWith("ranking.reward.list")));
}

TEST_F(RankingTest, BalloonsInviteUntilTheRankingWasOpened) {
  const auto onEvent = [&] {
    const Node& balloon = *view->Panel("event")->Host().Find("rankingStartBalloon");
    return balloon.Active() ? balloon.Find("rankingStartBalloonText")->Get<YRText>()->Text() : "";
  };
  EXPECT_EQ(onEvent(), "はじまったよ！");
  Answers["ranking.get"] = Standings("running", "prepare", Rank("self", 8));
  OpenPanel();
  EXPECT_EQ(Balloon(), "あと12ptで参加");
  EXPECT_EQ(onEvent(), "あと12ptでグループランキング参加");

  Answers["ranking.get"] = Standings("running", "running", Rank("self", 30));
  Call("EnableUpdateRanking");
  Touch("overall");
  EXPECT_EQ(Balloon(), "はじまったよ！");
  Touch("group");
  EXPECT_EQ(Balloon(), "");
  Call("OpenEventPanel");
  EXPECT_EQ(onEvent(), "");
  Call("OnRequestInformationGet", RecordOf<InformationGetData>("{}"));  // the next event must invite the player again
  EXPECT_FALSE(LocalPreferences::IsRankingStarted.Get());
  EXPECT_FALSE(LocalPreferences::IsGroupRankingStarted.Get());
}

TEST_F(RankingTest, AnotherEventBringsItsOwnRanking) {
  Answers["ranking.get"] = Standings("result", "result", Rank("self", 30));
  OpenPanel();
  EXPECT_EQ(Shown(), "resultView");
  Call("OnRequestInformationGet", Event("prepare", "notice", "races"));
  Asked();
  OpenPanel();
  EXPECT_EQ(Shown(), "overallRewardList");
  EXPECT_EQ(Asked(), 1u);
}

TEST_F(RankingTest, PlacesTheArrowOnTheHill) {
  struct Case {
    const char* Color;
    int Rank, Count;
    float ArrowY;
  };
  const Case cases[]{{"gold", 1, 1, -14}, {"silver", 5, 5, -57}, {"bronze", 2, 3, -77}, {"futaba", 0, 9, -97}};
  Answers["ranking.get"] = Standings("running", "running", "");
  OpenPanel();
  auto& hill = *Panel().Find("overallRunningView")->Get<RankingOverallRunningView>();
  for (const Case& one : cases) {
    const auto data = RecordOf<RankingGetData>(Standings(
        "running", "", Rank("a", 3) + "," + Rank("self", 2, 0, one.Color) + "," + Rank("b", 1) + "," + Rank("c", 0)));
    data->CurrentGroup = std::make_shared<RankingGetCurrentGroupData>();
    data->CurrentGroup->Rank = one.Rank;
    data->CurrentGroup->Count = one.Count;
    hill.UpdateOverallData(*data, "self");
    RunFrames(1);
    EXPECT_FLOAT_EQ(hill.Host().Find("rankMapArrow")->Get<YRImage>()->Y(), one.ArrowY) << one.Color;
    EXPECT_EQ(hill.Host().Find("userListContainer")->Children().size(), 3u);
  }
}

TEST_F(RankingTest, GroupScrollsToThePlayerAndCreatesOnlyVisibleRows) {
  std::string ranking;
  for (int i = 0; i < 100; ++i)
    ranking += (i ? "," : "") + Rank(i == 60 ? "self" : "player" + std::to_string(i), 100 - i, i + 1);
  Answers["ranking.get"] = Standings("running", "running", ranking);
  OpenPanel();
  Touch("group");
  const auto rows = [&] {
    std::vector<std::string> seen;
    for (auto* const row : Panel().Find("groupRunningView")->FindAllInSubtree<RankingGroupInfoView>(false))
      seen.push_back(row->Player());
    std::ranges::sort(seen);
    return seen;
  };
  EXPECT_THAT(rows(), ElementsAre("player59", "player61", "player62", "player63", "self"));
  Panel().Find("groupRunningView")->FindAllInSubtree<YRScroll>().front()->SetVerticalScrollPosition(1);
  EXPECT_THAT(rows(), ElementsAre("player0", "player1", "player2", "player3", "player4"));
  const size_t all = Panel().Find("groupRunningView")->FindAllInSubtree<RankingGroupInfoView>().size();
  EXPECT_LT(all, 8u);
}

TEST_F(RankingTest, MergesNeighbouringRanksWithEqualRewards) {
  const auto arranged = [](const std::string& lists) {
    std::string text;
    for (auto& detail : RankingGroupRewardListView::ArrangeData(
             RecordOf<RankingRewardListData>(R"({"rewards":[)" + lists + "]}")->Rewards)) {
      text += detail->Rank + " ";
    }
    return text;
  };
  const std::string x = R"({"rank":"?","list":[{"code":"x","value":1}]})", y = R"({"list":[{"code":"x","value":2}]})",
                    none = "{}";
  EXPECT_EQ(arranged(""), "");
  EXPECT_EQ(arranged(x), "? ");
  EXPECT_EQ(arranged(x + "," + x + "," + y + "," + none + "," + none + "," + none), "1〜2位 3位 4〜6位 ");
}

TEST_F(RankingTest, SavesAndSharesTheCertificate) {
  Answers["ranking.get"] = Standings("result", "result", Rank("self", 1500, 1, "gold"));
  Answers["share.get"] = R"({"message":"Look {0}"})";
  OpenPanel();
  TakeCalls();
  Sent.clear();
  Tap(*Panel().Find("resultView/shareButton"));
  const auto& share = *World::FindComponent<RankingShareView>();
  EXPECT_TRUE(share.IsActive());
  EXPECT_TRUE(Panel().Find("resultView/shareButton")->Active()) << "the button for sharing is visible again";
  Tap(share.SaveButton());
  EXPECT_FALSE(share.ShareButton().Enabled()) << "disabled while the picture is saved";
  RunUntil([&] { return share.ShareButton().Enabled(); });
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowToast,保存しました"));
  Tap(share.ShareButton());
  RunUntil([&] { return share.SaveButton().Enabled(); });
  EXPECT_THAT(Sent, ElementsAre(R"(share.get:{"type":"ranking"})", testing::StartsWith("front.log")));
  EXPECT_TRUE(PendingCommands.back()->IsWaitResponse()) << "sent again if the connection is lost";
  Call("CloseQuestView", true, true);
  EXPECT_FALSE(share.IsActive());
  EXPECT_FALSE(share.Picture());
}

TEST_F(RankingTest, EveryWaitEnds) {
  CheckAllOutcomes({
      {"ranking.get", [&] { Call("OpenRankingPanel"); }},
      {"ranking.reward.list",
       [&] {
         Answers.erase("ranking.reward.list");
         Call("OnRequestInformationGet", Event("prepare", "notice"));
         Call("OpenRankingPanel");
       }},
  });
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "") << "the panel closes if nothing can be loaded";
}

TEST_F(RankingTest, IgnoresRepliesForTheFormerEvent) {
  struct Case {
    const char *Command, *State, *Status, *NextState, *NextStatus, *NextEvent;
  };
  const Case cases[]{
      {"ranking.reward.list", "prepare", "notice", "running", "start", "fair"},  // the announced ranking begins
      {"ranking.get", "running", "start", "prepare", "notice", "races"},         // another event is announced
      {"ranking.get", "running", "start", "running", "start", "races"},          // another event is running
  };
  const std::string standings = Standings("running", "running", Rank("self", 30)), rewards = R"({"rewards":[]})";
  for (const Case& one : cases) {
    SCOPED_TRACE(one.NextEvent);
    Answers["ranking.get"] = standings;
    Answers["ranking.reward.list"] = rewards;
    Call("OnRequestInformationGet", Event(one.State, one.Status, "before"));
    OpenPanel();
    Answers.erase(one.Command);
    Touch("group");
    Call("OnRequestInformationGet", Event(one.NextState, one.NextStatus, one.NextEvent));
    EXPECT_TRUE(Answer(one.Command, one.Command == std::string("ranking.get") ? standings : rewards));
    Wait(0.5);
    PendingCommands.clear();
  }
  Call("OpenRankingPanel");
  Wait(0.5);
  Sent.clear();
  Touch("group");
  EXPECT_THAT(Sent, Contains(testing::HasSubstr("group"))) << "the group has its own ranking";
}
