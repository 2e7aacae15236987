// Tests of the gauges, the stamina suggestion and photo mode.
#include "engine/render/Window.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/features/hud/HudTest.h"
#include "game/framework/Refetch.h"
#include "game/protocol/records/AreaData.h"

using namespace Halvo;

namespace {

class StatusTest : public HudTest {
 protected:
  void SetUp() override {
    HudTest::SetUp();
    root->answers["IsEndAreaEnterProcess"] = true;
    Enter();
  }

  void Enter(bool isSelf = true) {
    root->Model.IsSelfArea = isSelf;
    Call("WillEnterArea", isSelf);
    Call("DidEnterArea", std::make_shared<AreaEnterAreaData>(), "");
    Wait(3);
    TakeCalls();
  }

  void SetStamina(int value, int seconds = 95, double unlimitedMs = 0) {
    const auto data = std::make_shared<StaminaData>();
    data->Max = 60;
    data->Value = data->DisplayValue = value;
    data->RecoveryTimeSec = seconds;
    data->AllRecoveryTimeSec = seconds;
    if (unlimitedMs) {
      data->UnlimitedStamina = std::make_shared<UnlimitedStaminaData>();
      data->UnlimitedStamina->IsActive = true;
      data->UnlimitedStamina->Expire = double(Time::ToMilliseconds(VeskClock::UtcNow())) + unlimitedMs;
    }
    root->Model.SetUserStaminaData(data);
  }
  static const std::string& TextOf(const char* bar, const char* text = "value/valueText") {
    return World::FindNode(bar)->Find(text)->Get<YRText>()->Text();
  }
  static bool IsSeen(const char* node) { return World::FindNode(node) != nullptr; }
  static bool IsLocked() { return World::FindNode("baseArea")->Parent()->Find("lockLayer"); }
  /// Returns the names of the visible gauges.
  static std::string Gauges() {
    std::string seen;
    for (const char* bar : {"helpBar", "staminaBar", "gardenLevelBar", "chipBar", "gemBar"}) {
      if (World::FindNode(bar)->Rectangle().Position().x < 0) seen += std::string(seen.empty() ? "" : " ") + bar;
    }
    return seen;
  }
};

std::shared_ptr<UserItemData> Item(const char* code) {
  const auto item = std::make_shared<UserItemData>();
  item->Code = item->Name = code;
  item->Category = "heal";
  item->Quantity = 2;
  return item;
}

}  // namespace

// ---- Gauges

TEST_F(StatusTest, GaugesCountUpToTheirValues) {
  const auto values = std::make_shared<UserStatusData>();
  values->Coin = 1'000'000;
  values->TesselCoin->Balance = 1'000'001;
  const auto level = values->Garden = std::make_shared<LevelData>();
  level->Level = 12;
  level->Min = 100;
  level->Max = 300;
  level->Exp = level->DisplayValue = 180;
  root->Model.SetUserStatusData(values);
  SetStamina(46);
  Wait(0.1);
  const int counted = std::stoi(TextOf("staminaBar"));
  EXPECT_TRUE(counted > 0 && counted < 46) << counted;
  Wait(0.2);
  EXPECT_EQ(TextOf("staminaBar"), "46 / 60");
  EXPECT_EQ(TextOf("staminaBar", "bottomContainer/bottomText"), "回復まで01:35");
  EXPECT_EQ(TextOf("gardenLevelBar"), "あと120pt");
  EXPECT_EQ(TextOf("gardenLevelBar", "iconText"), "12");
  EXPECT_EQ(TextOf("chipBar"), "1,000,000");
  EXPECT_EQ(TextOf("gemBar"), "1,000,000+");
  level->Max = 400;
  root->Model.SetUserStatusData(values);
  Wait(0.3);
  EXPECT_EQ(TextOf("gardenLevelBar"), "あと220pt") << "the same experience, but more is needed";
}

TEST_F(StatusTest, HeartsRenewedDuringAVisitAreShown) {
  const auto help = std::make_shared<HelpLeftData>();
  help->Max = 5;
  Call("OnHelpLeft", help);
  Enter(false);
  Wait(2);
  help->Today = help->Area = 5;
  Call("OnHelpLeft", help);
  for (Node* heart : World::FindNode("iconContainer")->Children()) {
    EXPECT_EQ(heart->Rectangle().Size().x * heart->Scale().x, 12);
  }
}

