// Tests of the quest scene with simulated server replies.
#include "game/core/services/ModeUtility.h"
#include "game/features/quest/QuestPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

const char* const STORY = R"({
  "base":{"questId":"story01_01_v2","areaCategory":"forest","list":[
    {"questId":"story01_01_v2","title":"Turnips","step":1,"total":3,"isNow":true,"rewards":[{"type":"coin","code":"coin","value":50}],
     "tasks":[{"type":"plant","code":"turnip","quantity":3,"title":"Plant","icon":"plant"},
              {"type":"make","code":"cooking_soup","quantity":1,"title":"Soup","info":"Stir"}]},
    {"questId":"story01_02_v2","title":"Rain","step":2,"total":3,"tasks":[{"type":"water","code":"","quantity":5,"title":"Water"}]},
    {"questId":"story01_03_v2","title":"Fun","step":3,"total":3,"tasks":[{"type":"dance","code":"","quantity":1,"title":"?"}]}]},
  "event":{"eventId":"fair","status":"start","areaCategory":"fairground","list":[
    {"questId":"event_fair_1","title":"Fair","step":1,"total":1,"isNow":true,"tasks":[{"type":"gacha","code":"","quantity":1}]}]},
  "archive":{"eventId":"boat","areaCategory":"lake","list":[
    {"questId":"event_boat_1","title":"Boat","step":1,"total":1,"isNow":true,"tasks":[{"type":"till","code":"","quantity":1}]}]}})";

template <class T> std::shared_ptr<T> Read(const std::string& json) {
  auto record = std::make_shared<T>();
  ReadJson(*Json::Parse(json), *record);
  return record;
}

DataList<QuestProceedData> Proceeds(const std::string& quest, const std::string& type, const std::string& code,
                                    int progress, const std::string& label = "base") {
  return {Read<QuestProceedData>(R"({"questId":")" + quest + R"(","label":")" + label + R"(","task":{"type":")" + type +
                                 R"(","code":")" + code + R"(","progress":)" + std::to_string(progress) + "}}")};
}

std::shared_ptr<QuestCompleteData> Cleared(const std::string& quest, int step, int total,
                                           const std::string& label = "base") {
  return Read<QuestCompleteData>(R"({"questId":")" + quest + R"(","label":")" + label + R"(","step":)" +
                                 std::to_string(step) + R"(,"total":)" + std::to_string(total) +
                                 R"(,"drops":[{"type":"coin","value":50},{"type":"tips"}]})");
}

class QuestTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Open("Quest", "OnRequestInformationGet", Read<InformationGetData>(STORY));
    view = World::FindComponent<QuestView>();
    Wait(0.3);  // pages are created one per frame
    TakeCalls();
  }
  void Clear(DataList<QuestCompleteData> quests, const std::string& command) {
    Call("OnQuestComplete", std::move(quests), command, DataList<PresentchanceData>());
  }
  std::string Progress(int page, size_t task) const {
    auto* const shown = static_cast<QuestTaskView*>(view->Window("base")->PageView().PageList[size_t(page)].Get());
    return shown->Tasks()[task]->Host().Find("progressBackground/progressText")->Get<YRText>()->Text();
  }

  WeakRef<QuestView> view;
};

}  // namespace

TEST_F(QuestTest, FirstOpeningTurnsToTheFirstStep) {
  Call("OpenBasePanel");
  const QuestWindow& window = *view->Window("base");
  EXPECT_EQ(window.CurrentStep(), 0);
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "base");
  Wait(2);
  EXPECT_EQ(window.CurrentStep(), 1);
  EXPECT_EQ(window.PageView().CurrentPage(), 1);
  EXPECT_GT(window.X(), 0);

  Call("OpenEventPanel");  // replaces the story's panel
  EXPECT_LT(window.X(), 0);
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "event");
  TakeCalls();
  Call("OpenEventPanel");  // the second call closes the panel
  EXPECT_EQ(Call("CurrentType").As<std::string>(), "");
  EXPECT_THAT(TakeCalls(), ElementsAre("Area.SetNormalMode", "InformationUI.ChangeSelectIcon,event,False,False"));
}

TEST_F(QuestTest, TurnsToTheFirstStepEvenAfterProgress) {
  Call("OnQuestProceed", Proceeds("story01_01_v2", "plant", "turnip", 2));
  Call("OpenBasePanel");
  Wait(2);
  EXPECT_EQ(view->Window("base")->PageView().CurrentPage(), 1);
  EXPECT_EQ(Progress(1, 0), "2/3");
}

