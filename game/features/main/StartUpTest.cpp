// Tests the way from the start of the program to the garden, with its failures.
#include "game/features/main/MainTest.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

TEST_F(MainTest, ReachesTitle) {
  LocalPreferences::CurrentStartUpStatus.Set(StartUpStatus::OtherError);
  StartGame("StartUI.StartDownLoad(False)");
  EXPECT_TRUE(HasCall("+CommonUI +StartUI +Area +AreaUI +GlobalUI +Abundance +InformationUI ")) << Root->Calls;
  EXPECT_TRUE(HasCall("StartUI.ShowUIMotion(updateDownload)")) << Root->Calls;
  EXPECT_EQ(LocalPreferences::LastStartUpStatus.Get(), StartUpStatus::OtherError);
  EXPECT_EQ(LocalPreferences::CurrentStartUpStatus.Get(), StartUpStatus::NonError);
  EXPECT_EQ(LocalPreferences::CurrentStartUpProgress.Get(), StartUpProgress::ShowTop);
  EXPECT_EQ(LocalPreferences::ConfortSetting.Get(), LocalPreferences::LowMemoryMode.Get() ? "custom" : "standard");
}

TEST_F(MainTest, SmallDeviceIsWarnedAndContinues) {
  UseDevice({.Root = Folder, .Memory = 2000, .Space = 20000});
  StartGame("CommonUI.ShowSystemRequirements()");
  RunFrames(3);
  EXPECT_FALSE(HasCall("StartDownLoad")) << Root->Calls;
  LocalPreferences::IsAgreedSystemRequirements.Set(true);
  RunUntil([&] { return HasCall("StartUI.StartDownLoad(False)"); });
}

TEST_F(MainTest, FailedStartShowsReason) {
  struct Case {
    std::function<void()> Break;
    std::string Call;
    StartUpStatus Status;
  };
  using S = StartUpStatus;
  const TestServer tomorrow([](auto&) { return TestReply(); }, {}, "tomorrow.example", 24 * 3600);
  const Case cases[]{
      {[&] { Answer("version", {.Status = 503}); }, "CommonUI.ShowMaintenance()", S::NonError},
      {[&] { Answer("version", {.Status = 500}); },
       "CommonUI.HideMaintenance() StartUI.ErrorAppOpen() StartUI.ShowUIMotion(error) CommonUI.ShowReloadView(False)",
       S::OtherError},
      {[&] { Put("version", "<html>Log in here</html>"); }, "StartUI.ShowUIMotion(error)", S::OtherError},
      {[&] { Put("version", ""); }, "StartUI.ShowUIMotion(error)", S::OtherError},
      {[&] { Put("version", R"({"apiVersion":"1","host":"h","forceUpdate":"soon"})"); }, "StartUI.ShowUIMotion(error)",
       S::OtherError},
      {[&] { Put("version", R"({"apiVersion":"1","host":"h","forceUpdate":true})"); }, "CommonUI.ShowForceUpdate()",
       S::NonError},
      {[&] { Account->Refusal = "thrown by a test"; },
       "CommonUI.ShowErrorToast(認証エラー:時間を置いて再度お試しください)", S::OtherError},
      {[&] { Account->Refusal = "server.diskFull"; },
       "CommonUI.ShowErrorToast(認証エラー:サーバーの保存場所がいっぱいで", S::OtherError},
      {[&] { Account->Refusal = "user.notFound"; },
       "CommonUI.ShowErrorToast(認証エラー:お庭は ほかの端末に うつりました)", S::OtherError},
      {[&] {
         Trust::SetExtraCertificates(tomorrow.Certificate());  // replaces the certificate of the usual host
         Settings::Set("apiHost", "localhost:" + std::to_string(tomorrow.Port()));
       },
       "CommonUI.ShowErrorToast(端末の日付と時刻が正しいか確認して、\n再度お試しください)", S::OtherError},
  };
  StartGame("StartUI.StartDownLoad(False)");
  for (const Case& one : cases) {
    SetUp();
    Account->Refusal.clear();
    Account->IsPurged = false;
    one.Break();
    Root->Calls.clear();
    LocalPreferences::CurrentStartUpStatus.Set(S::NonError);
    Root->Restart(true);
    RunUntilCall(one.Call);
    RunFrames(3);
    EXPECT_EQ(LocalPreferences::CurrentStartUpStatus.Get(), one.Status) << one.Call;
    EXPECT_FALSE(World::FindNode("cover")) << "the cover would hide the title";
    EXPECT_EQ(Account->IsPurged, Account->Refusal == "user.notFound") << "the next start creates a new player";
  }
  EXPECT_EQ(Root->Answers.size(), 0u);
}

