// Tests of the overlay through its published methods, with touches and with time passing.
#include "engine/media/page/PageView.h"
#include "engine/net/Trust.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"
#include "game/content/Download.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"
#include "game/features/overlay/CommonUIPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/WayOut.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Login.h"
#include "game/ui/toolkit/AreaTouchSurface.h"
#include "game/ui/toolkit/UITest.h"
#include "tools/testserver/TestServer.h"

using namespace Halvo;

namespace {

/// Root presenter that also stands for all other scenes.
struct Root final : MainPresenterMock {
  std::string calls;
  bool isBusy = false;  // whether the player watches a film
  bool hasChangedGarden = false, isSaveLate = false, isUnfinished = false, isAtTitle = false;

  CallValue ReciprocateScene(const PipeCommand& command) override {
    if (command.MethodName == "IsPlayingFilm") return isBusy;
    if (command.MethodName == "IsEditUnsaved") return hasChangedGarden;
    if (command.MethodName == "IsSaveLate") return isSaveLate;
    if (command.MethodName == "IsUnfinished") return isUnfinished;
    if (command.MethodName == "IsAtTitle") return isAtTitle;
    return MainPresenterMock::ReciprocateScene(command);
  }
  void PipeScene(PipeCommand command, bool force) override {
    if (command.SceneName == "CommonUI") return MainPresenterMock::PipeScene(std::move(command), force);
    calls += command.SceneName + "." + std::string(command.MethodName);
    for (auto& argument : command.Args) calls += " " + argument.Text();
    calls += "; ";
  }
};

class OverlayTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    RegisterPageTypes(ComponentRegistry::Instance());
    root = &Node::Create("root").Add<Root>();
    Start(World::GlobalOwner(), [] { return Open(); });
    RunUntil([] { return World::FindComponent<CommonUIPresenter>(); });
    RunFrames(2);
    view = World::FindComponent<CommonUIView>();
  }
  static Task<> Open() { co_await Scenes::Load("CommonUI"); }

  template <class... A> CallValue Ask(MethodName method, A... with) {
    return root->ReciprocateScene({ProjectScene::CommonUI(), std::move(method), PipeCommand::List(std::move(with)...)});
  }
  std::string TakeCalls() { return std::exchange(root->calls, ""); }
  /// Returns the names of the overlay's canvases that lock the screen.
  static std::string Locked() {
    std::string canvases;
    for (const char* name : {"back", "base", "loadingCanvas", "forceAction", "reload", "lock", "share"}) {
      if (World::FindNode(name)->Find("lockLayer")) canvases += std::string(name) + " ";
    }
    return canvases;
  }

  Root* root = nullptr;
  CommonUIView* view = nullptr;
};

}  // namespace

// ---- Loading screen

TEST_F(OverlayTest, OnlyOneSceneUsesTheLoadingScreen) {
  EXPECT_TRUE(Ask("StandbyLoading").As<bool>());
  EXPECT_TRUE(Ask("StandbyLoading").As<bool>());  // nobody has started to load
  Ask("StartLoadingAndTips", TipsType::TesselLogin, false);
  EXPECT_TRUE(Ask("IsActiveLoading").As<bool>());
  EXPECT_FALSE(Ask("StandbyLoading").As<bool>());
  Ask("HideLoading", true);
  EXPECT_TRUE(view->Loading->IsActive());  // the loading screen is still fading out
  EXPECT_TRUE(Ask("StandbyLoading").As<bool>());
  Wait(1);
  EXPECT_TRUE(view->Loading->IsActive());  // the end of the old fade must not hide the loading screen
  Ask("StartLoading", true, 0.5f);
  Ask("HideLoading", false);
  EXPECT_FALSE(view->Loading->IsActive());
}