TEST_F(QuestTest, ShowsProgressMadeDuringALostConnection) {
  std::string later = STORY;
  later.insert(later.find(R"("quantity":3)"), R"("progress":2,)");
  Call("OnRequestInformationGet", Read<InformationGetData>(later));
  Wait(0.3);
  EXPECT_EQ(Progress(1, 0), "2/3");
}

TEST_F(QuestTest, AnimatesProgressWhenThePanelOpens) {
  Call("OpenBasePanel");
  Wait(2);
  Call("CloseQuestView", true, true);
  Call("OnQuestProceed", Proceeds("story01_01_v2", "plant", "turnip", 2));
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.OnQuestInfoEffect,base"));
  EXPECT_EQ(Progress(1, 0), "0/3");
  Call("OpenBasePanel");
  Wait(1);
  EXPECT_EQ(Progress(1, 0), "2/3");

  Call("CloseQuestView", true, true);
  DataList<QuestCompleteData> cleared{Cleared("story01_01_v2", 1, 3)};
  const std::weak_ptr coins = cleared[0]->Drops[0];
  Clear(std::move(cleared), "soil.plant");
  EXPECT_EQ(Call("GetBaseQuestId").As<std::string>(), "story01_02_v2");
  Wait(12);  // waits until the celebration is over
  EXPECT_TRUE(coins.expired()) << "while the drops exist, their coins are missing in the displayed balance";
  Call("OpenBasePanel");
  EXPECT_EQ(view->Window("base")->CurrentStep(), 1);
  Wait(3);
  EXPECT_EQ(Progress(1, 0), "3/3");
  EXPECT_EQ(view->Window("base")->CurrentStep(), 2);
}

TEST_F(QuestTest, DistinguishesPastEventsFromTheCurrentOne) {
  struct Case {
    const char *Label, *Quest;
    std::vector<std::string> Calls;
  };
  const Case cases[]{
      {"event",
       "event_fair_1",
       {"InformationUI.SetEventIconMode,event,False", "InformationUI.OnQuestInfoEffect,event",
        "InformationUI.OnQuestProceed,event"}},
      {"event",
       "event_boat_1",
       {"InformationUI.SetEventIconMode,archive,False", "InformationUI.OnQuestInfoEffect,event",
        "InformationUI.OnQuestProceed,event"}},
      {"event", "event_gone_1", {}},
      {"spot", "spot_1", {}},  // the player has no spot quests
      {"fishing", "bucket", {}},
  };
  for (const Case& one : cases) {
    Call("OnQuestProceed", Proceeds(one.Quest, "gacha", "", 1, one.Label));
    EXPECT_EQ(TakeCalls(), one.Calls) << one.Quest;
  }
}

TEST_F(QuestTest, ReportsTheEndOfLoadingForAnyReply) {
  const char* const odd[]{
      "{}", R"({"base":{"questId":"story01_01_v2","list":[]},"event":{"status":"start","eventId":"x"}})",
      R"({"base":{"disabled":true},"event":{"status":"notice","eventId":"y","term":{"start":0,"end":1}},"archive":{"eventId":"z","list":[]}})",
      R"({"base":{"questId":"one","list":[{"questId":"one"}]},"event":{"status":""}})"};
  for (const char* const reply : odd) {
    Call("OnRequestInformationGet", Read<InformationGetData>(reply));
    EXPECT_THAT(TakeCalls(), Contains("Area.LoadedQuest")) << reply;
    for (const char* const panel : {"OpenEventPanel", "OpenBasePanel"}) Call(std::string(panel));
    Wait(1);
    EXPECT_EQ(Call("GetBaseQuestSeriesNo").As<int>(), reply == odd[3] ? -1 : 1);
  }
  Call("OnRequestInformationGet", std::shared_ptr<InformationGetData>());
  EXPECT_THAT(TakeCalls(), Contains("Area.LoadedQuest"));
}

TEST_F(QuestTest, EndsTheTutorialAfterALostConnection) {
  Main->Model.IsTutorial = true;
  for (const char* const answer : {"!disconnected", R"({"success":true})"}) {  // the command is sent after each login
    Call("OnRequestInformationGet", Read<InformationGetData>(STORY));
    TakeCalls();
    EXPECT_TRUE(Answer("user.tutorial.end", answer));
    RunFrames(2);
  }
  const auto calls = TakeCalls();
  EXPECT_THAT(calls, Contains("Main.CompleteTutorial"));
  EXPECT_THAT(calls, Contains("InformationUI.RequestInformationGet")) << "the signs were locked";
}

