// Tests the garden's tools with a mock root that records all calls.
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"
#include "game/core/services/VeskClock.h"
#include "game/features/garden/AreaUIUtility.h"
#include "game/features/garden/ToolsTest.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

namespace {

struct ToolsRoot final : MainPresenterMock {
  std::string calls;
  std::vector<std::string> errors;  // messages shown over plants or as a toast
  std::vector<std::shared_ptr<ServerRequestCommand>> sent;
  std::map<std::string, CallValue, std::less<>> answers;

  void PipeScene(PipeCommand command, bool) override {
    calls += command.SceneName + "." + std::string(command.MethodName) + " ";
    if (command.MethodName == "ShowPlantErrorStatusByCoord") errors.push_back(command.Args[1].As<std::string>());
    if (command.MethodName == "ShowErrorToast") errors.push_back(command.Args[0].As<std::string>());
    if (command.SceneName == "Area") FollowArea(command.MethodName);
  }
  CallValue ReciprocateScene(const PipeCommand& command) override {
    const auto found = answers.find(std::string_view(command.MethodName));
    return found == answers.end() ? CallValue() : found->second;
  }
  void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override { sent.push_back(std::move(command)); }
};

class GardenToolsTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    root = &Node::Create("root").Add<ToolsRoot>();
    Start(World::GlobalOwner(), [] { return Open(); });
    RunUntil([] { return World::FindComponent<AreaUIPresenter>(); });
    RunFrames(3);
    tools = World::FindComponent<AreaUIPresenter>();
    Call("DidEnterArea");
    Wait(2);
  }
  void TearDown() override {
    ModeUtility::CurrentAreaMode = SelectMode::Normal;
    UITest::TearDown();
  }
  static Task<> Open() { co_await Scenes::Load("AreaUI"); }

  template <class... A> CallValue Call(std::string_view name, A... with) {
    return tools->Call(name, PipeCommand::List(std::move(with)...));
  }
  std::string TakeCalls() { return std::exchange(root->calls, ""); }
  /// Returns the commands sent since the last call, with their arguments.
  std::string TakeSent() {
    std::string all;
    for (; reported < root->sent.size(); ++reported) {
      all += std::string(root->sent[reported]->CommandName()) + root->sent[reported]->Args() + " ";
    }
    return all;
  }
  template <class T> void Answer(T reply) {
    root->sent.back()->OnExecute(std::make_shared<T>(std::move(reply)));
    Wait(0.3);  // requests for lists are at least 0.2 seconds apart
  }

  using MenuButton = YRRichButton& (GardeningMenuView::*)() const;
  /// Taps two buttons of the menu in quick succession, and returns the calls to other scenes that follow.
  std::string TapBoth(MenuButton first, MenuButton second) {
    auto& menu = tools->View().GardeningMenu();
    Tap(menu.GardeningMenuButton());
    Wait(0.5);
    TakeCalls();
    for (const MenuButton button : {first, second}) Tap((menu.*button)());
    Wait(1);
    return TakeCalls();
  }

  static ItemListGardenItemData Plants(const char* type, int count, int page = 1, int pages = 1) {
    ItemListGardenItemData reply;
    reply.Type = type;
    reply.Page = page;
    reply.Maxpage = pages;
    for (int i = 0; i < count; ++i) {
      auto plant = std::make_shared<GardeningItemData>();
      plant->Code = "seed_" + std::to_string(i);
      plant->Name = "かぶ";
      reply.List.push_back(plant);
    }
    return reply;
  }
  std::shared_ptr<PlantStatusData> Plant() const {
    auto plant = std::make_shared<PlantStatusData>();
    plant->Code = "plant_turnip";
    plant->Name = "しろくておおきなかぶ";
    return plant;
  }

  ToolsRoot* root = nullptr;
  AreaUIPresenter* tools = nullptr;
  size_t reported = 0;
};

}  // namespace

