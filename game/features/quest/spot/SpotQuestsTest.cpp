// Tests of the short quests' cards.
#include "game/features/quest/QuestPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::StartsWith;

namespace {

class SpotQuestsTest : public SceneTest {
 protected:
  static std::string Favour(const std::string& id, const std::string& more,
                            const std::string& task = R"("type":"water","code":"")") {
    return R"({"questId":")" + id + R"(","tasks":[{)" + task + R"(,"quantity":5}],)" + more + "}";
  }
  void Fill(const std::string& quests, bool isNew = false) {
    auto news = std::make_shared<InformationGetData>();
    ReadJson(
        *Json::Parse(R"({"spot":{"isNew":)" + std::string(isNew ? "true" : "false") + R"(,"list":[)" + quests + "]}}"),
        *news);
    if (!World::FindComponent<QuestView>()) Open("Quest", "OnRequestInformationGet", news);
    else Call("OnRequestInformationSpotGet", news->Spot);
    Wait(0.3);
    cards = World::FindNode("spotQuestView")->FindAllInSubtree<SpotQuestItem>();
  }
  static bool Sees(const SpotQuestItem& card, const char* node) { return card.Host().Find(node)->Active(); }
  static std::string Reads(const SpotQuestItem& card, const char* node) {
    return card.Host().Find(node)->ActiveInTree() ? card.Host().Find(node)->Get<YRText>()->Text() : "";
  }

  std::vector<SpotQuestItem*> cards;
};

}  // namespace

TEST_F(SpotQuestsTest, CardsShowTheEndAndTheRemainingRuns) {
  struct Case {
    const char *Favour, *Term, *Repeat;
  };
  // Thursday, 9 January 2020, 10:00 in Japan
  const std::string term = R"(,"term":{"start":0,"end":1578531600000})";
  const Case cases[]{
      {R"("type":"daily")", "毎日<size=8>午前10時</size>リセット", ""},
      {R"("type":"weekly")", "毎週<size=8>木曜日午前10時</size>リセット", ""},
      {R"("type":"repeat","limit":1)", "<size=8>2020/01/09 10:00</size>まで", "繰り返しOK"},
      {R"("type":"repeat","limit":3)", "<size=8>2020/01/09 10:00</size>まで", "あと3回可能"},
      {R"("type":"normal")", "<size=8>2020/01/09 10:00</size>まで", ""},
  };
  std::string all;
  for (const Case& one : cases) all += Favour(one.Repeat, one.Favour + term) + ",";
  Fill(all + Favour("endless", R"("type":"normal")") + R"(,{"questId":"nothing to do"})");
  Call("OpenSpotPanel");
  ASSERT_EQ(cards.size(), std::size(cases) + 1);
  for (size_t i = 0; i < std::size(cases); ++i) {
    EXPECT_EQ(Reads(*cards[i], "termBackgroundImage/termText"), cases[i].Term);
    EXPECT_EQ(Reads(*cards[i], "repeatText"), cases[i].Repeat);
    EXPECT_FALSE(cards[i]->ShortcutButton().Enabled()) << "the quest has ended";
  }
  EXPECT_EQ(Reads(*cards.back(), "termBackgroundImage/termText"), "");
  EXPECT_TRUE(cards.back()->ShortcutButton().Enabled());
}

TEST_F(SpotQuestsTest, MarksNewQuestsOnce) {
  Fill(Favour("a", R"("isNew":true)") + "," + Favour("b", R"("flags":["recommend"])"), true);
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.OnStandbyNoti,spot"));
  for (const bool isNew : {true, false}) {
    Call("OpenSpotPanel");
    Wait(0.2);
    EXPECT_EQ(Sees(*cards[0], "newIcon"), isNew);
    EXPECT_FALSE(Sees(*cards[1], "newIcon"));
    Call("OpenSpotPanel");
    EXPECT_EQ(Call("CurrentType").As<std::string>(), "");
  }
  Fill("");
  Call("OpenSpotPanel");
  EXPECT_TRUE(World::FindNode("emptyContainer"));
}

TEST_F(SpotQuestsTest, ACardCountsUpWhenTheBoardOpens) {
  Fill(Favour("a", R"("type":"daily")") + "," +
       Favour("b", R"("type":"daily")", R"("type":"make","code":"cooking_soup")"));
  auto proceed = std::make_shared<QuestProceedData>();
  ReadJson(*Json::Parse(R"({"questId":"a","label":"spot","task":{"type":"water","code":"","progress":4}})"), *proceed);
  Call("OnQuestProceed", DataList<QuestProceedData>{proceed});
  EXPECT_EQ(cards[0]->Host().Find("progressBackground/progressText")->Get<YRText>()->Text(), "0/5");
  Call("OpenSpotPanel");
  Wait(1);
  EXPECT_EQ(Reads(*cards[0], "progressBackground/progressText"), "4/5");
  TakeCalls();
  Tap(cards[1]->ShortcutButton());
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("Area.OnSelectProductionFurniture")));
}