TEST_F(OverlayTest, TheLoadingScreenStaysWhileHeldAndOffersAReload) {
  Ask("HoldLoading", TipsType::None, false);
  Ask("HoldLoading", TipsType::None, false);
  Ask("HideLoading", false);  // as from another scene
  Ask("ReleaseLoading", false);
  EXPECT_TRUE(Ask("IsActiveLoading").As<bool>());
  Ask("HandOverLoading");
  EXPECT_TRUE(Ask("IsActiveLoading").As<bool>());
  Wait(30);
  Ask("SetLoadingText", "halfway");
  Wait(30);
  EXPECT_FALSE(view->ReloadView->IsActive()) << "a new loading text restarts the timeout";
  Wait(15);
  EXPECT_TRUE(view->ReloadView->IsActive() && view->Loading->IsActive());
  Ask("HideLoading", false);  // loading has finished after all
  EXPECT_FALSE(view->ReloadView->IsActive() || view->Loading->IsActive());
}

TEST_F(OverlayTest, ASilentContentHostCanBeLeftOrAskedAgain) {
  std::atomic<bool> isSilent = true;
  std::atomic<int> asked = 0;
  TestServer host([&](const TestRequest&) {
    ++asked;
    return TestReply{.Body = "picture", .Silent = isSilent};
  });
  Trust::SetExtraCertificates(host.Certificate());
  std::optional<Outcome<WebReply>> loaded;
  const auto load = [&]() -> Task<> { loaded = co_await Try(WithWayOut(*root, Download(host.Address(), {}))); };
  const auto isSeen = [&](BaseUIComponent& part) { return part.Host().ActiveInTree(); };
  const auto begin = [&] {
    loaded.reset();
    Start(*root, load);
    EXPECT_FALSE(isSeen(*view->Loading)) << "short downloads need no loading screen";
    RunUntil([&] { return asked > 0 && isSeen(*view->Silence->CancelButton); });
    EXPECT_TRUE(isSeen(*view->Loading));
  };
  begin();
  {
    const WayOut other(*root, [] {});
    Wait(1.5);
  }
  Wait(0.5);
  EXPECT_TRUE(isSeen(*view->Silence->CancelButton)) << "somebody else has stopped waiting";
  Tap(*view->Silence->CancelButton);
  RunUntil([&] { return loaded.has_value(); });
  EXPECT_TRUE(PlayerLeft::Is(loaded->Error));
  Wait(1);
  EXPECT_FALSE(isSeen(*view->Loading));

  begin();
  isSilent = false;
  Tap(*view->Silence->RepeatButton);
  RunUntil([&] { return loaded.has_value(); });
  EXPECT_EQ(loaded->Take().Body, "picture");
  Wait(1);

  isSilent = true;
  Start(*root, [&]() -> Task<> { co_await Try(Download(host.Address(), {})); });
  Ask("HoldLoading", TipsType::None, false);
  RunUntil([&] { return isSeen(*view->Silence); });
  EXPECT_FALSE(isSeen(*view->Silence->CancelButton)) << "nobody offers to leave";
}

TEST_F(OverlayTest, TheIndicatorIsShownUntilAllRepliesArrive) {
  const Node& animal = *World::FindNode("forceAction")
                            ->GetScene()
                            .Top()
                            .FindAllInSubtree<YRMiniLoading>()[0]
                            ->Host()
                            .Find("skelSkeleton");
  Ask("ShowCallbackCommandLoading", uint32_t(1), nullptr);
  Ask("ShowCallbackCommandLoading", uint32_t(2), nullptr);
  RunFrames(3);
  EXPECT_EQ(animal.Scale().x, 0);  // hidden, because the reply may arrive soon
  Wait(0.3);
  EXPECT_GT(animal.Scale().x, 0);
  Ask("HideCallbackCommandLoader", uint32_t(1));
  EXPECT_GT(animal.Scale().x, 0);
  Ask("StartLoading", false, 0.6f);
  EXPECT_FALSE(animal.ActiveInTree()) << "the animal would cover the hint";
  Ask("HideLoading", false);
  EXPECT_TRUE(animal.ActiveInTree());
  Ask("HideCallbackCommandLoader", uint32_t(2));
  EXPECT_EQ(animal.Scale().x, 0);
  Wait(0.7);
  EXPECT_FALSE(view->IsActiveMiniLoading());
}