TEST_F(QuestTest, SignsThatArriveBeforeTheTutorialEndsAreUnlocked) {
  Main->Model.IsTutorial = true;
  Clear({Cleared("story00_02_v2", 2, 2)}, "grids.harvest");
  Call("OnRequestInformationGet", Read<InformationGetData>(STORY));
  TakeCalls();
  EXPECT_TRUE(Answer("user.tutorial.end", R"({"success":true})"));
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.RequestInformationGet"));
}

TEST_F(QuestTest, TheEndOfASeriesIsCelebratedStepByStep) {
  Main->Model.IsSelfArea = Main->Model.IsUserArea = false;
  const auto last = Cleared("story01_03_v2", 3, 3);
  last->Cinema = Read<QuestCinemaData>(R"({"end":"film"})");
  Clear({last}, "shop.item");
  std::vector<std::pair<double, std::string>> steps;
  bool isLocked = true;
  const auto note = [&](double now) {
    for (const std::string& call : TakeCalls()) {
      const std::string name = call.substr(0, call.find(','));
      if (name == "Area.StartCinema") EXPECT_TRUE(isLocked) << "input stays blocked until the film starts";
      if (name.starts_with("Apprise") || name.starts_with("Bbs") || name.starts_with("Abundance") ||
          name.ends_with("CollectAllDrops"))
        continue;
      steps.emplace_back(std::round(now * 10) / 10, name);
    }
  };
  note(0);
  const size_t begun = steps.size();
  EXPECT_TRUE(Call("IsPlayingQuestClearAnimation").As<bool>());
  for (double now = 0; now < 9; now += 0.1) {
    isLocked = World::FindNode("base")->Find("lockLayer");
    Wait(0.1);
    note(now + 0.1);
    if (now > 5 && now < 5.1) Call("OnRequestInformationGet", Read<InformationGetData>(STORY));
  }
  steps.erase(steps.begin(), steps.begin() + std::ptrdiff_t(begun));
  std::vector<std::string> order;
  for (auto& [when, name] : steps) order.push_back(name);
  const std::vector<std::string> expected{"AreaUI.SetHideUIMode",  "Area.QuestStepClear",
                                          "GlobalUI.ShowGiftBox",  "Area.QuestClearZoomOutAvatar",
                                          "GlobalUI.OnQuestClear", "InformationUI.RequestInformationGet",
                                          "AreaUI.SetShowUIMode",  "InformationUI.OnUpdateInformation",
                                          "Area.StartCinema",      "GlobalUI.RequestNotificationCheck"};
  auto at = order.begin();
  for (const std::string& step : expected) {
    at = std::find(at, order.end(), step);
    ASSERT_NE(at, order.end()) << step << " in " << testing::PrintToString(steps);
  }
  EXPECT_FALSE(Call("IsPlayingQuestClearAnimation").As<bool>());
}

TEST_F(QuestTest, ThePhotoOfAPastEventShowsItsName) {
  Clear({Cleared("event_boat_1", 1, 1, "event")}, "gacha.buy");
  Wait(12);
  EXPECT_THAT(TakeCalls(),
              Contains(testing::AllOf(StartsWith("GlobalUI.SetEventClearCapture"), testing::EndsWith("Boat"))));
  Call("OnRequestInformationGet", Read<InformationGetData>(STORY));  // as after a short loss of the connection
  EXPECT_THAT(TakeCalls(), Not(Contains(StartsWith("GlobalUI.ResetEventClearCapture"))));
}

TEST_F(QuestTest, PlaysOnlyTheFilmAfterAnEarlierCelebration) {
  Main->Model.IsSelfArea = Main->Model.IsUserArea = false;
  const auto step = Cleared("story01_02_v2", 2, 3);
  step->Label = "film";
  step->Cinema = Read<QuestCinemaData>(R"({"end":"film"})");
  Clear({step}, "area.enter");
  Wait(4);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("Area.StartCinema")));
  Call("OnEndCinema");
  Wait(12);
  EXPECT_THAT(TakeCalls(), Not(Contains(StartsWith("Area.QuestStepClear"))));
  EXPECT_FALSE(Call("IsPlayingQuestClearAnimation").As<bool>());

  for (const bool isUserArea :
       {true, false}) {  // in a garden, and after the player has gone from the forest to the town
    Main->Model.IsUserArea = isUserArea;
    Replies["CommonUI.IsActiveLoading"] = true;
    Clear({step}, "area.enter");
    Main->Model.AreaEnterData = Read<AreaEnterData>(R"({"area":{"_id":"pinotown"}})");
    Replies.erase("CommonUI.IsActiveLoading");
    Wait(4);
    EXPECT_THAT(TakeCalls(), Not(Contains(StartsWith("Area.StartCinema"))));
    EXPECT_FALSE(Call("IsPlayingQuestClearAnimation").As<bool>());
    Main->Model.AreaEnterData = nullptr;
  }
}

