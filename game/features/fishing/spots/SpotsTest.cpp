// Tests of choosing a fishing spot, with simulated server replies.
#include "game/core/services/LocalPreferences.h"
#include "game/features/fishing/spots/FishingInformationUIPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

class SpotsTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    LocalPreferences::IsFishingStarted.Set(true);
    Answers["fishing.area.list"] = R"({"list":[
      {"code":"fishing_1","name":"みずたまいけ","isNew":true},
      {"code":"fishing_2","name":"ほしのみさき","term":{"end":4102444800000},"isLimitedFish":true},
      {"code":"fishing_3","name":"まんまる","isLocked":true,"conditions":[{"description":"Lv.9"}]}]})";
    Answers["fishing.fish.list"] = R"({"base":{"count":2,"total":9,"list":[
        {"code":"a","name":"めだか","count":3,"rarity":"rare","size":4},{"code":"b","name":"ふな"},{"code":"c"},{"code":"d"},
        {"code":"e"},{"code":"f"},{"code":"g"},{"code":"h","name":"こい","count":1},{"code":"i"}]},
      "other":{"total":1,"list":[{"code":"boot"}]},"limited":{"list":[]}})";
    Answers["fishing.reward.list"] = R"({"base":{"list":[
        {"type":"repeat","tasks":[{"code":"a","title":"めだか","quantity":5,"progress":2},{"code":"x","icon":"task_fish"}],
         "rewards":[{"code":"instant_heal_10","name":"おにぎり","value":2}]},
        {"isCleared":true,"tasks":[{"code":"a"},{"code":"a"},{"code":"a"},{"code":"a"}]}]}})";
  }
  void Open(const char* area = "", const char* page = "", bool isLimited = false) {
    OpenBehindLoading("FishingInformationUI", "OpenScene", area, page, isLimited);
    view = World::FindComponent<FishingInformationUIView>();
  }
  bool IsOpen() { return Main->IsLoadedScene(ProjectScene::FishingInformationUI()); }
  static std::vector<FishingAreaInformationView*> Spots() {
    return World::FindComponent<FishingAreaListView>()->Host().FindAllInSubtree<FishingAreaInformationView>();
  }
  template <class T> static std::vector<T*> All() {
    return World::FindComponent<FishingInformationUIView>()->Host().FindAllInSubtree<T>(false);
  }
  static bool Seen(const char* name) { return World::FindNode(name) && World::FindNode(name)->ActiveInTree(); }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }

  WeakRef<FishingInformationUIView> view;
};

}  // namespace

TEST_F(SpotsTest, ShowsWhichSpotsAreOpen) {
  Open();
  EXPECT_THAT(Sent, ElementsAre("fishing.area.list:{}"));
  EXPECT_TRUE(Seen("areaListView"));
  EXPECT_FALSE(Seen("listView") || Seen("backButton"));
  const auto spots = Spots();
  ASSERT_EQ(spots.size(), 3u);
  const auto shown = [&](size_t spot, const char* part) { return spots[spot]->Host().Find(part)->Active(); };
  EXPECT_TRUE(shown(0, "newIcon") && shown(1, "timeBar") && shown(2, "lockLayer"));
  EXPECT_FALSE(shown(0, "timeBar") || shown(0, "lockLayer") || spots[2]->SubmitButton().Enabled());

  Press(spots[2]->SubmitButton());
  EXPECT_THAT(Main->Entered, IsEmpty());
  Press(spots[0]->SubmitButton());
  EXPECT_THAT(Main->Entered, ElementsAre("fishing_1"));
  EXPECT_TRUE(IsOpen()) << "stays open until the spot has loaded";
  Call("HideAndCloseScene", true);
  Call("HideAndCloseScene", true);
  Wait(1);
  EXPECT_FALSE(IsOpen());
}

TEST_F(SpotsTest, ALockedSpotShowsItsCondition) {
  Open();
  auto& balloon = *Spots()[2]->Host().Find("unlockConditionBalloon")->Get<GraphicGroup>();
  Wait(1);
  EXPECT_EQ(balloon.Alpha, 1);
  Wait(4);
  EXPECT_EQ(balloon.Alpha, 0);
  for (const auto what : {InputEvent::Press, InputEvent::Release}) SendTouch(what, Spots()[2]->SubmitButton(), -140);
  Wait(0.5);
  EXPECT_EQ(balloon.Alpha, 1);
  EXPECT_EQ(Spots()[0]->Host().Find("unlockConditionBalloon")->Get<GraphicGroup>()->Alpha, 0);
}

TEST_F(SpotsTest, TheBookListsTheFishOfASpot) {
  Open();
  Press(Spots()[0]->FishInfoButton());
  RunFrames(2);
  EXPECT_EQ(Sent.back(), R"(fishing.fish.list:{"code":"fishing_1"})");
  EXPECT_TRUE(Seen("fishListView") && Seen("backButton"));
  EXPECT_FALSE(Seen("areaListView") || Seen("rewardListView") || Seen("limitedAreaLabel"));
  EXPECT_EQ(All<FishingFishItemContainer>().size(), 2u) << "sections without fish are hidden";
  const auto fish = All<FishingFishItemView>();
  ASSERT_EQ(fish.size(), 10u);
  const auto press = [&](size_t which) { Press(*fish[which]->Host().Find("button")->Get<YRBaseButton>()); };
  press(1);
  EXPECT_FALSE(Seen("fishingItemDetailView")) << "fish that were never caught have no details";
  press(0);
  EXPECT_TRUE(Seen("fishingItemDetailView") && Seen("popupLayer"));
  EXPECT_EQ(Text("fishNameText"), "めだか");
  Press(view->FishingItemDetail().CloseButton());
  EXPECT_FALSE(Seen("fishingItemDetailView") || Seen("popupLayer"));

  Press(view->BackButton());
  EXPECT_TRUE(Seen("areaListView"));
  EXPECT_FALSE(Seen("listView") || Seen("backButton"));
  Press(Spots()[1]->FishInfoButton());
  RunFrames(2);
  EXPECT_TRUE(Seen("limitedAreaLabel"));
  EXPECT_THAT(Text("limitedAreaTermText"), testing::HasSubstr("2100"));
}