TEST_F(OverlayTest, TheScreenIsLockedUntilTheReplyArrives) {
  Ask("CloseScreen", uint32_t(3));
  EXPECT_EQ(Locked(), "loadingCanvas ");
  EXPECT_TRUE(Ask("IsScreenClosed").As<bool>()) << "the back key is locked, too";
  Ask("HideCallbackCommandLoader", uint32_t(3));
  EXPECT_EQ(Locked(), "loadingCanvas ") << "the button may still be there";
  RunFrames(3);
  EXPECT_EQ(Locked(), "");
}

TEST_F(OverlayTest, TipsFitTheStoryProgress) {
  TipsView& tips = view->Loading->TipsView();
  const auto list = [&](const char* story, TipsType type) {
    LocalPreferences::StoryQuestCode.Set(story);
    const bool shown = tips.ShowTipsIfNeeded(type);
    return std::string(shown ? "" : "none ") + Strings::Join(tips.ShowList(), " ");
  };
  struct Case {
    const char* story;
    TipsType type;
    const char* expected;
  };
  for (const Case& one : std::initializer_list<Case>{
           {"", TipsType::Profile, "none "},
           {"story01", TipsType::Profile, "none "},
           {"story01_05", TipsType::AreaDesign, "none "},
           {"story01_05", TipsType::Profile,
            "dividudTips001 dividudTips002 areaDesignTips007 cookingTips001 harvestTips001 itemTips000 itemTips001 "
            "waterTips001 waterTips000 waterTips002 tipsTips000 storyTips001 eventTips000 storyTips000 hintTips000 "
            "cookingTips000 questTips000 harvestTips000 plantTips000"},
           {"story00_-1", TipsType::Profile, ""},
           {"story00_-1_v2", TipsType::Profile, "hintTips000 eventTips000"},
           {"tutorial00_x", TipsType::MoveAreaToEvent,
            "eventTips000 tipsTips000 plantTips000 storyTips000 questTips000 hintTips000"}}) {
    EXPECT_EQ(list(one.story, one.type), one.expected) << one.story;
  }
  const auto title = [&] { return tips.Host().Find("titleObject/titleText")->Get<YRText>()->Text(); };
  list("story00_01", TipsType::Profile);
  const std::string first = title();
  tips.OnTapped();
  EXPECT_NE(title(), first);
  list("story00_01", TipsType::Profile);
  EXPECT_EQ(title(), first);
  list("", TipsType::TesselLogin);
  EXPECT_EQ(tips.ShowList().size(), 11u);
  EXPECT_EQ(tips.ShowList()[0], "tipsTips000");
  list("story09_01", TipsType::Fishing);
  EXPECT_EQ(tips.ShowList().size(), 12u);
  list("story09_01", TipsType::DebugAll);
  EXPECT_EQ(tips.ShowList().size(), 85u);
  for (size_t i = 0; i < 85; ++i) {
    EXPECT_TRUE(tips.IsActive());  // each tip has an icon and a text
    EXPECT_TRUE(tips.Host().Find("titleObject/titleIcon")->Get<Image>()->Picture) << tips.ShowList()[i];
    tips.OnTapped();
  }

  tips.IsFishingAbundance = tips.IsSquirrelAbundance = [] { return true; };
  tips.MultipleTimeTargetCode = [] { return std::string("material_harvest_turnip"); };
  list("story09_01", TipsType::Reload);
  EXPECT_GE(tips.ShowList().size(), 13u);
}

// ---- Short messages