TEST_F(MainTest, MovedGardenLeadsToTitleForNewPlayer) {
  Connect();
  Account->Refusal = "user.notFound";
  Account->IsRefusalPurged = true;
  Root->Calls.clear();
  Root->Restart(true);
  RunUntilCall("お庭は ほかの端末に うつりました)");
  RunUntilCall("StartUI.StartDownLoad(");
  EXPECT_FALSE(HasCall("StartUI.ErrorAppOpen()")) << "the next touch has to start the game";
  EXPECT_TRUE(Root->StartUp().IsAtTitle());
}

TEST_F(MainTest, AccountServiceTimesOut) {
  Account->IsSilent = true;
  StartGame("CommonUI.SetLoadingText(ユーザー情報確認中・・・)");
  for (int i = 0; i < 100 && !HasCall("StartUI.ShowUIMotion(error)"); ++i) World::Step(1);
  EXPECT_TRUE(HasCall("ShowErrorToast(通信環境の良い場所で再度お試しください) StartUI.ErrorAppOpen()")) << Root->Calls;
}

TEST_F(MainTest, LeavingTitleNeedsTouch) {
  Answer("version", {.Status = 500});
  StartGame("StartUI.ShowUIMotion(error)");
  Client->IsClosed = true;
  World::Pause(false);  // the player returns to the game
  EXPECT_FALSE(HasCall("再起動中")) << "a new player would skip the terms";
  Client->IsClosed = false;
  SetUp();
  Root->StartUp().GetVersion(false);
  RunUntil([&] { return HasCall("StartUI.StartDownLoad(False)"); });
  Root->Calls.clear();
  Root->Restart(false);  // as after deleting the content in the settings
  RunUntil([&] { return HasCall("StartUI.ShowUIMotion(restartSelfAreaDownload)"); });
  EXPECT_TRUE(Client->IsClosed) << "a reconnect would log in without a touch";
  EXPECT_TRUE(HasCall("CommonUI.HideAM5CountDown()")) << "so would the end of the day";
  Root->Calls.clear();
  Client->OnSocketClose(1000, "");
  World::Pause(false);
  RunFrames(10);
  EXPECT_EQ(Root->Calls, "Area.UpdatePlantGrowthTimer() ");
}