TEST_F(StatusTest, EachModeShowsTheGaugesThatItUses) {
  using enum SelectMode;
  const std::string all = "staminaBar gardenLevelBar chipBar gemBar";
  EXPECT_EQ(Gauges(), all);
  const struct {
    SelectMode mode;
    std::string seen;
  } own[]{{Water, "staminaBar"}, {Normal, all}, {Plant, "staminaBar"}, {ShowPlantList, ""}, {Plant, ""}, {Normal, all}};
  for (auto& [mode, seen] : own) {
    Call("SetMode", mode);
    Wait(1);
    EXPECT_EQ(Gauges(), seen) << int(mode);
  }
  Call("SetMode", HideUI);
  Wait(0.1);
  Call("SetMode", Harvest);  // cancels what the first mode was about to show
  Wait(1);
  EXPECT_EQ(Gauges(), "staminaBar");

  const auto help = std::make_shared<HelpLeftData>();
  help->Today = 3;
  help->Max = help->Area = 5;
  Call("OnHelpLeft", help);
  Enter(false);
  EXPECT_EQ(Gauges(), "helpBar " + all);
  EXPECT_EQ(World::FindNode("staminaBar")->Rectangle().Position().y,
            World::FindNode("helpBar")->Rectangle().Position().y - 36);
  EXPECT_EQ(World::FindNode("iconContainer")->Rectangle().Size().x, 72);
  Call("SetMode", Help);
  Wait(1);
  EXPECT_EQ(Gauges(), "helpBar");
}

TEST_F(StatusTest, LockedButtonsExplainHowToUnlockThem) {
  root->Model.IsTutorial = true;
  Enter();
  for (const char* lock : {"staminaLock", "gemLock"}) {
    World::FindNode(lock)->Get<YRBaseButton>()->OnClick(Pointer());
    EXPECT_THAT(TakeCalls(), testing::HasSubstr("CommonUI.ShowToast")) << lock;
  }
  Call("UnlockMenu");
  EXPECT_FALSE(IsSeen("gemLock"));
}

// ---- Stamina

TEST_F(StatusTest, WithoutStaminaRecoveryItemsAreOffered) {
  const auto reply = [](std::vector<std::shared_ptr<UserItemData>> items) {
    UserItemListData list;
    list.List = std::move(items);
    return list;
  };
  Call("SetRecoveryLock", true);
  TakeCalls();
  SetStamina(0);
  EXPECT_EQ(TakeCalls(), "") << "locked";
  Call("SetRecoveryLock", false);
  SetStamina(0);
  SetStamina(0);
  EXPECT_EQ(TakeCalls(), "?user.item.list ");
  Answer(reply({Item("heal:expired"), Item("instant_heal_30")}));
  SetStamina(5);
  Wait(4);
  EXPECT_FALSE(IsSeen("staminaRecovery")) << "it is not needed any more";

  SetStamina(0);
  Answer(reply({Item("heal:expired"), Item("instant_heal_30")}));
  Wait(4);
  EXPECT_TRUE(IsSeen("staminaRecovery"));
  TakeCalls();
  World::FindNode("staminaRecovery")->Find("useButton")->Get<YRThickButton>()->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "Area.StopAndDirectionResetSelfAvatar ?user.item.use ");
  UserItemUseData used;
  used.Effects.push_back(std::make_shared<ItemEffectData>());
  used.Effects[0]->Power = 30;
  Answer(used);
  EXPECT_EQ(TakeCalls(), "Main.RecoveryStaminaWithDrop,30,4300 Area.OnUseItem,record ");
  SetStamina(0);
  EXPECT_EQ(TakeCalls(), "") << "it rests for minutes";
}

TEST_F(StatusTest, UnlimitedStaminaIsAnnouncedInTheGarden) {
  root->answers["IsEndAreaEnterProcess"] = false;
  SetStamina(46, 95, 11'400'500);
  Wait(1);
  EXPECT_FALSE(IsSeen("unlimitedStamina"));
  root->answers["IsEndAreaEnterProcess"] = true;
  Wait(1);
  EXPECT_TRUE(IsSeen("unlimitedStamina") && IsLocked());
  auto& popup = *World::FindNode("unlimitedStamina")->Get<UnlimitedStaminaPopup>();
  const auto text = [&](const char* name) { return popup.Host().Find(name)->Get<YRText>(); };
  EXPECT_EQ(text("field/leftTimeText")->Text(), "3時間");
  SetStamina(46, 95, 59'900);
  EXPECT_EQ(text("field/lessTimeText")->Text(), "もうすぐ終了");
  TakeCalls();
  popup.CloseButton->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "Area.SelfAvatarPlayAction,joy ");
  EXPECT_FALSE(IsSeen("unlimitedStamina") || IsLocked());
  SetStamina(46);
  Wait(0.3);
  EXPECT_EQ(TextOf("staminaBar"), "46 / 60");
}