TEST_F(OverlayTest, ToastsHideByThemselves) {
  const auto& toast = *view->Host().GetScene().Top().FindAllInSubtree<YRToast>()[0];
  const auto text = [&] { return toast.Host().Find("text")->Get<YRText>()->Text(); };
  Ask("ShowErrorToast", "error.area.fullPeople");
  EXPECT_FALSE(toast.IsActive());
  Ask("ShowErrorToast", "電波");
  Wait(2);
  Ask("ShowToast", "電波がない");  // begins like the message that is shown
  EXPECT_EQ(text(), "電波");
  Wait(1.3);
  EXPECT_FALSE(toast.IsActive());
  Ask("ShowErrorToast", "通信環境の良い場所で再度お試しください");
  EXPECT_EQ(toast.Height(), 24) << "one line, however small the box was before";
  Ask("ShowToast", "一\n二\n三");
  EXPECT_EQ(toast.Height(), 52);
  Ask("HideErrorToast");
  EXPECT_FALSE(toast.IsActive());
  EXPECT_EQ(text(), "");
}

// ---- Windows

TEST_F(OverlayTest, ErrorWindowsReplaceTheReloadWindow) {
  const MethodName reasons[]{"ShowMaintenance", "ShowForceUpdate", "ShowAccountStoppedError"};
  for (auto& reason : reasons) {
    Ask("ShowReloadView", false);
    EXPECT_TRUE(view->ReloadView->IsActive());
    Ask(reason);
    EXPECT_FALSE(view->ReloadView->IsActive()) << std::string_view(reason);
  }
}

TEST_F(OverlayTest, ReviewsAreRequestedOnlyWhileThePlayerIsIdle) {
  Device::Use(std::make_shared<PhoneWithStore>(DeviceSettings{.Root = Folder}));
  auto& reviews = ReviewManager::Instance();
  reviews.SetUseReview(true);
  LocalPreferences::ReviewStatus.Set(int32_t(ReviewManager::ReviewStatus::STANDBY));
  root->isBusy = true;
  reviews.ShowReview(0);
  RunFrames(90);
  EXPECT_FALSE(view->ReviewConfirmWindow->IsActive());
  root->isBusy = false;
  RunFrames(90);
  EXPECT_TRUE(view->ReviewConfirmWindow->IsActive());
}

TEST_F(OverlayTest, TheReloadWindowReplacesTheLoadingScreen) {
  Ask("StandbyLoading");
  Ask("StartLoading", true, 0.5f);
  Ask("ShowReloadView", false);
  EXPECT_FALSE(view->Loading->IsActive());
  view->ReloadView->ReloadButton->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "Main.Restart True; ");
  EXPECT_FALSE(view->ReloadView->IsActive()) << "the restart shows its own progress";
  Ask("ShowReloadView", false);  // as the root does while it keeps the garden
  EXPECT_FALSE(view->ReloadView->ReloadButton->Enabled()) << "each tap would restart the attempt";
  RunFrames(int(6 / FRAME));
  EXPECT_TRUE(view->ReloadView->ReloadButton->Enabled());
  root->isAtTitle = true;
  view->ReloadView->ReloadButton->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "Main.GetVersion False; ") << "a new player would skip the terms";
}

TEST_F(OverlayTest, ClosingTheGameWithUnsavedChangesAsksOnce) {
  const auto asks = [&](SelectMode mode) {
    ModeUtility::CurrentAreaMode = mode;
    const bool isAsked = Ask("AskBeforeLoss").As<bool>();
    ModeUtility::CurrentAreaMode = SelectMode::Normal;
    return isAsked;
  };
  EXPECT_FALSE(asks(SelectMode::EditMoveFree));
  root->hasChangedGarden = true;
  EXPECT_FALSE(asks(SelectMode::Normal) || asks(SelectMode::Design));
  EXPECT_TRUE(asks(SelectMode::EditMoveFree));
  EXPECT_TRUE(view->LeaveConfirm->IsActive());
  EXPECT_FALSE(asks(SelectMode::EditMoveFree)) << "the second request leaves without a question";
  view->LeaveConfirm->OnCancel();
  root->isSaveLate = true;
  EXPECT_TRUE(asks(SelectMode::Normal)) << "the changes were sent, but not confirmed";
}