TEST_F(SpotsTest, RewardsShowTheirRemainingTasks) {
  Open();
  Press(Spots()[0]->RewardsButton());
  RunFrames(2);
  const auto rows = All<FishingRewardItemView>();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0]->Host().FindAllInSubtree<FishingRewardItemTaskView>(false).size(), 2u);
  EXPECT_EQ(rows[1]->Host().FindAllInSubtree<FishingRewardItemTaskView>(false).size(), 3u)
      << "at most three tasks are shown";
  std::string texts;
  for (auto* text : rows[0]->Host().FindAllInSubtree<YRText>(false)) texts += text->Text() + "|";
  EXPECT_THAT(texts, testing::AllOf(testing::HasSubstr("あと3|"), testing::HasSubstr("x2|")));
  Press(*rows[0]->Host().Find("rewardButton")->Get<YRBaseButton>());
  EXPECT_EQ(Text("itemNameText"), "おにぎり");
  EXPECT_TRUE(rows[1]->Host().Find("rewardGetIcon")->Active());
  EXPECT_THAT(TakeCalls(), Contains("Fishing.ChangeInfoKey,rewardList"));
}

TEST_F(SpotsTest, OpensTheBookOfTheCurrentSpot) {
  Open("fishing_1", "fishList");
  EXPECT_THAT(Sent, ElementsAre(R"(fishing.fish.list:{"code":"fishing_1"})", "fishing.area.list:{}"));
  EXPECT_TRUE(Seen("fishListView") && Seen("backButton"));
  EXPECT_FALSE(Seen("areaListView"));
  Press(view->BackButton());
  Press(Spots()[0]->SubmitButton());
  Wait(1);
  EXPECT_FALSE(IsOpen());
  EXPECT_THAT(Main->Entered, IsEmpty()) << "the player is already at this spot";
}

TEST_F(SpotsTest, AsksBeforeChumIsLost) {
  Answers["fishing.area.list"] =
      R"({"list":[{"code":"fishing_1","name":"いけ","isInUseChum":true},{"code":"fishing_2"}]})";
  Open();
  Press(Spots()[1]->SubmitButton());
  EXPECT_THAT(Main->Entered, IsEmpty());
  EXPECT_THAT(Text("descriptionText"), testing::HasSubstr("いけから"));
  Press(view->ChumAlertView().CancelButton());
  EXPECT_FALSE(Seen("chumAlertView") || Seen("popupLayer"));
  Press(Spots()[1]->SubmitButton());
  Press(view->ChumAlertView().SubmitButton());
  Press(Spots()[0]->SubmitButton());
  EXPECT_THAT(Main->Entered, ElementsAre("fishing_2", "fishing_1"));
}

TEST_F(SpotsTest, OpensHelpAndBonusTimeOnce) {
  auto term = std::make_shared<TermData>();
  term->End = 4102444800000;
  Replies["AreaUI.GetFishingAbundanceTerm"] = term;
  Replies["AreaUI.GetFishingAbundanceTimerTxt"] = std::string("あと3日");
  LocalPreferences::IsFishingStarted.Set(false);
  const auto close = [&] {
    Press(view->CloseButton());
    Wait(1);
  };
  for (const auto& [time, help, window] : {std::tuple(1, true, false), {2, false, true}, {3, false, false}}) {
    SCOPED_TRACE(time);
    Open();
    EXPECT_EQ(
        std::ranges::any_of(TakeCalls(), [](auto& call) { return call.starts_with("Faq.OpenManualPage,fishing"); }),
        help);
    EXPECT_EQ(Seen("multipleTimeWindow"), window);
    EXPECT_FALSE(window && Seen("roderaView")) << "the balloon would cover the window";
    EXPECT_FALSE(Seen("popupLayer"));
    EXPECT_EQ(Text("timerText"), "あと3日");
    close();
  }
  EXPECT_EQ(LocalPreferences::FishingAbundanceEndDate.Get(), "2100/01/01 09:00:00");
  Replies.clear();
  Open();
  EXPECT_EQ(LocalPreferences::FishingAbundanceEndDate.Get(), "");
}

TEST_F(SpotsTest, EveryWaitEnds) {
  const auto answers = Answers;
  const auto open = [&](const char* waits) {
    Answers = answers;
    if (!IsOpen()) Open();
    Answers.erase(waits);
  };
  CheckAllOutcomes({
      {"fishing.area.list",
       [&] {
         Answers.clear();
         Open();
       }},
  });
  EXPECT_FALSE(IsOpen()) << "closes if nothing could be loaded";
  CheckAllOutcomes({
      {"fishing.fish.list", [&] { open("fishing.fish.list"), Press(Spots()[0]->FishInfoButton()); }},
      {"fishing.reward.list", [&] { open("fishing.reward.list"), Press(Spots()[0]->RewardsButton()); }},
  });
}