TEST_F(MainTest, LogsInAndEntersGarden) {
  Connect();
  Client->OnSocketOpen();
  Refuse<UserLoginCommand>("user.mismatch");
  EXPECT_TRUE(HasCall("ShowErrorToast(認証に失敗しました) CommonUI.ShowReloadView(False)")) << Root->Calls;

  Client->OnSocketOpen();
  Refuse<UserLoginCommand>("server.diskFull");
  EXPECT_TRUE(HasCall("ShowErrorToast(サーバーの保存場所がいっぱいで")) << Root->Calls;

  Client->OnSocketOpen();
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(
      R"({"code":"me","name":"Mio","skinset":"skin_none","body":{"color":{},"part":{},"position":{}}})");
  RunUntil([&] { return HasSent("area.enter"); });
  EXPECT_EQ(LastSent<AreaEnterCommand>()->Payload.Code, "land-me");
  EXPECT_EQ(Root->GetSelfCode(), "me");
  EXPECT_FALSE(HasCall("AskAnew"));

  Reply<AreaEnterCommand>(R"({"area":{"_id":"land-me","userCode":"me","name":"Mios"},
      "point":{"coin":5,"stamina":{"value":10,"max":20,"staminaInterval":180000},"garden":{"level":2,"exp":7}},
      "users":[{"code":"other"},{"code":"me","name":"Mio2","body":{"color":{},"part":{},"position":{}}}]})");
  EXPECT_TRUE(Root->IsSelfArea() && Root->IsUserArea() && Root->AreaName() == "Mios");
  EXPECT_EQ(Root->GetSelfAvatarData()->Name, "Mio2");
  EXPECT_EQ(Root->GetUserStatus()->Stamina->DisplayValue, 10);
  EXPECT_TRUE(HasCall("Area.OnAreaEnter(")) << Root->Calls;
  EXPECT_TRUE(HasCall("CommonUI.ShowAM5CountDown()")) << "the day may change while the news are open";

  Root->Answers["Area.GetAreaId"] = std::string("land-me");
  Client->Sent.clear();
  Root->Calls.clear();
  Root->ExecuteCommand(Request(ShopItemCommand(), [](auto&) {}));
  Refuse<ShopItemCommand>("disconnected");
  Client->OnSocketOpen();  // after a short disconnect
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(R"({"code":"me","body":{"color":{},"part":{},"position":{}}})");
  RunUntil([&] { return HasSent("area.enter"); });
  EXPECT_TRUE(HasCall("Main.AskAnew()")) << Root->Calls;
  EXPECT_TRUE(HasCall("ShowErrorToast(へんじが とどきませんでした。"))
      << "the purchase may have been carried out: " << Root->Calls;
  Refuse<AreaEnterCommand>("cluster.timeout");
  Client->Sent.clear();
  World::Step(4);
  World::Step(0.03);
  EXPECT_TRUE(HasSent("area.enter")) << "repeated by itself after the timeout";
  Reply<AreaEnterCommand>(R"({"point":{"stamina":{"value":9,"max":20,"staminaInterval":180000}},
      "help":{"left":{"today":3}},
      "users":[{"code":"me","body":{"color":{},"part":{},"position":{},"item":["cloth_head_a"]}}]})");
  EXPECT_TRUE(HasCall("Area.OnReconnect(") && !HasCall("HoldLoading")) << Root->Calls;
  EXPECT_TRUE(HasCall("GlobalUI.OnHelpLeft(")) << Root->Calls;
  EXPECT_EQ(Root->GetUserStatus()->Stamina->DisplayValue, 9) << "the first answer was lost";
  EXPECT_EQ(Root->GetSelfAvatarData()->Body->Item.size(), 1u) << "saved, although the answer was lost";

  Root->Answers["Area.IsEndAreaEnterProcess"] = false;
  Root->Calls.clear();
  Root->RequestAreaEnter("town", false);
  EXPECT_EQ(Root->Calls, "") << "ignored while another area is being entered";
}

TEST_F(MainTest, NewPlayersCreateAvatarFirst) {
  Connect();
  Client->OnSocketOpen();
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(R"({"isNew":true})");
  EXPECT_TRUE(HasCall("StartUI.ShowStartView()")) << Root->Calls;
  EXPECT_TRUE(Root->IsNew() && Root->IsTutorial() && LocalPreferences::IsFirstHelp.Get());
  Reply<UserTobuCheckCommand>(R"({"isNew":true,"usedPc":true})");
  EXPECT_TRUE(HasCall("StartUI.ShowZamuStep(")) << Root->Calls;
  EXPECT_FALSE(HasCall("OnAreaEnter"));

  UserSettings::UserStatus = "new";
  Reply<UserLoginCommand>("{}");
  UserSettings::UserStatus = "tessel";  // the avatar was created before the answer arrived
  Reply<UserTobuCheckCommand>(R"({"code":"me","isTutorial":true,"body":{"color":{},"part":{},"position":{}}})");
  EXPECT_TRUE(Root->IsNew() && Root->IsTutorial());
  Wait(SkinUIFactory::Instance().ChangeAllSkin("skin_none"));  // as before entering the garden
  RunFrames(2);
  EXPECT_FALSE(HasSent("area.enter")) << "the story starts in another area";
}