TEST_F(OverlayTest, LocksLastAsLongAsTheirWindows) {
  const auto item = std::make_shared<BaseItemData>();
  const auto level = std::make_shared<UserLevelupData>();
  Ask("ShowItemWindow", item, Vec2{10, -20});
  Ask("ShowItemWindow", item, Vec2{10, -20});
  Ask("PrepareShowLevelUp");
  Ask("HideItemWindow");
  EXPECT_EQ(Locked(), "back ");  // the level-up window still needs its lock
  Ask("ShowLevelUp", level);
  view->LevelUpView->CloseButton->OnClick(Pointer());
  EXPECT_EQ(Locked(), "");

  Ask("ShowInquiry", MailerSupport::ReqId::Top, "");
  Ask("ShowForceUpdate");
  view->InquiryView->CloseButton->OnClick(Pointer());
  EXPECT_EQ(Locked(), "loadingCanvas ");
  Ask("HideForceUpdate");
  Ask("HideForceUpdate");
  EXPECT_EQ(Locked(), "");

  Ask("ShowSystemRequirements");
  view->SystemRequirementsAlertWindow->AgreeButton->OnClick(Pointer());
  EXPECT_TRUE(LocalPreferences::IsAgreedSystemRequirements.Get());
  TakeCalls();
  Ask("PrepareShowLevelUp");
  Wait(6);  // the window never opens
  EXPECT_EQ(Locked(), "");
  EXPECT_EQ(TakeCalls(), "Quest.OnCompleteLevelUp; ") << "the quest continues without the window";
}

TEST_F(OverlayTest, ARestartReleasesAllLocks) {
  Ask("LockScreen", 0.3f);
  Ask("LockLocalScreen");  // left over from an interrupted sequence
  Ask("ShowInquiry", MailerSupport::ReqId::Top, "");
  Ask("ShowCallbackCommandLoading", uint32_t(7), nullptr);
  Ask("PrepareShowLevelUp");
  EXPECT_EQ(Locked(), "back loadingCanvas lock share ");
  Ask("StandbyAppAwakeLoading");
  EXPECT_EQ(Locked(), "loadingCanvas ");
  Wait(6);
  EXPECT_FALSE(view->IsActiveMiniLoading());
  EXPECT_EQ(TakeCalls(), "") << "the level of another garden";
}

TEST_F(OverlayTest, ClosingTheLevelUpWindowNotifiesOtherScenes) {
  const auto data = std::make_shared<UserLevelupData>();
  data->Level = 7;
  data->StaminaMax = std::make_shared<StaminaMax>();
  data->StaminaMax->From = data->StaminaMax->To = 36;
  for (const bool isUnlimited : {false, true}) {
    root->Model.UserStamina->UnlimitedStamina = std::make_shared<UnlimitedStaminaData>();
    root->Model.UserStamina->UnlimitedStamina->IsActive = isUnlimited;
    root->Model.UserStamina->UnlimitedStamina->Expire = 1e14;
    Ask("PrepareShowLevelUp");
    Ask("ShowLevelUp", data);
    TakeCalls();
    view->LevelUpView->CloseButton->OnClick(Pointer());
    EXPECT_EQ(TakeCalls(), isUnlimited ? "Quest.OnCompleteLevelUp; "
                                       : "Main.RecoveryStaminaWithDrop 36 0; Quest.OnCompleteLevelUp; ");
    Wait(6);
    EXPECT_EQ(TakeCalls(), "") << "not called a second time";
  }
}