TEST_F(GardenToolsTest, PlantsFromListAndConfirms) {
  auto& menu = tools->View().GardeningMenu();
  Tap(menu.GardeningMenuButton());
  Wait(0.5);
  TakeCalls();
  TakeSent();
  Tap(menu.PlantButton());
  EXPECT_TRUE(
      TakeCalls().starts_with("Area.StartSelectPlant InformationUI.HideUIMotion GlobalUI.HideUIMotion "
                              "Area.ClearSingleSelect GlobalUI.SetMode "));
  Wait(1);
  EXPECT_TRUE(TakeSent().starts_with("item.garden.recommend.list"));
  Answer(Plants("recommend_plant", 0));
  EXPECT_NE(TakeSent().find("vegetable"), std::string::npos);
  Answer(Plants("vegetable", 3));
  RunFrames(2);
  TakeCalls();
  Tap(*tools->View().PlantList().Host().FindAllInSubtree<PlantListItemView>().at(1));
  EXPECT_NE(TakeCalls().find("Area.StartPlant "), std::string::npos);
  Call("SetAreaSelectedCount", 2, 5);
  Call("EnableDecideButton");
  Wait(1);
  auto& decide = *tools->View().GardeningUI().Host().Find("decideButton");
  TakeCalls();
  Tap(decide);
  EXPECT_TRUE(TakeCalls().starts_with("Area.WaitingMotionLockScreen Area.DecidePlant InformationUI.ShowUIMotion "));
}

TEST_F(GardenToolsTest, LockedPlantShowsHintWhilePressed) {
  Call("OnClickPlantModeButton");
  Wait(1);
  Answer(Plants("recommend_plant", 1));
  auto& list = tools->View().PlantList();
  GardeningItemData locked;
  locked.IsLocked = true;
  auto& plant = *list.AddThumbnail(locked).Host().FindUpwards<PlantListItemView>();
  list.Refresh();
  RunFrames(2);
  const Node& words = plant.UnlockHintBalloon().Host();
  SendTouch(InputEvent::Press, plant.UnlockHintButton());
  Wait(2);
  EXPECT_TRUE(words.Active());
  SendTouch(InputEvent::Release, plant.UnlockHintButton());
  Wait(1);
  EXPECT_FALSE(words.Active());
}

TEST_F(GardenToolsTest, TappedPlantStartsPossibleWork) {
  struct Case {
    bool isSelfArea;
    Callback<void(PlantStatusData&)> plant;
    int today, area;
    const char* call;
    const char* error;
  };
  const Case cases[]{
      {true, [](PlantStatusData& plant) { plant.IsHarvestable = true; }, 0, 0, "StartHarvestWithInitialItem", ""},
      {true, [](PlantStatusData& plant) { plant.IsWaterable = true; }, 0, 0, "StartWaterWithInitialItem", ""},
      {true, [](PlantStatusData& plant) { plant.WaterLevel = 3; }, 0, 0, "StartWater ", "お水が満タンです"},
      {true, [](PlantStatusData&) {}, 0, 0, "StartWater ", "お水があげられません"},
      {false, [](PlantStatusData& plant) { plant.IsHelpable = true; }, 5, 3, "StartHelpWithInitialItem", ""},
      {false, [](PlantStatusData&) {}, 5, 3, "StartHelp ", "お手伝い済みです"},
      {false, [](PlantStatusData&) {}, 5, 0, "SingleSelect", "本日、このお庭でのお手伝いは終わりました。"},
      {false, [](PlantStatusData&) {}, 0, 3, "SingleSelect", "お手伝い回数が足りません。PM5時に全回復します。"},
  };
  for (auto& one : cases) {
    const auto plant = Plant();
    one.plant(*plant);
    const auto left = std::make_shared<HelpLeftData>();
    left->Today = one.today;
    left->Area = one.area;
    root->answers["GetHelpLeftData"] = CallValue(left);
    root->Model.IsSelfArea = one.isSelfArea;
    root->errors.clear();
    TakeCalls();
    Call("SetSelectMode", plant, Vec3(), 1.f);
    EXPECT_NE(TakeCalls().find(one.call), std::string::npos) << one.call;
    EXPECT_EQ(root->errors.empty() ? "" : root->errors.back(), one.error);
  }
}