TEST_F(QuestTest, CelebratesWhenTheGardenIsSeenAndBlocksInputOnlyThen) {
  Main->Host().Add<Camera>();  // that of the scene only renders pictures
  Node& page = Node::Create("page");
  page.Add<Canvas>();
  page.Add<Image>();
  const auto isCelebrated = [this] {
    const auto calls = TakeCalls();
    return std::ranges::any_of(calls, [](auto& call) { return call.starts_with("Area.QuestStepClear"); });
  };
  const auto isBlocked = [] { return World::FindNode("base")->Find("lockLayer") != nullptr; };

  Clear({Cleared("story01_02_v2", 2, 3)}, "gacha.select");
  EXPECT_THAT(TakeCalls(),
              AllOf(Contains(StartsWith("Pocket.HideUIMotion")), Contains("Friends.OnEndShowFriendsList,False")));
  Wait(8);
  EXPECT_FALSE(isBlocked() || isCelebrated()) << "a page covers the garden";
  Call("OnUpdateLevelUp");
  page.SetActive(false);
  Wait(8);
  EXPECT_FALSE(isBlocked() || isCelebrated()) << "the new level is shown first";
  Call("OnCompleteLevelUp");
  Wait(0.1);
  EXPECT_TRUE(isBlocked());
  Wait(10);
  EXPECT_TRUE(isCelebrated() && !isBlocked());
  EXPECT_FALSE(Call("IsUnfinished").As<bool>());
  Call("OnUpdateLevelUp");
  EXPECT_TRUE(Call("IsUnfinished").As<bool>()) << "a new day would restart the game before the level is shown";
  Call("OnCompleteLevelUp");

  Clear({Cleared("story01_02_v2", 2, 3)}, "grids.water");
  Wait(0.1);
  EXPECT_TRUE(isBlocked()) << "while the water is poured";
  page.SetActive(true);  // the player had touched its button before
  Wait(8);
  EXPECT_FALSE(isBlocked() || isCelebrated());
  page.SetActive(false);
  Wait(10);
  EXPECT_TRUE(isCelebrated());
}

TEST_F(QuestTest, QuestsClearedWhileFishingAreCelebratedLater) {
  struct Pond final : BasePresenter {
    std::string SceneName() const override { return "Fishing"; }
    void OnInitialize() override {}
  };
  Node& pond = Node::Create("pond");
  pond.Add<Pond>();
  Replies["Fishing.IsOpen"] = true;
  Wait(0.1);
  TakeCalls();
  const auto won =
      Read<PresentchanceData>(R"({"type":"firstCome","drops":[{"type":"item","code":"stall","value":1}]})");
  Call("OnQuestComplete",
       DataList<QuestCompleteData>{Cleared("event_fair_1", 1, 1, "event"), Cleared("spot_1", 1, 1, "spot")},
       std::string("fishing.catch.success"), DataList<PresentchanceData>{won});
  Wait(8);
  EXPECT_THAT(TakeCalls(), IsEmpty());
  pond.Destroy();
  Replies["Area.IsEndAreaEnterProcess"] = true;
  Call("CheckAndStartReserveSpotQuestComplete");
  Wait(12);
  const auto calls = TakeCalls();
  EXPECT_EQ(std::ranges::count_if(calls, [](auto& call) { return call.starts_with("Area.QuestStepClear"); }), 1);
  EXPECT_THAT(calls, Contains(StartsWith("GlobalUI.ShowGiftBox,firstCome")));
}

TEST_F(QuestTest, KeepsTheGardenToolsDuringACelebration) {
  ModeUtility::CurrentAreaMode = SelectMode::Water;
  Clear({Cleared("story01_03_v2", 3, 3)}, "grids.harvest");
  Wait(20);
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  EXPECT_THAT(TakeCalls(), AllOf(Contains(StartsWith("Area.QuestStepClear")), Not(Contains(StartsWith("AreaUI.Set")))));
}