TEST_F(OverlayTest, TheDownloadAnswerIsSentToTheAskingScene) {
  Ask("ShowResourceDownLoadConfirmWindow", "2.50MB", "AreaEnter");
  Ask("ShowResourceDownLoadConfirmWindow", "2.50MB", "Init");
  view->ResourceDownLoadConfirmWindow->ExecuteButton->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "StartUI.ExcuteDownloadInitAssets; ");
  EXPECT_FALSE(view->ResourceDownLoadConfirmWindow->IsActive());
  EXPECT_EQ(Locked(), "");
}

TEST_F(OverlayTest, TransferredItemsAreShownOnce) {
  Ask("ShowPcTransferView");
  EXPECT_EQ(Locked(), "");
  const auto data = std::make_shared<PcMigrateCompleteData>();
  data->Coin = 12345;
  Ask("SetPcMigrateCompleteData", std::shared_ptr<IResponse>(data));
  EXPECT_TRUE(Ask("CheckHasPcTransferData").As<bool>());
  Ask("ShowPcTransferView");
  EXPECT_EQ(view->PcItemTransferView->Host().Find("exchangefleurBackground/divurTotalText")->Get<YRText>()->Text(),
            "<size=18><color=#78DBAD>12,345</color></size>zoru");
  Ask("StandbyAppAwakeLoading");  // a restart closes the list, so that it isn't shown above the title
  EXPECT_FALSE(view->PcItemTransferView->IsActive());
  Ask("ShowPcTransferView");
  view->PcItemTransferView->CancelButton->OnClick(Pointer());
  EXPECT_FALSE(Ask("CheckHasPcTransferData").As<bool>());
}

TEST_F(OverlayTest, TheWarningListsWhatTheDeviceLacks) {
  UserSettings::IsEnoughStorage = UserSettings::IsEnoughMemory = false;
  Ask("ShowSystemRequirements");
  UserSettings::IsEnoughStorage = UserSettings::IsEnoughMemory = true;
  const Node& window = view->SystemRequirementsAlertWindow->Host();
  EXPECT_EQ(window.Find("reasonText")->Get<YRText>()->Text(), "・ストレージが足りません\n・メモリが足りません");
  EXPECT_EQ(std::ranges::count(window.Find("descriptionText")->Get<YRText>()->Text(), '\n'), 4);
}

// ---- Countdowns