TEST_F(GardenToolsTest, PicksOneItemOfEachKindAndUsesIt) {
  UserItemListData reply;
  const auto add = [&](const char* code, const char* category, int quantity) {
    auto item = std::make_shared<UserItemData>();
    item->Code = code;
    item->Category = category;
    item->Quantity = quantity;
    reply.List.push_back(item);
  };
  add("instant_boost_1:expired", "boost", 9);
  add("instant_boost_2", "boost", 1);
  add("instant_boost_3", "boost", 5);
  for (const bool isEventLock : {false, true}) {
    tools->Model().SetUserItemListData(reply, isEventLock);
    EXPECT_EQ(tools->Model().GridsBoostItemMergeData->Code, isEventLock ? "instant_boost_3" : "instant_boost_2");
  }
  Call("TryEnterItemMode", "instant_luck");
  Answer(reply);
  EXPECT_EQ(root->errors.back(), "アイテムがありません。\nzizeのお店でアイテムを手に入れよう！");
  EXPECT_NE(TakeCalls().find("Area.StartItem "), std::string::npos);

  Call("TryEnterItemMode", "instant_luck");
  root->Host().Add<Camera>();         // the scene's camera only renders pictures
  Node& page = Node::Create("page");  // the player has opened the mirror meanwhile
  page.Add<Canvas>();
  page.Add<Image>();
  RunFrames(1);
  Answer(reply);
  EXPECT_EQ(TakeCalls().find("Area.StartItem "), std::string::npos);
  page.Destroy();

  Call("TryEnterItemMode", "instant_luck");
  ASSERT_TRUE(root->sent.back()->OnErrorCallback)
      << "without a handler of its own, a refusal would deselect all plants";
  root->sent.back()->Fail({.Key = "request.invalid"});
  EXPECT_EQ(root->errors.back(), "不正な操作です");
}

TEST_F(GardenToolsTest, HistoryAndSearchLoadByPage) {
  Call("OnClickPlantModeButton");
  Wait(1);
  TakeSent();
  auto& list = tools->View().PlantList();
  root->answers["GetPlantHistory"] = CallValue(std::vector<std::string>(30, "seed_x"));
  Call("RequestPlantList", "history", 1);
  Answer(Plants("", 24));
  EXPECT_EQ(list.LoadedPage(), 1);
  Call("RequestPlantList", "history", 2);
  const std::string second = TakeSent();
  EXPECT_EQ(second.substr(second.rfind("item.garden"))
                .find("seed_x\",\"seed_x\",\"seed_x\",\"seed_x\",\"seed_x\",\"seed_x\",\"seed_x"),
            std::string::npos);  // the six codes of the second page
  Answer(Plants("", 6));
  EXPECT_EQ(list.LoadedPage(), 2);
  Call("RequestPlantList", "history", 3);
  EXPECT_EQ(TakeSent(), "");

  const auto cells = [&] { return list.Host().FindAllInSubtree<PlantListItemView>().size(); };
  Call("RequestPlantList", "search", 1);
  EXPECT_EQ(TakeSent(), "");  // no word was entered yet
  for (const int found : {3, 5, 0}) {
    list.RequestSearchPlant("かぶ");
    RunFrames(1);
    Answer(Plants("", found, 1, 1));
    RunFrames(2);
    EXPECT_EQ(cells(), size_t(found) + 1);  // the template counts, too
  }
}

TEST_F(GardenToolsTest, LateListDoesNotReplaceCurrentTab) {
  auto& list = tools->View().PlantList();
  Call("RequestPlantList", "recommend_plant", 1);
  Answer(Plants("recommend_plant", 24, 1, 2));
  Call("RequestPlantList", "recommend_plant", 2);
  Call("ResetPlantList");
  Answer(Plants("recommend_plant", 3, 2, 2));
  EXPECT_EQ(list.LoadedPage(), 0) << "the page belonged to the former list";
  Call("RequestPlantList", "recommend_plant", 1);
  Call("RequestPlantList", "search", 1);
  Answer(Plants("recommend_plant", 3));
  EXPECT_TRUE(list.Host().Find("searchBackground")->Active());
  EXPECT_EQ(list.LoadedPage(), 0);
}

TEST_F(GardenToolsTest, ReopenedPlantListUpdatesItsCells) {
  Call("OnClickPlantModeButton");
  Wait(1);
  ItemListGardenItemData reply = Plants("recommend_plant", 2);
  reply.List.back()->IsLocked = true;
  Answer(reply);
  const auto cells = tools->View().PlantList().Host().FindAllInSubtree<PlantListItemView>(false);
  const auto isLocked = [&] { return cells.back()->Host().Find("lockLayer")->Active(); };
  EXPECT_TRUE(isLocked());
  root->answers["GetQuestUpdateTime"] = CallValue(std::optional<DateTime>(VeskClock::UtcNow()));
  for (int i = 0; i < 2; ++i) {  // at first the quests have changed, the second time they haven't
    Call("OnEndShowPlantList");
    Call("OnClickPlantModeButton");
    Wait(1);
    if (i == 0) Answer(reply);
  }
  const auto now = tools->View().PlantList().Host().FindAllInSubtree<PlantListItemView>(false);
  Answer(Plants("recommend_plant", 2));
  RunFrames(2);
  EXPECT_EQ(tools->View().PlantList().Host().FindAllInSubtree<PlantListItemView>(false), now);
  EXPECT_FALSE(now.back()->Host().Find("lockLayer")->Active());
}