TEST_F(QuestTest, ShortcutsOpenTheScreenOfEachTask) {
  Replies["Area.GetSoilNum"] = 4;
  Replies["Area.GetPlantableSoilNum"] = 0;
  Replies["Area.GetAreaId"] = std::string("forest");
  Replies["Area.TryAreaNpcTap"] = true;
  struct Case {
    const char *Type, *Code, *AtHome, *Elsewhere;  // area that is entered, or scene and method that are called
  };
  const Case cases[]{
      {"abundance", "", "InformationUI.OnTapped,abundance", "self"},
      {"areaEnter", "", "GlobalUI.OnClickAreaListButton", "GlobalUI.OnClickAreaListButton"},
      {"cooking", "soup", "Area.OnSelectProductionFurniture", "Area.OnSelectProductionFurniture"},
      {"craft", "lamp", "Area.OnSelectProductionFurniture", "Area.OnSelectProductionFurniture"},
      {"designSave", "", "AreaUI.OnClickAreaDesignButton", "self"},
      {"skinsetSave", "", "GlobalUI.OnClickSkinsetButton", "self"},
      {"dressupSave", "", "GlobalUI.OnClickDressupButton", "GlobalUI.OnClickDressupButton"},
      {"bodySave", "", "GlobalUI.OnClickDressupButton", "GlobalUI.OnClickDressupButton"},
      {"areaSave", "", "AreaUI.SetEditMode", "self"},
      {"furnitureReplace", "", "AreaUI.SetEditMode", "self"},
      {"place", "", "AreaUI.SetEditMode", "self"},
      {"till", "", "AreaUI.SetEditMode", "self"},
      {"help", "", "GlobalUI.OnClickFriendButton", "AreaUI.OnClickHelpModeButton"},
      {"water", "", "AreaUI.OnClickWaterModeButton", "self"},
      {"harvest", "", "AreaUI.OnClickHarvestModeButton", "self"},
      {"plant", "", "CommonUI.ShowErrorToast,畑に空きがないので、植物を植えられません", "self"},
      {"get", "material_harvest_x", "AreaUI.OnClickHarvestModeButton", "self"},
      {"get", "material_crystal_x", "", ""},
      {"use", "instant_luck_1", "AreaUI.TryEnterItemMode,instant_luck", "self"},
      {"use", "instant_heal", "GlobalUI.OnClickPocketButton", "self"},
      {"buy", "", "forest", ""},
      {"sell", "", "forest", ""},
      {"sellCoin", "", "forest", ""},
      {"coin", "", "forest", ""},
      {"exchange", "", "forest", ""},
      {"barter", "", "forest", ""},
      {"recipeExchange", "", "forest", ""},
      {"gacha", "", "GlobalUI.OnClickGachaButton,,", "GlobalUI.OnClickGachaButton,,"},
      {"point", "", "", ""},
  };
  for (const Case& one : cases) {
    for (const bool isAtHome : {true, false}) {
      Main->Model.IsSelfArea = isAtHome;
      Main->Entered.clear();
      Call("OpenBasePanel");
      Call("CloseQuestView", false, false);
      Call("SetQuestShortcutType", "base");
      TakeCalls();
      Call("OnTappedShortcutButton", one.Type, one.Code, "");
      const auto calls = TakeCalls();
      std::string last = Main->Entered.empty() ? "" : Main->Entered.back();
      if (last.empty() && !calls.back().starts_with("InformationUI.ChangeSelectIcon")) last = calls.back();
      const std::string expected = isAtHome ? one.AtHome : one.Elsewhere;
      EXPECT_TRUE(expected.empty() ? last.empty() : last.starts_with(expected))
          << one.Type << " " << isAtHome << ": " << last;
      EXPECT_EQ(Call("CurrentType").As<std::string>(), "");
    }
  }
  Call("OnTappedShortcutButton", "get", "material_crystal_x", "cooking");
  EXPECT_THAT(TakeCalls(), Contains(testing::EndsWith(",cooking,material_crystal_x")))
      << "the workbench receives the quest type and the item";
  EXPECT_EQ(Call("TakeProduct").As<std::string>(), "material_crystal_x");
  Main->Model.IsSelfArea = false;
  Main->Model.IsUserArea = false;
  Call("OnTappedShortcutButton", "help", "", "");
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.OnClickFriendButton"))
      << "the forest belongs to no player, so nobody can be helped there";

  const auto opensMap = [&](const char* label) {
    Call("SetQuestShortcutType", label);
    TakeCalls();
    Call("OnTappedShortcutButton", "sell", "", "");
    return std::ranges::count(TakeCalls(), "GlobalUI.OnClickAreaListButton") > 0;
  };
  EXPECT_FALSE(opensMap("base"));
  Replies["Area.TryAreaNpcTap"] = false;
  EXPECT_TRUE(opensMap("base")) << "no townsperson here buys items";
  EXPECT_TRUE(opensMap("spot"));
  Replies["Area.TryAreaNpcTap"] = true;
  Replies["Area.GetAreaId"] = std::string("town");
  Main->Entered.clear();
  EXPECT_TRUE(opensMap("base")) << "the quest belongs to another area";
  EXPECT_THAT(Main->Entered, testing::IsEmpty());
}