TEST_F(MainTest, OpeningFilmIsDueUntilItHasEnded) {
  Connect();
  const auto logIn = [&] {
    Client->Sent.clear();
    Client->OnSocketOpen();
    Reply<UserLoginCommand>("{}");
    Reply<UserTobuCheckCommand>(R"({"code":"me","isTutorial":true,"body":{"color":{},"part":{},"position":{}}})");
    RunUntil([&] { return HasSent("area.enter"); });
    return LastSent<AreaEnterCommand>()->Payload.Code;
  };
  UserSettings::UserStatus = "new";
  EXPECT_EQ(logIn(), "grandpaforest") << "the reply to the registration was lost";
  EXPECT_EQ(logIn(), "grandpaforest") << "the game was closed before or during the film";
  Root->Answers["Area.GetAreaId"] = std::string("grandpaforest");
  Root->Calls.clear();
  EXPECT_EQ(logIn(), "grandpaforest") << "the connection was lost during the film";
  Reply<AreaEnterCommand>("{}");
  EXPECT_TRUE(HasCall("Area.OnReconnect(") && !HasCall("いま いる ところです")) << Root->Calls;
  Root->SetNewFlag(false);  // as at the end of the film
  EXPECT_EQ(logIn(), "land-me");
  LocalPreferences::MissedOpening.Set(true);
  EXPECT_EQ(logIn(), "land-me") << "after a short break nobody is taken out of the garden";
  Root->Answers["Area.GetAreaId"] = std::string("mock");
  EXPECT_EQ(logIn(), "grandpaforest") << "the game was closed after the film couldn't be loaded";
}

TEST_F(MainTest, MaintenanceDuringReconnectIsShown) {
  EnterGarden();
  Client->OnSocketLost();
  Answer("version", {.Status = 503});
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return HasCall("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, MaintenanceThatClosesConnectionIsShown) {
  EnterGarden();
  Answer("version", {.Status = 503});
  Client->OnSocketClose(1000, "");
  RunUntil([&] { return HasCall("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, MaintenanceAfterTitleIsShown) {
  Connect();
  Answer("version", {.Status = 503});
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return HasCall("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, RestartWaitsForServer) {
  EnterGarden();
  Answer("version", {.Status = 500});
  Root->Restart(true);
  RunUntil([&] { return HasCall("CommonUI.ShowReloadView(False)"); });
  Root->Calls.clear();
  RunUntil([&, before = ContentTest::Asked("version")] { return ContentTest::Asked("version") > before + 1; });
  EXPECT_EQ(Root->Calls, "") << "everything was closed before";
  SetUp();
  Client->Urls.clear();
  RunUntil([&] { return !Client->Urls.empty(); });
}

TEST_F(MainTest, MovesAndCleansCaches) {
  const std::string open = Device::Current().PathOf(Device::Folder::Persistent),
                    own = Device::Current().PathOf(Device::Folder::Private);
  Files::Write(own + "/ab/npc/a.ab", "a");
  Files::Write(own + "/tex/old.png", "a");
  Files::Write(open + "/tex/self_front.png", "a");
  Files::Write(open + "/tex/more/old.png", "a");
  Files::Write(open + "/logs/old.txt", "a");
  StartGame();
  const auto there = [](const std::string& file) { return std::filesystem::exists(file); };
  EXPECT_TRUE(there(open + "/ab/npc/a.ab") && !there(own + "/ab"));
  EXPECT_TRUE(there(open + "/tex/self_front.png") && !there(open + "/tex/more") && !there(own + "/tex"));
  EXPECT_FALSE(there(open + "/logs"));
  Files::Write(open + "/ab/furniture/other.ab", "a");
  Root->ClearContentCache();
  EXPECT_TRUE(!there(open + "/ab/npc/a.ab") && !there(open + "/ab/furniture/other.ab") && there(open + "/ab/npc"));

  for (const char* number : {"12", "-3"}) EXPECT_TRUE(Vesk::IsNumber(number));
  for (const char* text : {"", "-", "+3", "1a"}) EXPECT_FALSE(Vesk::IsNumber(text));
}

}  // namespace Halvo