TEST_F(GardenToolsTest, QuickTapsOpenOnlyEditor) {
  const std::string calls = TapBoth(&GardeningMenuView::EditButton, &GardeningMenuView::GardenDesignButton);
  EXPECT_TRUE(calls.find("Area.StartEdit") != calls.npos && calls.find("AreaDesign.") == calls.npos) << calls;
}

TEST_F(GardenToolsTest, QuickTapsOpenOnlyDesigns) {
  const std::string calls = TapBoth(&GardeningMenuView::GardenDesignButton, &GardeningMenuView::EditButton);
  EXPECT_TRUE(calls.find("AreaDesign.") != calls.npos && calls.find("Area.StartEdit") == calls.npos) << calls;
}

TEST_F(GardenToolsTest, FishingButtonShowsCountdown) {
  const auto badges = std::make_shared<NotificationFishingDataList>();
  auto badge = std::make_shared<NotificationFishingData>();
  badge->BadgeType = "abundance";
  badge->Term = std::make_shared<TermData>();
  badges->List.push_back(badge);
  constexpr std::pair<int, const char*> TEXTS[]{{29 * 3600, "あと1日"},
                                                {90 * 60 + 5, "あと1時間"},
                                                {25 * 60 + 7, "あと25:07"},
                                                {9 * 60, "<color=#FFDF5C>もうすぐ終了</color>"},
                                                {0, ""}};
  for (auto& [seconds, text] : TEXTS) {
    badge->Term->End = double(Time::ToMilliseconds(VeskClock::UtcNow()) + seconds * 1000 + 500);
    if (seconds == 0) badge->Term->End -= 1000;
    Call("OnNotificationCheckFishing", badges);
    EXPECT_EQ(Call("GetFishingAbundanceTimerTxt").As<std::string>(), text);
  }
}

TEST_F(GardenToolsTest, BalloonsFollowTheirPlants) {
  auto& balloon = tools->View().SelectedPlantInfoBalloon();
  Call("SetPutPlantStatus", Plants("", 1).List.front());
  for (const float size : {400.f, 200.f}) Call("OnMoveCamera", Vec2(), Vec3(), size, Vec2());
  EXPECT_GT(balloon.Y(), 0) << "hidden until a plant is selected";
  Call("SetCurrentSelectedPlantErrorStatus", Plant(), Vec2(), 1.f, "", 3661.0);
  EXPECT_EQ(balloon.Host().Find("errorText")->Get<YRText>()->Text(), "次のお水まで 01時間01分");
  EXPECT_EQ(balloon.Host().Find("nameText")->Get<YRText>()->Text(), "しろくておおきなか…");
  const auto edge = [&](const char* part, Vec2 corner) {
    const Node& node = *balloon.Host().Find(part);
    const Box area = node.RectangleOrNull()->Area();
    return Ui::ToScreen(node, area.Min() + area.Size() * corner).x;
  };
  EXPECT_LT(edge("questTaskContainer", {1, 0}), edge("nameText", {0, 0})) << "the quest mark doesn't cover the name";
  Call("UpdateSelectedPlantInfoBalloonPosition", Vec3{1, 2, 0}, Vec2{100, 100}, 1.f);
  EXPECT_TRUE(Call("IsEqualPlantStatusPosition", Vec3{1, 2, 0}).As<bool>());
  const Vec2 before = balloon.UIRect().Position();
  Call("OnMoveCamera", Vec2(), Vec3{10, 0, 0}, 200.f, Vec2());
  EXPECT_NEAR(balloon.X() - before.x, -10 * ViewConfiguration::CanvasHeight() / 400, 0.01f);
  Call("UpdateSelectedPlantInfoBalloonPosition", Vec3{1, 2, 0}, Vec2{1100, 10}, 1.f);
  EXPECT_LT(edge("balloon", {1, 0}), 900) << "the gauges at the right would cover its name";
  Call("UpdateSelectedPlantInfoBalloonPosition", Vec3{1, 2, 0}, Vec2{100, 10}, 1.f);
  EXPECT_LE(balloon.Y() + balloon.Height(), 0) << "fully visible at the upper edge";
  Call("OnMoveCamera", Vec2(), Vec3{10, 200, 0}, 200.f, Vec2());
  EXPECT_NEAR(balloon.Y(), 70 - ViewConfiguration::ToCanvas(10.f) - ViewConfiguration::CanvasHeight() / 2, 0.1f)
      << "back over its plant once there is space";
  Call("SetShowUIMode");
  EXPECT_FALSE(Call("IsShowPlantStatus").As<bool>());
}