// ---- Photo mode

TEST_F(StatusTest, PhotosShowNoControls) {
  World::FindComponent<PhotoMode>()->OnClickCameraButton();
  EXPECT_EQ(TakeCalls(), "Area.SetCameraMode ?user.action.list ?share.get ");
  Call("SetCommunicationEnable", true);
  auto& view = *World::FindComponent<AreaCameraView>();
  auto& popup = *World::FindNode("frontArea")->Find("areaCameraPopup")->Get<AreaCameraPopup>();
  for (auto [screen, picture] : {std::pair(Vec2{2400, 1080}, Vec2{1920, 1080}), {{1440, 1080}, {1440, 810}}}) {
    Screen::SetSize(screen);
    Call("ShowAreaEnterText", "ことりさんが来ました");
    Wait(1);
    constexpr const char* PARTS[] = {"shutterButton", "areaEnterUserNameView"};
    for (auto* part : PARTS) EXPECT_TRUE(IsSeen(part)) << part;
    view.OnShutter();
    for (auto* part : PARTS) EXPECT_FALSE(IsSeen(part)) << part;
    EXPECT_TRUE(IsLocked());
    RunUntil([&] { return popup.IsActive(); });
    EXPECT_EQ(popup.AreaPicture()->Size(), picture);
    popup.BackButton->OnClick(Pointer());
    EXPECT_FALSE(popup.IsActive() || popup.AreaPicture() || IsLocked());
  }
  Screen::SetSize({1136, 640});
  view.OnShutter();
  Call("WillEnterArea", true);
  RunUntil([&] { return popup.IsActive(); });
  EXPECT_FALSE(IsSeen("shutterButton")) << "the line was cut during a visit";
}

TEST_F(StatusTest, TheRibbonsButtonIsSelectedWhileTheRibbonIsShown) {
  LocalPreferences::SelectedEventClearShare.Set(true);
  auto& view = *World::FindComponent<AreaCameraView>();
  view.Show();
  view.SetEventClearText(0, "かぶまつり");
  auto& button = *World::FindNode("eventClearFrameButton")->Get<YRBaseButton>();
  for (const bool isOn : {true, false, true}) {
    EXPECT_EQ(view.IsEventClearShare(), isOn);
    EXPECT_EQ(button.IsSelected(), isOn);
    Tap(button);
  }
}

TEST_F(StatusTest, TheOwnersGreetingIsHiddenInOtherModes) {
  const auto say = [&](SelectMode mode) {
    ModeUtility::CurrentAreaMode = mode;
    Call("SetMode", mode);
    Call("ShowGardenMemoView", "ようこそ", 0.f);
    return IsSeen("gardenMemoView");
  };
  EXPECT_TRUE(say(SelectMode::Normal));
  EXPECT_FALSE(say(SelectMode::Playing));
  EXPECT_TRUE(say(SelectMode::Help)) << "that's when they thank";
  EXPECT_FALSE(say(SelectMode::Plant));
}

TEST_F(StatusTest, ActionsUnfoldAboveTheirButton) {
  ModeUtility::CurrentAreaMode = SelectMode::Camera;
  auto& view = *World::FindNode("baseArea")->Find("areaCameraView")->Get<AreaCameraView>();
  view.Show();
  UserActionListData actions;
  for (const char* name : {"joy", "bow", "dance"}) {
    const auto action = std::make_shared<UserActionData>();
    action->Code = action->Name = name;
    actions.List.push_back(action);
  }
  view.ShowActionListButton();
  Wait(1);
  const auto tap = [] {
    Tap(*World::FindNode("actionListButton"));
    Wait(0.5);
  };
  constexpr float UNFOLDED = 32 + 3 * 43 + 1;
  tap();  // before the gestures were loaded
  EXPECT_FALSE(IsSeen("actionsBeside")) << "a bar without gestures";
  TakeCalls();
  Refetch();
  EXPECT_EQ(TakeCalls(), "?user.action.list ") << "the answer was lost";
  view.UpdateActionList(actions);
  EXPECT_TRUE(World::FindNode("actionListButton")->Active()) << "a finger may lie on it";
  Wait(1);
  EXPECT_EQ(view.ActionListBackground().Height(), UNFOLDED);
  tap();
  EXPECT_FALSE(view.ActionListBackground().IsActive());
  tap();
  EXPECT_EQ(view.ActionListBackground().Height(), UNFOLDED);
  std::string chosen;
  view.OnAction = [&](std::string code) { chosen = std::move(code); };
  Tap(*view.Host().FindAllInSubtree<AreaCameraActionButton>()[1]);
  EXPECT_EQ(chosen, "bow");
}