TEST_F(OverlayTest, TheDayEndsAtFiveInTheMorning) {
  using namespace std::chrono;
  DateTime now{sys_days(January / 9 / 2024) + hours(18)};  // 3:00 in Japan
  Time::SetClock([&] { return now; });
  VeskClock::Adjust(Time::ToMilliseconds(now));
  const auto pass = [&](int seconds) {
    now += std::chrono::seconds(seconds);
    World::Step(seconds);
  };
  const Node& header = *World::FindNode("countdown")->Find("countdownArea/am5CountDown");
  const auto text = [&] { return header.Find("am5CountdownText")->Get<YRText>()->Text(); };

  Ask("ShowAM5CountDown");
  EXPECT_FALSE(Ask("IsShowingHeaderAlert").As<bool>());
  pass(3601);
  EXPECT_EQ(text(), "59:59");
  EXPECT_EQ(TakeCalls(), "AreaUI.ShowHeaderAlert; ");
  bool isTaken = true;
  World::FindComponent<CountdownHeaders>()->IsSpaceOccupied = [&] { return isTaken; };
  pass(1);
  EXPECT_FALSE(header.Active());
  Ask("ShowAM5CountDown");  // while the player is entering an area
  EXPECT_EQ(TakeCalls(), "") << "the header isn't loaded yet";
  isTaken = false;
  pass(1);
  EXPECT_EQ(TakeCalls(), "AreaUI.ShowHeaderAlert; ") << "now tools make room for it";
  isTaken = true;
  pass(1);
  pass(3587);
  pass(1);
  EXPECT_EQ(text(), "00:08");
  EXPECT_TRUE(header.Active()) << "shown in the last minute even if the space is occupied";
  EXPECT_EQ(TakeCalls(), "AreaUI.ShowHeaderAlert; ");
  ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
  for (int i = 0; i < 8; ++i) pass(1);
  EXPECT_EQ(TakeCalls(), "") << "nothing is saved yet";
  EXPECT_FALSE(Ask("MayBeginDay").As<bool>());
  Ask("HoldLoading", TipsType::AreaSave, false);
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  Ask("ShowReloadView", false);  // the connection is lost before the reply
  for (int i = 0; i < 40; ++i) World::Step(0.1);
  EXPECT_FALSE(Ask("MayBeginDay").As<bool>()) << "the garden will be sent again";
  Ask("HideReloadView");
  Ask("StartLoading", false, 0.6f);
  Ask("HandOverLoading");  // the garden is saved and loads again
  for (int i = 0; i < 40; ++i) World::Step(0.1);
  Ask("HideLoading", false);
  ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
  for (int i = 0; i < 40; ++i) World::Step(0.1);
  EXPECT_EQ(TakeCalls(), "") << "the player has saved for the store room, and goes on";
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  Ask("CloseScreen", 7u);
  for (int i = 0; i < 10; ++i) World::Step(0.1);
  root->isUnfinished = true;
  Ask("HideCallbackCommandLoader", 7u);
  for (int i = 0; i < 10; ++i) World::Step(0.1);
  EXPECT_EQ(TakeCalls(), "") << "the result of a purchase is shown before the restart";
  root->isUnfinished = false;
  for (int i = 0; i < 40; ++i) World::Step(0.1);
  EXPECT_EQ(TakeCalls(), "Main.Restart True; ");
  EXPECT_FALSE(header.Active());
  EXPECT_TRUE(Ask("MayBeginDay").As<bool>());

  ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
  Ask("ShowAM5CountDownForDebug", 5, 1);
  for (int i = 0; i < 60; ++i) pass(1);
  Ask("StandbyAppAwakeLoading");  // the game restarts for another reason
  TakeCalls();
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  for (int i = 0; i < 40; ++i) World::Step(0.1);
  EXPECT_EQ(TakeCalls(), "") << "not called a second time";
  Ask("ShowAM5CountDown");  // exactly at 5:00
  EXPECT_FALSE(Ask("IsShowingHeaderAlert").As<bool>() || Ask("MayBeginDay").As<bool>());
  now += hours(25);  // as when the server corrects the clock
  World::Step(61);
  World::Step(0.1);
  EXPECT_THAT(TakeCalls(), testing::StartsWith("Main.Restart True; "));

  Ask("ShowAM5CountDown");
  now += hours(25);
  Ask("ShowAM5CountDown");  // an area is entered before the countdown has noticed the end of the day
  World::Step(0.1);
  EXPECT_THAT(TakeCalls(), testing::EndsWith("Main.Restart True; "));
}

TEST_F(OverlayTest, WindowsAtTheTopOccupyTheCountdownsSpace) {
  Node& canvas = Node::Create("spot", &root->Host());  // a canvas of another scene
  canvas.Add<Canvas>();
  root->Host().Add<Camera>();  // the overlay's own camera only renders pictures
  const auto cover = [&](const char* name) -> Node& {
    Node& node = Node::Create(name, &canvas);
    node.Rectangle().SetAnchors({0, 0}, {1, 1});
    node.Rectangle().SetOffsets({}, {});
    node.Add<Image>();
    return node;
  };
  const auto isTaken = [] {
    RunFrames(1);
    return World::FindComponent<CountdownHeaders>()->IsSpaceOccupied();
  };
  cover("water").Add<AreaTouchSurface>();
  EXPECT_FALSE(isTaken());
  cover("bucket");
  EXPECT_TRUE(isTaken());
}