TEST_F(GardenToolsTest, BalloonErrorsEndWithTheirReason) {
  const auto plant = Plant();
  const Node& error = *tools->View().SelectedPlantInfoBalloon().Host().Find("errorIcon");
  const auto skip = [&](std::chrono::minutes time) {
    VeskClock::Adjust(Time::ToMilliseconds(VeskClock::UtcNow() + time));
    Wait(1.1);
  };
  plant->GrowTime = VeskClock::UtcNow() + std::chrono::hours(2);
  Call("SetCurrentSelectedPlantErrorStatus", plant, Vec2(), 1.f, "まだ収穫できません", std::optional<double>());
  for (const bool isShown : {true, false}) {
    skip(std::chrono::minutes(61));
    EXPECT_EQ(error.Active(), isShown);
  }
  plant->GrowTime = VeskClock::UtcNow() + std::chrono::hours(9);
  Call("SetCurrentSelectedPlantErrorStatus", plant, Vec2(), 1.f, "", std::optional<double>(7200));
  for (const bool isShown : {true, false}) {
    skip(std::chrono::minutes(61));
    EXPECT_EQ(error.Active(), isShown) << "as while the device was asleep";
  }
  VeskClock::Adjust(Time::ToMilliseconds(Time::UtcNow()));
}

TEST(GardenTimes, AreFormattedShortly) {
  constexpr std::pair<int, const char*> GROW[]{{5400, "1時間30分"}, {86400, "1日"}, {129600, "1.5日"}, {45, "45秒"}};
  for (auto& [seconds, text] : GROW) EXPECT_EQ(AreaUIUtility::GetGrowTime(seconds), text);
  constexpr std::pair<int, const char*> REST[]{{86370, "あと1日"},    {93601, "あと1日3時間"}, {59, "あと59秒"},
                                               {303, "あと05分03秒"}, {3600, "あと1時間"},     {3661, "あと1時間02分"},
                                               {0, "収穫できます"}};
  for (auto& [seconds, text] : REST) EXPECT_EQ(AreaUIUtility::GetRestTime(std::chrono::seconds(seconds)), text);
}

TEST_F(GardenToolsTest, MenuHasFullSizeAfterInterruptedAnimation) {
  const Node& button = tools->View().GardeningMenu().GardeningMenuButton().Host();
  Call("DidEnterArea");
  Wait(0.2);
  Call("SetSelectMode", Plant(), Vec3(), 1.f);
  Wait(1);
  Call("ShowTools", SelectMode::Normal);
  Wait(1);
  EXPECT_EQ(button.Scale().x, 1);
}

TEST_F(GardenToolsTest, HomeButtonIsHiddenAtHome) {
  const auto place = [this] { return tools->View().OtherAreaMenu().Host().Find("container")->Position().x; };
  const float away = place();
  root->Model.IsSelfArea = false;
  Call("SetShowUIMode");  // a closing screen calls this while the player is already on the way home
  Wait(2);
  EXPECT_LT(place(), away);
  root->Model.IsSelfArea = true;
  Call("DidEnterArea");
  EXPECT_EQ(place(), away);
}

TEST_F(GardenToolsTest, BadgesAreDrawnOverAllButtons) {
  auto& menu = tools->View().GardeningMenu();
  menu.ShowNotification("gardenmenu_edit");
  const auto* badge = menu.EditButton().Host().FindAllInSubtree<NotificationBalloon>().at(0);
  const DrawOrder own = badge->Host().Get<Canvas>()->GetDrawOrder();
  // The button of garden designs is drawn later in the tree.
  const DrawOrder next = menu.GardenDesignButton().FrontSkel()->Skeleton().GetDrawOrder();
  EXPECT_EQ(std::pair(own.SortingLayer, own.Order), std::pair(next.SortingLayer, next.Order));
  EXPECT_LT(own.Depth, next.Depth) << "drawn in front";
}

TEST_F(GardenToolsTest, ItemCountsAreReloadedWhileVisible) {
  auto& menu = tools->View().GardeningMenu();
  Tap(menu.GardeningMenuButton());
  Wait(0.5);
  Tap(menu.WaterButton());
  Wait(1);
  for (const bool isShown : {true, false}) {
    TakeSent();
    Call("AskAnew");
    EXPECT_EQ(TakeSent().starts_with("user.item.list"), isShown);
    Call("DidEnterArea");
    Wait(1);
  }
}