TEST_F(OverlayTest, MaintenanceIsAnnounced) {
  const auto data = std::make_shared<MaintenanceUpdateData>();
  Ask("ShowMaintenanceCountDown", data);  // without a start time
  data->Term = std::make_shared<TermData>();
  data->Term->Start = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 7'200'900;
  Ask("ShowMaintenanceCountDown", data);
  EXPECT_TRUE(Ask("IsShowingHeaderAlert").As<bool>());
  Node& header = *World::FindNode("countdown")->Find("countdownArea/maintenanceCountDown");
  EXPECT_EQ(header.Find("maintenanceCountdownText")->Get<YRText>()->Text(), "02:00:00");
  const Node& day = *World::FindNode("countdown")->Find("countdownArea/am5CountDown");
  Ask("ShowAM5CountDownForDebug", Time::Split(DateTimeUtility::JSTNow() + std::chrono::minutes(20)).Hour,
      Time::Split(DateTimeUtility::JSTNow() + std::chrono::minutes(20)).Minute);
  EXPECT_TRUE(day.Active() && !header.Active()) << "the end of the day is shown first";
  Ask("HideAM5CountDown");
  EXPECT_TRUE(!day.Active() && header.Active());

  World::FindComponent<CountdownHeaders>()->IsSpaceOccupied = [] { return true; };
  World::Step(1);
  EXPECT_FALSE(Ask("IsShowingHeaderAlert").As<bool>());
  data->Term->Start = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 1000;
  Ask("ShowMaintenanceCountDown", data);
  World::Step(2);
  EXPECT_TRUE(Ask("IsShowingHeaderAlert").As<bool>()) << "it begins any moment";
  Ask("HideMaintenanceCountDown");
  EXPECT_FALSE(Ask("IsShowingHeaderAlert").As<bool>());
}

// ---- Web pages and pictures

TEST_F(OverlayTest, OnlyWebPagesAreOpened) {
  const auto pages = [] { return World::FindNode("webview")->FindAllInSubtree<YRWebView>().size(); };
  for (const char* address : {"", "file:///etc/passwd", "javascript:alert(1)"}) Ask("OpenLink", address);
  EXPECT_EQ(pages(), 0u);
  Ask("OpenLink", "https://127.0.0.1:1/news");
  EXPECT_EQ(pages(), 1u);
  World::FindNode("webview")
      ->FindAllInSubtree<YRWebView>()[0]
      ->Host()
      .Find("closeButton")
      ->Get<YRThickButton>()
      ->OnClick(Pointer());
  EXPECT_EQ(pages(), 0u);
  Settings::Set("faqTopUrl", "https://127.0.0.1:1/faq");
  Ask("ShowAccountStoppedError");
  view->AccountStoppedError->FaqButton->OnClick(Pointer());
  EXPECT_EQ(pages(), 1u) << "the help page can be opened";
}

TEST_F(OverlayTest, TheLoginPageClosesAfterSuccessOrFailure) {
  const auto land = [&](const char* page) {
    view->AuthWebView->Host().FindAllInSubtree<PageView>()[0]->Page.Finished(
        200, "https://127.0.0.1:8443/zamu/" + std::string(page));
  };
  Ask("ShowZamuLoginPage", true);
  Ask("ShowZamuLoginPage", false);  // same page, which remembers the first call
  land("success?code=1");
  EXPECT_TRUE(view->AuthWebView);
  land("success");
  EXPECT_FALSE(view->AuthWebView);
  EXPECT_EQ(TakeCalls(), "StartUI.SuccessMolnAuth True; ");
  Ask("ShowZamuLoginPage", false);
  land("failure");
  EXPECT_FALSE(view->AuthWebView);
  EXPECT_EQ(TakeCalls(), "");
}

TEST_F(OverlayTest, SharedPicturesHaveTripleResolution) {
  auto& card = Node::Create("card").Add<BaseUIComponent>();
  card.SetSize(288, 162);
  card.Host().Add<Image>().Tint = Colour::Rgb(0xFF7C79);
  const auto picture = Ask("CreateShareImage", WeakRef<BaseUIComponent>(card), 288, 162).As<TextureRef>();
  EXPECT_EQ(picture->Size(), (Vec2{864, 486}));
}
