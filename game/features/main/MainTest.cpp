#include "engine/motion/Skeleton.h"
#include "engine/render/Render.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/content/ContentTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"
#include "game/features/main/Vesk.h"
#include "game/features/main/start/StartUIPresenter.h"
#include "game/framework/Refetch.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/protocol/ApiClient.h"
#include "game/protocol/VeskClientMock.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Shop.h"
#include "game/protocol/commands/UserSetting.h"

namespace Halvo {

/// Records the commands sent to it.
struct FakeClient final : Component, IClient {
  std::vector<CommandRef> Sent;
  std::vector<std::string> Urls;
  bool Cut = false;
  int Tries = 0;

  void Initialize() override {}
  void Open(std::vector<std::string> urls, std::string) override { Urls = std::move(urls); }
  void Open() override { ++Tries; }
  void Close() override { Cut = true; }
  bool IsDisconnected() const override { return Cut; }
  uint32_t Send(const CommandRef& command) override {
    Sent.push_back(command);
    return command->Req = command->IsWaitResponse() ? uint32_t(Sent.size()) : 0;
  }
  void SendHeartbeat() override {}
  void StartHeartbeatTimer() override {}
  void StopHeartbeatTimer() override {}
};

/// Records calls to other scenes as "CommonUI.ShowErrorToast(...)" and opened ones as "+Area".
struct ListeningRoot final : MainPresenter {
  std::string Told;
  std::map<std::string, CallValue> Answers;

  void PipeScene(PipeCommand command, bool) override {
    std::string with;
    for (auto& argument : command.Args) with += (with.empty() ? "" : ",") + argument.Text();
    Told += Name(command) + "(" + with + ") ";
  }
  CallValue ReciprocateScene(const PipeCommand& command) override { return Answers[Name(command)]; }
  void OpenScene(const ProjectScene& scene, bool) override { Told += "+" + scene.ToString() + " "; }
  static std::string Name(const PipeCommand& command) {
    return command.SceneName + "." + std::string(std::string_view(command.MethodName));
  }
  void Describe(auto& field) { MainPresenter::Describe(field); }
};

/// Mock of the phone's account service.
struct FakeAccount final : PlatformService {
  std::string Refusal;
  bool IsPurged = false, IsSilent = false;
  AsyncResult<std::string> Call(std::string method, std::string) override {
    const AsyncResult<std::string> answer;
    IsPurged |= method == "purgeUserToken";
    if (IsSilent) return answer;
    if (!Refusal.empty()) answer.TryFail(std::make_exception_ptr(DeviceError(Refusal)));
    else answer(method == "getDeviceId" || method == "getUserToken" ? "x" : R"({"user":{"token":"x"}})");
    return answer;
  }
};

class MainTest : public ContentTest {
 protected:
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "there are no built assets";
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const std::string host = Settings::Text("contentHost");
    Resources::SetRoot(assets);
    Resources::AddFolder(Folder);
    Settings::Set("apiHost", host);
    ComponentRegistry& kinds = ComponentRegistry::Instance();
    RegisterUiTypes(kinds);
    RegisterSoundTypes(kinds);
    kinds.Add<ListeningRoot>("ListeningRoot");
    kinds.Add<FakeClient>("FakeClient");
    Hold({.Root = Folder, .Memory = 6000, .Space = 20000});
    UserSettings::NotificationSetting = nullptr;
    Put("version", R"({"apiVersion":"1","forceUpdate":false,"host":")" + host + "\"}");
    SetUser("tessel");
    PutBundles("furniture", {});
    Put("content/content.yr", List({}));
    Files::Write(Folder + "/layouts/Root.xml", R"(<scene name="Root">
      <node id="main"><Vesk mainPresenter="#main"/><ListeningRoot/></node>
      <node id="client"><FakeClient/></node>
      <node id="view"><MainView canvases="#base" camera="#eye" systemCanvas="#base"/></node>
      <node id="eye"><Camera halfHeight="640"/></node>
      <canvas id="base"><YRCanvas/><node id="cover"><BaseUIComponent/></node></canvas>
    </scene>)");
  }

  void Hold(const DeviceSettings& settings) {
    const auto phone = std::make_shared<LocalDevice>(settings);
    phone->Connect(Device::Service::Account, Account);
    Device::Use(phone);
  }

  void SetUser(const std::string& status) {
    Put("user/check", R"({"code":"me","status":")" + status + R"(","sid":"s"})");
  }

  StartUIPresenter* ShowTitle() {
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Begin();
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("StartUI"); });
    const auto isThere = [] { return World::FindComponent<StartUIPresenter>() && World::FindComponent<TitleView>(); };
    for (int i = 0; i < 2000 && !isThere(); ++i) {  // loading the large pictures takes longer while other tests run
      RunFrames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(isThere());
    return World::FindComponent<StartUIPresenter>();
  }

  /// Starts the game and waits for this call.
  void Begin(const std::string& until = "+InformationUI ") {
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Root"); });
    PlayUntilTold(until);
    Client = World::FindComponent<FakeClient>();
  }
  void PlayUntilTold(const std::string& what) {
    RunUntil([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));  // the client reports a timeout after 333 frames
      return (Root = World::FindComponent<ListeningRoot>()) && Tells(what);
    });
  }
  /// Opens the connection as a touch at the title does.
  void Connect() {
    Begin("StartUI.StartDownLoad(False)");
    Root->OpenClient();
  }
  void ComeHome() {
    Connect();
    const auto self = std::make_shared<AvatarData>();
    self->Code = "me";
    Root->Model.SetUserAvatarData(self, false);
    Root->Answers["Area.GetAreaId"] = std::string("land-me");
    Root->EnterAfterLogin("me");
  }
  bool Tells(const std::string& what) const { return Root->Told.find(what) != std::string::npos; }

  /// Returns the latest command of this type.
  template <class T> std::shared_ptr<ServerRequest<T>> Asked() const {
    for (auto command = Client->Sent.rbegin(); command != Client->Sent.rend(); ++command) {
      if (auto asked = std::dynamic_pointer_cast<ServerRequest<T>>(*command)) return asked;
    }
    ADD_FAILURE() << T::CommandName << " was not sent";
    return nullptr;
  }
  bool HasAsked(std::string_view name) const {
    return std::ranges::any_of(Client->Sent, [&](auto& sent) { return sent->CommandName() == name; });
  }
  template <class T> void Reply(const std::string& json) {
    const auto asked = Asked<T>();
    Client->OnSocketCallbackMessage(asked, asked->ReadReply(*Json::Parse(json)));
  }
  template <class T> void Refuse(const std::string& key) {
    Client->OnReceiveError(Asked<T>(), {.Key = key, .IsTemporary = true});
  }
  void Push(const std::string& name, const std::string& json) {
    Root->Told.clear();
    Client->OnSocketPushMessage(name, Json::Parse(json));
  }

  const std::shared_ptr<FakeAccount> Account = std::make_shared<FakeAccount>();
  ListeningRoot* Root = nullptr;
  FakeClient* Client = nullptr;
};

TEST_F(MainTest, ComesToTheTitle) {
  LocalPreferences::CurrentStartUpStatus.Set(StartUpStatus::OtherError);
  Begin("StartUI.StartDownLoad(False)");
  EXPECT_TRUE(Tells("+CommonUI +StartUI +Area +AreaUI +GlobalUI +Abundance +InformationUI ")) << Root->Told;
  EXPECT_TRUE(Tells("StartUI.ShowUIMotion(updateDownload)")) << Root->Told;
  EXPECT_EQ(LocalPreferences::LastStartUpStatus.Get(), StartUpStatus::OtherError);
  EXPECT_EQ(LocalPreferences::CurrentStartUpStatus.Get(), StartUpStatus::NonError);
  EXPECT_EQ(LocalPreferences::CurrentStartUpProgress.Get(), StartUpProgress::ShowTop);
  EXPECT_EQ(LocalPreferences::ConfortSetting.Get(), LocalPreferences::LowMemoryMode.Get() ? "custom" : "standard");
}

TEST_F(MainTest, ASmallPhoneIsToldSoAndPlaysOn) {
  Hold({.Root = Folder, .Memory = 2000, .Space = 20000});
  Begin("CommonUI.ShowSystemRequirements()");
  RunFrames(3);
  EXPECT_FALSE(Tells("StartDownLoad")) << Root->Told;
  LocalPreferences::IsAgreedSystemRequirements.Set(true);
  RunUntil([&] { return Tells("StartUI.StartDownLoad(False)"); });
}

TEST_F(MainTest, SaysWhyTheWayEnds) {
  struct Case {
    std::function<void()> Break;
    std::string Told;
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
      {[&] { Account->Refusal = "thrown by a test"; }, "CommonUI.ShowErrorToast(認証エラー:thrown by a test)",
       S::OtherError},
      {[&] { Account->Refusal = "user.notFound"; },
       "CommonUI.ShowErrorToast(認証エラー:お庭は ほかの端末に うつりました)", S::OtherError},
      {[&] {
         Trust::SetExtraCertificates(tomorrow.Certificate());  // replaces the certificate of the usual host
         Settings::Set("apiHost", "localhost:" + std::to_string(tomorrow.Port()));
       },
       "CommonUI.ShowErrorToast(端末の日付と時刻が正しいか確認して、\n再度お試しください)", S::OtherError},
  };
  Begin("StartUI.StartDownLoad(False)");
  for (const Case& one : cases) {
    SetUp();
    Account->Refusal.clear();
    Account->IsPurged = false;
    one.Break();
    Root->Told.clear();
    LocalPreferences::CurrentStartUpStatus.Set(S::NonError);
    Root->Restart(true);
    PlayUntilTold(one.Told);
    RunFrames(3);
    EXPECT_EQ(LocalPreferences::CurrentStartUpStatus.Get(), one.Status) << one.Told;
    EXPECT_FALSE(World::FindNode("cover")) << "it would hide the title for good";
    EXPECT_EQ(Account->IsPurged, Account->Refusal == "user.notFound") << "who plays on here begins anew";
  }
  EXPECT_EQ(Root->Answers.size(), 0u);
}

TEST_F(MainTest, AnAccountServiceThatNeverAnswersIsGivenUp) {
  Account->IsSilent = true;
  Begin("CommonUI.SetLoadingText(ユーザー情報確認中・・・)");
  for (int i = 0; i < 100 && !Tells("StartUI.ShowUIMotion(error)"); ++i) World::Step(1);
  EXPECT_TRUE(Tells("ShowErrorToast(通信環境の良い場所で再度お試しください) StartUI.ErrorAppOpen()")) << Root->Told;
}

TEST_F(MainTest, ALoginThatNobodyAnswersEnds) {
  Begin();
  Client->OnSocketOpen();
  Root->Told.clear();
  Refuse<UserLoginCommand>("cluster.timeout");
  EXPECT_TRUE(Tells("CommonUI.ShowReloadView(False)")) << Root->Told;
}

TEST_F(MainTest, WhoGetsIntoNoGardenCanReload) {
  Begin();
  const auto enter = [&] {
    Client->Sent.clear();
    Root->Told.clear();
    Root->RequestAreaEnter("me", true);
    RunUntil([&] { return !Client->Sent.empty(); });
  };
  const auto canReload = [&] { return Tells("CommonUI.ShowReloadView(False)"); };
  Root->Answers["Area.GetAreaId"] = std::string("mock");
  enter();
  Refuse<AreaEnterCommand>("server.error");
  EXPECT_TRUE(canReload()) << Root->Told;
  Root->Answers["Area.GetAreaId"] = std::string();
  Root->Answers["Fishing.IsOpen"] = true;
  enter();
  Refuse<AreaEnterCommand>("area.locked");
  EXPECT_FALSE(canReload()) << "there are fish here, too";
  enter();
  Refuse<AreaEnterCommand>("cluster.timeout");
  EXPECT_TRUE(canReload()) << "nobody knows at which spot";
  Root->Answers["Area.GetAreaId"] = std::string("land-you");
  Root->SetQuestTaskShortcut("base", "buy", "hat");
  EXPECT_TRUE(Root->HasQuestTaskShortcut());
  enter();
  Refuse<AreaEnterCommand>("area.fullPeople");
  EXPECT_FALSE(canReload()) << "the player stays where it was";
  EXPECT_FALSE(Root->HasQuestTaskShortcut()) << "the next visit is for something else";
}

TEST_F(MainTest, WhoGetsNoAnswerReadsSoOnceAndSeesWhatTheServerHas) {
  Begin();
  const auto isAsked = [&](double seconds) {
    Client->Sent.clear();
    Root->Told.clear();
    World::Step(seconds);
    World::Step(0.03);
    return Tells("Main.AskAnew()");
  };
  const auto lose = [&] {
    for (int i = 0; i < 2; ++i) Root->ExecuteCommand(Request(ShopItemCommand(), [](auto&) {}));
    const auto lost = std::exchange(Client->Sent, {});
    for (auto& command : lost) Client->OnReceiveError(command, {.Key = "cluster.timeout", .IsTemporary = true});
  };
  Root->Answers["Area.GetAreaId"] = std::string("land-you");
  lose();
  EXPECT_FALSE(isAsked(1)) << "before the login";
  Root->EnterAfterLogin("you");
  lose();
  EXPECT_TRUE(isAsked(1));
  EXPECT_EQ(Asked<AreaEnterCommand>()->Payload.Code, "land-you") << "where the player is";
  EXPECT_TRUE(HasAsked("user.information.get"));
  const std::string toast = "ShowErrorToast(";
  EXPECT_EQ(Root->Told.find(toast), Root->Told.rfind(toast)) << Root->Told;
  EXPECT_TRUE(Tells(toast + "へんじが とどきませんでした。")) << Root->Told;
  lose();
  EXPECT_FALSE(isAsked(1)) << "a server that keeps silent is left in peace for a while";
  EXPECT_TRUE(isAsked(5));

  World::Step(60);
  Client->OnAnswerAfterTimeout();
  EXPECT_TRUE(isAsked(1));
  EXPECT_FALSE(Tells(toast)) << "the player knows";

  Root->Told.clear();
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [](auto&) {}));
  Refuse<UserSettingGetCommand>("disconnected");
  Root->ShowLostAnswerToast();
  EXPECT_TRUE(Tells(toast + "へんじが とどきませんでした。")) << "why nothing opens: " << Root->Told;
  Root->Answers["Area.GetAreaId"] = std::string("land-friend");
  Root->EnterAfterLogin("you");
  Root->ShowLostAnswerToast();
  EXPECT_TRUE(Tells(toast + "つうしんが きれて お庭に もどりました。)")) << "why the visit has ended: " << Root->Told;
}

TEST_F(MainTest, TellsOfASeenFilmUntilTheServerHasHeard) {
  ComeHome();
  const auto see = [&] {
    Root->ExecuteCommand(Request(FrontLogCommand::Cinema("complete_movie", "story01_03"), [](auto&) {}));
  };
  const auto isSentAgain = [&](const std::string& why) {
    const auto asked = Asked<FrontLogCommand>();
    Client->Sent.clear();
    Client->OnReceiveError(asked, {.Key = why, .IsTemporary = true});
    return HasAsked(FrontLogCommand::CommandName);
  };
  Root->Told.clear();
  see();
  EXPECT_TRUE(isSentAgain("cluster.timeout")) << "the line is there";
  Client->Cut = true;
  EXPECT_FALSE(isSentAgain("disconnected"));
  Client->Cut = false;
  Client->OnSocketOpen();
  see();
  EXPECT_FALSE(isSentAgain("area.lostUser")) << "the server doesn't know yet who has seen it";
  Root->EnterAfterLogin("me");
  ASSERT_GE(Client->Sent.size(), 2u);
  for (size_t i : {0, 1}) EXPECT_EQ(Client->Sent[i]->CommandName(), FrontLogCommand::CommandName) << "before it comes";
  Root->ShowLostAnswerToast();
  EXPECT_FALSE(Tells("ShowErrorToast(")) << "the player has waited for nothing";
}

TEST_F(MainTest, KeepsTheGardenUntilTheNetworkIsBack) {
  ComeHome();
  Client->Cut = true;
  Root->Told.clear();
  Client->OnSocketLost();
  EXPECT_TRUE(Tells("CommonUI.ShowReloadView(False)")) << Root->Told;
  Client->OnSocketError({"disconnected"});
  Root->Restart(true);  // as the button of the reload window does
  EXPECT_EQ(Client->Tries, 1);
  const auto wait = [] {
    World::Step(4);
    World::Step(0.03);
  };
  wait();
  EXPECT_EQ(Client->Tries, 1) << "the next try would cut off the one that was asked for";
  Client->OnSocketError({"disconnected"});
  wait();
  EXPECT_EQ(Client->Tries, 2);
  World::Pause(false);
  EXPECT_FALSE(Tells("CommonUI.HideAM5CountDown()")) << "the day would never end";
  EXPECT_FALSE(Tells("+Area")) << "it would be built anew";
  Client->OnSocketOpen();
  Root->Restart(true);
  EXPECT_FALSE(Tells("再起動中")) << "who touches the button meanwhile would lose what isn't saved";
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Reply<AreaEnterCommand>("{}");
  EXPECT_FALSE(Tells("CommonUI.HideReloadView()")) << "who sees an old purse would buy again what is bought";
  Reply<UserInformationGetCommand>("{}");
  EXPECT_TRUE(Tells("CommonUI.HideReloadView()")) << Root->Told;

  Client->OnSocketError({"disconnected"});
  World::Step(700);
  Root->Restart(true);
  RunUntil([&] { return Tells("+Area"); });
}

TEST_F(MainTest, AWayBackThatIsNotAnsweredEndsByItself) {
  ComeHome();
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Refuse<UserLoginCommand>("cluster.timeout");
  RunUntil([&] { return Client->Tries > 0; });
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Root->Restart(true);
  EXPECT_EQ(Client->Tries, 1) << "on a slow line who is impatient would never be back";
  Reply<AreaEnterCommand>("{}");
  Refuse<UserInformationGetCommand>("cluster.timeout");
  EXPECT_FALSE(Tells("CommonUI.HideReloadView()")) << "it is asked again";
  Refuse<UserInformationGetCommand>("cluster.timeout");
  EXPECT_TRUE(Tells("CommonUI.HideReloadView()")) << Root->Told;
}

TEST_F(MainTest, WhoWasElsewhereDoesNothingThereBeforeTheWayHome) {
  ComeHome();
  Root->Answers["Area.GetAreaId"] = std::string("town");
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Client->Sent.clear();
  Client->OnSocketOpen();  // the first new connection was lost at once
  World::Step(1);
  World::Step(0.03);
  EXPECT_FALSE(HasAsked("area.enter")) << "before the login that would be refused";
  for (const std::string why : {"cluster.timeout", "area.noArea"}) {
    Root->EnterAfterLogin("me");
    RunUntil([&] { return HasAsked("area.enter"); });
    Root->Told.clear();
    Refuse<AreaEnterCommand>(why);
    EXPECT_TRUE(Tells("CommonUI.ShowReloadView(False)")) << "who sees an old shop would buy again what is bought";
    Client->Sent.clear();
  }
  Root->Restart(true);
  RunUntil([&] { return Tells("+Area"); });  // otherwise the button of the reload window would do nothing
}

TEST_F(MainTest, AGardenThatWaitedForTheNetworkEndsWithItsDay) {
  ComeHome();
  Client->Cut = true;
  Client->OnSocketError({"disconnected"});
  Root->Restart(true);  // as at the end of the day
  EXPECT_EQ(Client->Tries, 1);
  Root->Answers["CommonUI.MayBeginDay"] = true;
  Client->OnSocketOpen();
  RunUntil([&] { return Tells("+Area"); });
  EXPECT_FALSE(HasAsked("user.login")) << "that comes with the new day";
}

TEST_F(MainTest, WhoIsAlmostBackAtFiveBeginsTheDay) {
  ComeHome();
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Root->Answers["CommonUI.MayBeginDay"] = true;
  Root->Restart(true);
  EXPECT_EQ(Client->Tries, 1);
  Client->OnSocketOpen();
  RunUntil([&] { return Tells("+Area"); });
}

TEST_F(MainTest, WhoFindsNoServerAfterTheTitleGetsInOnceItAnswers) {
  Connect();
  Client->OnSocketError({"disconnected"});
  EXPECT_TRUE(Tells("CommonUI.ShowReloadView(False)")) << Root->Told;
  RunUntil([&] { return Client->Tries > 0; });
  Root->Told.clear();
  Client->OnSocketOpen();
  EXPECT_TRUE(Tells("CommonUI.HideReloadView()") && HasAsked("user.login")) << Root->Told;
  Refuse<UserLoginCommand>("cluster.timeout");
  RunUntil([&] { return Client->Tries > 1; });
}

TEST_F(MainTest, ADayThatFindsNoServerBeginsOnceItAnswers) {
  ComeHome();
  Answer("version", {.Status = 500});
  Root->Restart(true);
  RunUntil([&] { return Tells("CommonUI.ShowReloadView(False)"); });
  Root->Told.clear();
  RunUntil([&, before = ContentTest::Asked("version")] { return ContentTest::Asked("version") > before + 1; });
  EXPECT_EQ(Root->Told, "") << "nothing is left to be closed";
  SetUp();
  Client->Urls.clear();
  RunUntil([&] { return !Client->Urls.empty(); });
}

TEST_F(MainTest, WhoseLineBreaksOnTheWayComesHomeByItself) {
  ComeHome();
  Root->RequestAreaEnter("friend", true);
  Root->Answers["Area.GetAreaId"] = std::string("land-friend");  // the area is still loading
  Client->OnSocketLost();
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return Client->Tries > 0; });
}

TEST_F(MainTest, WhoSleptAsAMaintenanceBeganReadsOfIt) {
  ComeHome();
  Client->OnSocketLost();
  Answer("version", {.Status = 503});
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return Tells("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, WhoIsSentAwayForAMaintenanceReadsOfIt) {
  ComeHome();
  Answer("version", {.Status = 503});
  Client->OnSocketClose(1000, "");
  RunUntil([&] { return Tells("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, WhoMeetsAMaintenanceAfterTheTitleReadsOfIt) {
  Connect();
  Answer("version", {.Status = 503});
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return Tells("CommonUI.ShowMaintenance()"); });
}

TEST_F(MainTest, NobodyLeavesTheTitleWithoutATouch) {
  Answer("version", {.Status = 500});
  Begin("StartUI.ShowUIMotion(error)");
  Client->Cut = true;
  World::Pause(false);  // the player returns to the game
  EXPECT_FALSE(Tells("再起動中")) << "a new player would be past the terms then";
  Client->Cut = false;
  SetUp();
  Root->StartUp().GetVersion(false);
  RunUntil([&] { return Tells("StartUI.StartDownLoad(False)"); });
  Root->Told.clear();
  Root->Restart(false);  // as after deleting the content in the settings
  RunUntil([&] { return Tells("StartUI.ShowUIMotion(restartSelfAreaDownload)"); });
  EXPECT_TRUE(Client->Cut) << "once it was lost and is there again, a login would lead into the garden";
  EXPECT_TRUE(Tells("CommonUI.HideAM5CountDown()")) << "and so would five o'clock";
  Root->Told.clear();
  Client->OnSocketClose(1000, "");
  World::Pause(false);
  RunFrames(10);
  EXPECT_EQ(Root->Told, "Area.UpdatePlantGrowthTimer() ");
}

TEST_F(MainTest, LogsInAndEntersTheOwnGarden) {
  Connect();
  Client->OnSocketOpen();
  Refuse<UserLoginCommand>("user.mismatch");
  EXPECT_TRUE(Tells("ShowErrorToast(認証に失敗しました) CommonUI.ShowReloadView(False)")) << Root->Told;

  Client->OnSocketOpen();
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(
      R"({"code":"me","name":"Mio","skinset":"skin_none","body":{"color":{},"part":{},"position":{}}})");
  RunUntil([&] { return HasAsked("area.enter"); });
  EXPECT_EQ(Asked<AreaEnterCommand>()->Payload.Code, "land-me");
  EXPECT_EQ(Root->GetSelfCode(), "me");
  EXPECT_FALSE(Tells("AskAnew"));

  Reply<AreaEnterCommand>(R"({"area":{"_id":"land-me","userCode":"me","name":"Mios"},
      "point":{"coin":5,"stamina":{"value":10,"max":20,"staminaInterval":180000},"garden":{"level":2,"exp":7}},
      "users":[{"code":"other"},{"code":"me","name":"Mio2","body":{"color":{},"part":{},"position":{}}}]})");
  EXPECT_TRUE(Root->IsSelfArea() && Root->IsUserArea() && Root->AreaName() == "Mios");
  EXPECT_EQ(Root->GetSelfAvatarData()->Name, "Mio2");
  EXPECT_EQ(Root->GetUserStatus()->Stamina->DisplayValue, 10);
  EXPECT_TRUE(Tells("Area.OnAreaEnter(")) << Root->Told;
  EXPECT_TRUE(Tells("CommonUI.ShowAM5CountDown()")) << "the notices may lie open until five";

  Root->Answers["Area.GetAreaId"] = std::string("land-me");
  Client->Sent.clear();
  Root->Told.clear();
  Root->ExecuteCommand(Request(ShopItemCommand(), [](auto&) {}));
  Refuse<ShopItemCommand>("disconnected");
  Client->OnSocketOpen();  // after a short disconnect
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(R"({"code":"me","body":{"color":{},"part":{},"position":{}}})");
  RunUntil([&] { return HasAsked("area.enter"); });
  EXPECT_TRUE(Tells("Main.AskAnew()")) << Root->Told;
  EXPECT_TRUE(Tells("ShowErrorToast(へんじが とどきませんでした。")) << "the player may have paid: " << Root->Told;
  Refuse<AreaEnterCommand>("cluster.timeout");
  Client->Sent.clear();
  World::Step(4);
  World::Step(0.03);
  EXPECT_TRUE(HasAsked("area.enter")) << "by itself, or the garden would be a picture";
  Reply<AreaEnterCommand>(R"({"point":{"stamina":{"value":9,"max":20,"staminaInterval":180000}},
      "help":{"left":{"today":3}}})");
  EXPECT_TRUE(Tells("Area.OnReconnect(") && !Tells("HoldLoading")) << Root->Told;
  EXPECT_TRUE(Tells("GlobalUI.OnHelpLeft(")) << Root->Told;
  EXPECT_EQ(Root->GetUserStatus()->Stamina->DisplayValue, 9) << "the answer that told it was lost";

  Root->Answers["Area.IsEndAreaEnterProcess"] = false;
  Root->Told.clear();
  Root->RequestAreaEnter("town", false);
  EXPECT_EQ(Root->Told, "") << "it was on the way already";
}

TEST_F(MainTest, NewPlayersMakeAnAvatarFirst) {
  Connect();
  Client->OnSocketOpen();
  Reply<UserLoginCommand>("{}");
  Reply<UserTobuCheckCommand>(R"({"isNew":true})");
  EXPECT_TRUE(Tells("StartUI.ShowStartView()")) << Root->Told;
  EXPECT_TRUE(Root->IsNew() && Root->IsTutorial() && LocalPreferences::IsFirstHelp.Get());
  Reply<UserTobuCheckCommand>(R"({"isNew":true,"usedPc":true})");
  EXPECT_TRUE(Tells("StartUI.ShowZamuStep(")) << Root->Told;
  EXPECT_FALSE(Tells("OnAreaEnter"));

  UserSettings::UserStatus = "new";
  Reply<UserLoginCommand>("{}");
  UserSettings::UserStatus = "tessel";  // the avatar was created before the answer arrived
  Reply<UserTobuCheckCommand>(R"({"code":"me","isTutorial":true,"body":{"color":{},"part":{},"position":{}}})");
  EXPECT_TRUE(Root->IsNew() && Root->IsTutorial());
  const auto later = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
  RunUntil([&] { return HasAsked("area.enter") || std::chrono::steady_clock::now() > later; });
  EXPECT_FALSE(HasAsked("area.enter")) << "the story doesn't begin at home";
}

TEST_F(MainTest, RoutesWhatRepliesCarry) {
  Begin();
  Root->Told.clear();
  bool heard = false;
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [&] { heard = true; }));
  Reply<UserSettingGetCommand>(R"({"user.stamina.update":[{"type":"heal","stamina":{"value":3,"max":9}}],
      "quest.complete":[{"questId":"q"}]})");
  EXPECT_TRUE(heard);
  EXPECT_EQ(Root->GetUserStamina()->Value, 3);
  EXPECT_TRUE(Tells("Quest.OnQuestComplete(list,user.setting.get,) CommonUI.HideCallbackCommandLoader(")) << Root->Told;

  Root->ExecuteCommand(Request(UserSettingGetCommand(), [] { throw std::runtime_error("thrown by a test"); }));
  Root->Told.clear();
  Reply<UserSettingGetCommand>("{}");
  EXPECT_TRUE(Tells("HideCallbackCommandLoader")) << Root->Told;

  EXPECT_FALSE(Tells("CloseScreen"));
  Root->ExecuteCommand(Request(UserItemRemoveCommand(), [] {}));  // sending it twice would remove two items
  EXPECT_TRUE(Tells("CommonUI.CloseScreen(")) << Root->Told;

  Root->Told.clear();
  Refuse<UserSettingGetCommand>("area.locked");
  EXPECT_TRUE(Tells("ShowErrorToast(" + ErrorMessages::getMessage("area.locked") + ") Area.ResetMultiSelector"));
  Root->Told.clear();
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [] {}));
  Refuse<UserSettingGetCommand>("disconnected");
  EXPECT_FALSE(Tells("Toast")) << "the window to reload speaks already";
}

TEST_F(MainTest, ANewLevelIsCelebratedOnlyInTheGarden) {
  Connect();
  for (const bool isAnew : {false, true}) {
    Root->Answers["CommonUI.IsActiveLoading"] = true;
    Root->ExecuteCommand(Request(UserSettingGetCommand(), [] {}));
    Reply<UserSettingGetCommand>(R"({"user.levelup":[{"type":"garden","level":2}]})");
    EXPECT_FALSE(Tells("CommonUI.PrepareShowLevelUp()")) << "the player is still on the way";
    Root->Answers["CommonUI.IsActiveLoading"] = false;
    World::Step(0.1);
    EXPECT_TRUE(Tells("CommonUI.PrepareShowLevelUp()")) << Root->Told;
    if (isAnew) Root->Restart(true);
    Root->Told.clear();
    for (int i = 0; i < 30; ++i) World::Step(0.1);
    EXPECT_EQ(Tells("CommonUI.ShowLevelUp("), !isAnew);
  }
}

TEST_F(MainTest, RoutesPushes) {
  Begin();
  Push("area.user.kick", R"({"code":"a"})");
  EXPECT_EQ(Root->Told, "Area.OnBroadcastAreaUserKick(record) GlobalUI.OnBroadcastAreaUserKick(record) ");
  Push("nobody.knows", "{}");
  EXPECT_EQ(Root->Told, "");
  Push("error", R"({"name":"point.noStamina"})");
  EXPECT_TRUE(Tells("Area.OnErrorPointNoStamina(") && Tells("CommonUI.ShowErrorToast(")) << Root->Told;
  Push("error", R"({"name":"any.reason"})");
  EXPECT_TRUE(Tells("GlobalUI.GiveBackTalk(")) << Root->Told;
  Push("area.updateCoin", R"({"coin":12})");
  EXPECT_EQ(Root->GetUserStatus()->Coin, 12);
  Push("area.updateCoin", "{}");
  EXPECT_EQ(Root->GetUserStatus()->Coin, 12);
  Push("call.request", R"({"command":"information.get","param":{"a":1}})");
  EXPECT_EQ(Root->Told, "InformationUI.SetWaitCommand(information.get,map) InformationUI.WaitToRequest() ");
  Push("call.request", R"({"command":7})");
  EXPECT_EQ(Root->Told, "");
  Push("server.stop", "");
  EXPECT_TRUE(Client->Cut && Tells("CommonUI.HideAM5CountDown()"));
}

TEST_F(MainTest, WhoIsSentAwayReadsWhy) {
  Connect();
  for (const bool hasMoved : {false, true}) {
    Root->Told.clear();
    Account->Refusal = hasMoved ? "user.notFound" : "";
    Client->OnSocketClose(1000, "");
    RunUntil([&] { return Tells(hasMoved ? "お庭は ほかの端末に うつりました" : "CommonUI.ShowReloadView"); });
    EXPECT_EQ(Tells("CommonUI.ShowReloadView"), !hasMoved);
  }
}

TEST_F(MainTest, CountersShowWhatTheServerHasLessWhatIsOnItsWay) {
  Begin();
  Root->GetUserStatus()->Garden = std::make_shared<LevelData>();
  const auto counters = [this] {
    World::Step(0.03);
    World::Step(0.03);
    const UserStatusData& has = *Root->GetUserStatus();
    return StringUtility::join(has.DisplayCoin, "/", has.Coin, " ", has.DisplayGem, "/", has.TesselCoin->Balance, " ",
                               has.Garden->DisplayValue, "/", has.Garden->Exp);
  };
  DataList<DropData> harvest;  // held by the code that animates the drops
  const auto reap = [&](const char* answer) {
    Root->ExecuteCommand(Request(GridsHarvestCommand(), [&](auto& reply) { harvest = reply->Drops; }));
    Reply<GridsHarvestCommand>(answer);
  };
  Push("area.updateCoin", R"({"coin":100})");
  reap(R"({"drops":[{"type":"coin","value":10},{"type":"garden","value":5}],
      "quest.complete":[{"questId":"q","label":"spot","drops":[{"type":"tesselCoin","value":3}]}]})");
  EXPECT_EQ(counters(), "100/110 3/3 0/5") << "nobody lets the gems fly";
  Push("area.updateCoin", R"({"coin":90})");  // the player has spent 20 meanwhile
  EXPECT_EQ(counters(), "80/90 3/3 0/5");
  Root->OnEndDropItem(harvest);
  EXPECT_EQ(counters(), "90/90 3/3 5/5");
  Root->OnEndDropItem(harvest);
  EXPECT_EQ(counters(), "90/90 3/3 5/5");

  reap(R"({"drops":[{"type":"coin","value":7}]})");
  EXPECT_EQ(counters(), "90/97 3/3 5/5");
  harvest.clear();  // the drops can't fly any more
  Push("area.updateCoin", R"({"coin":97})");
  EXPECT_EQ(counters(), "97/97 3/3 5/5");

  const auto bought = std::make_shared<ShopItemData>();
  bought->Item = std::make_shared<ShopItemDetailData>();
  bought->Item->Code = "material_timesand_normal";
  bought->Item->Type = "material";
  bought->Item->Quantity = 2;
  Root->Stamina().OnBuy(bought);
  EXPECT_EQ(Root->GetUserStatus()->TimeSand, 2) << "it is there before it flies";
}

TEST_F(MainTest, CountsStaminaToTheSecond) {
  Begin();
  const auto stamina = std::make_shared<StaminaData>();
  stamina->Value = 18;
  stamina->Max = 20;
  stamina->StaminaInterval = 180'000;
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  stamina->Time = now - 180'000 + 5'500;
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  EXPECT_EQ(stamina->RecoveryTimeSec, 6);
  EXPECT_EQ(stamina->AllRecoveryTimeSec, 186);
  const size_t sent = Client->Sent.size();
  stamina->Time = now - int64_t(30) * 86'400'000;  // 30 days without playing
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  EXPECT_EQ(stamina->RecoveryTimeSec, 0);
  EXPECT_EQ(Client->Sent.size(), sent + 1);

  // A refill by a level-up is displayed once it has flown to the gauge.
  Root->GetUserStatus()->Stamina = stamina;
  const auto update = std::make_shared<UserStaminaUpdateData>();
  update->Type = "level";
  update->Stamina = std::make_shared<StaminaValueData>();
  update->Stamina->Value = update->Stamina->Max = 21;
  Root->Stamina().UpdateStamina({update});
  EXPECT_EQ(Root->GetUserStamina()->Value, 21);
  EXPECT_EQ(Root->GetUserStamina()->DisplayValue, 18);
  const auto drop = std::make_shared<DropData>();
  drop->Type = "stamina";
  drop->Value = 3;
  Root->OnEndDropItem({drop});
  EXPECT_EQ(Root->GetUserStamina()->DisplayValue, 21);
}

TEST_F(MainTest, NoticesAreForWhoIsAway) {
  Begin();
  UserSettings::NotificationSetting = std::make_shared<UserMessageSettingData>();
  UserSettings::NotificationSetting->Stamina = true;
  const auto stamina = std::make_shared<StaminaData>();
  stamina->Value = 18;
  stamina->Max = 20;
  stamina->StaminaInterval = 180'000;
  stamina->Time = Time::ToMilliseconds(VeskClock::UtcNow());
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  World::Pause(true);
  EXPECT_EQ(Device::Current().Scheduled().size(), 1u);
  World::Pause(false);
  EXPECT_EQ(Device::Current().Scheduled().size(), 1u) << "a look at the garden changes nothing";
  Root->RequestAreaEnter("town", false);
  RunUntil([&] { return HasAsked("area.enter"); });
  Reply<AreaEnterCommand>("{}");
  EXPECT_TRUE(Device::Current().Scheduled().empty());
}

TEST_F(MainTest, LittleMemoryTakesNothingFromTheScreen) {
  Begin();
  Put("content/plant.png", Png(5));
  const TextureRef plant = *Wait(Root->ContentLoader()->LoadTexture(URLConfiguration::ContentRoot() + "plant.png"));
  World::LowMemory()();
  RunFrames(100);
  EXPECT_EQ(plant->Width(), 5);
}

TEST_F(MainTest, KeepsCachesInTheirPlaces) {
  const std::string open = Device::Current().PathOf(Device::Folder::Persistent),
                    own = Device::Current().PathOf(Device::Folder::Private);
  Files::Write(own + "/ab/npc/a.ab", "a");
  Files::Write(own + "/tex/old.png", "a");
  Files::Write(open + "/tex/self_front.png", "a");
  Files::Write(open + "/tex/more/old.png", "a");
  Files::Write(open + "/logs/old.txt", "a");
  Begin();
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

TEST_F(MainTest, ATouchLooksForTheServerAgain) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("ErrorAppOpen");
  title->Call("ShowUIMotion", {"error"});
  const YRBaseButton& start = World::FindComponent<TitleView>()->Content().StartButton();
  RunUntil([&] { return start.IsActive(); });
  Root->Told.clear();
  start.OnTappedHandler({});
  EXPECT_TRUE(Tells("Main.GetVersion(False)")) << Root->Told;
}

TEST_F(MainTest, TheHelpForSlowPhonesTellsOfAChangeOnce) {
  StartUIPresenter* const title = ShowTitle();
  YRBaseButton& help = World::FindComponent<TitleView>()->Content().FailGameStartButton();
  const auto tells = [] { return World::FindNode("confortSettingCompleteWindow") != nullptr; };
  LocalPreferences::ConfortSetting.Set("standard");
  help.OnClick(Pointer());
  World::FindNode("energySaving")->Get<YRRadioButton>()->OnSelect("energy_saving");
  EXPECT_TRUE(tells());
  title->View().FailGameStart().CloseButton().OnClick(Pointer());
  help.OnClick(Pointer());
  EXPECT_FALSE(tells());
}

TEST_F(MainTest, WhoAgreesToTheTermsFirstIsStillAskedForTheDownload) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("CancelDownloadInitAssets");
  title->View().GameStart().SubmitButton().OnClick(Pointer());
  EXPECT_TRUE(Client->Urls.empty()) << "the avatars would be loaded without a yes";
}

TEST_F(MainTest, WhoMadeAnAvatarBeforeAMaintenanceBeginsAtTheTitle) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("ShowStartView");
  const auto isShown = [&] { return title->View().AvatarCreate() && title->View().AvatarCreate()->IsActive(); };
  RunUntil(isShown);
  title->Call("ShowUIMotion", {"restart"});
  EXPECT_TRUE(isShown()) << "the login comes by itself";
  title->Call("ShowUIMotion", {"normal"});
  EXPECT_FALSE(isShown()) << "there is no line on which it could be sent";
}

TEST_F(MainTest, PicturesThatAloneWereLostAreAskedForAgain) {
  ShowTitle();
  int asked = 0;
  Owner owner;
  Refetch.Subscribe(owner, [&] { ++asked; });
  for (int i = 0; i < 9; ++i) DownloadFailed();
  RunFrames(int(20 / FRAME));
  EXPECT_EQ(asked, 1);
}

TEST_F(MainTest, TheTitleStaysInFrontOfItsSky) {
  ShowTitle();
  auto& order = SceneCanvasManager::Instance();
  // These scenes load later on slow devices.
  for (const char* behind : {"Area", "AreaUI"}) order.ManageSortingOrder(behind);
  const auto* const title = World::FindComponent<TitleView>()->Host().FindAllInSubtree<Skeleton>().front();
  EXPECT_GT(title->Order, order.GetSortingOrder("StartUI", int(SceneCanvas::StartUI::Title)));
}

TEST_F(MainTest, TheBackKeyClosesWhatLiesInFrontAndThenAsks) {
  StartUIPresenter* const title = ShowTitle();
  World::FindComponent<TitleView>()->ShowMigration();
  const MigrationView& migration = title->View().Migration();
  migration.MigrationWayView().OnClickTokenButton();
  const auto goBack = [&]() -> std::string {
    RunFrames(2);
    Root->Told.clear();
    Input::QueueEvent({.Action = InputEvent::Back});
    RunFrames(2);
    const bool isPage = migration.Host().Find("tokenExcuteContainer")->Active();
    return isPage                                 ? "page"
           : migration.IsActive()                 ? "window"
           : Tells("CommonUI.ShowLeaveConfirm()") ? "question"
                                                  : "title";
  };
  EXPECT_EQ(goBack(), "window");
  EXPECT_EQ(goBack(), "title");
  EXPECT_EQ(goBack(), "question");
}

TEST_F(MainTest, TheBackKeyNeverDecides) {
  Files::Write(Folder + "/layouts/Window.xml", R"(<scene name="Window"><canvas id="all" order="999"><YRCanvas/>
      <node anchor="0,0,1,1" offsets="0,0,0,0"><Image/></node>
      <use template="ui/SubmitButton" id="take" pos="20,-20"/>
      <use template="ui/SubmitButton" id="ok" pos="20,-90" acknowledges="true"/>
      <use template="ui/ConfirmWindow" id="question"/>
    </canvas></scene>)");
  ShowTitle();
  Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Window"); });
  RunUntil([] { return World::FindNode("ok"); });
  std::string pressed;
  for (const char* const button : {"take", "ok"})
    World::FindNode(button)->Get<YRBaseButton>()->OnClick([&pressed, button] { pressed += button; });
  auto& question = *World::FindNode("all")->Find("question")->Get<YRConfirmWindow>();
  question.Initialize();
  question.OnCancel = [&] { pressed += "no"; };
  const auto goBack = [&] {
    RunFrames(2);
    Root->Told.clear();
    pressed.clear();
    Input::QueueEvent({.Action = InputEvent::Back});
    RunFrames(2);
    EXPECT_FALSE(Tells("ShowLeaveConfirm"));
    return pressed;
  };
  EXPECT_EQ(goBack(), "ok") << "it only says that something has been read";
  World::FindNode("ok")->SetActive(false);
  EXPECT_EQ(goBack(), "") << "there is but one answer, and it takes something";
  question.Show();
  EXPECT_EQ(goBack(), "no");
  question.OnBack = [&] { pressed += "closed"; };
  EXPECT_EQ(goBack(), "closed") << "the no would drop what is written";
}

TEST_F(MainTest, WhoBeginsWithoutAnAccountIsAskedOnceMore) {
  StartUIView& view = ShowTitle()->View();
  SelectAccountLinkView& choice = view.CreateSelectAccountLinkView();
  std::string said;
  choice.OnClickTesselButton = [&] { said += "new "; };
  choice.OnClickZamuButton = [&] { said += "account "; };
  choice.OnClickCloseButton = [&] { said += "close "; };
  const auto press = [&](const std::string& label) {
    for (auto* text : choice.Host().FindAllInSubtree<Text>(false)) {
      if (text->Get() != label) continue;
      for (Node* node = &text->Host(); node; node = node->Parent()) {
        if (auto* const button = node->Get<YRThickButton>()) return button->OnClick(Pointer());
      }
    }
    said += "no " + label + " ";
  };
  const auto close = [&] { choice.Host().FindAllInSubtree<YRWindow>(false).front()->CloseButton->OnClick(Pointer()); };
  press("新規ではじめる");
  close();
  press("もどる");
  close();
  press("新規ではじめる");
  press("はい");
  press("Zamuではじめる");
  EXPECT_EQ(said, "close new account ");

  int touches = 0;
  view.TouchScreenEventHandler = [&](const Pointer&) { ++touches; };
  view.ShowTouchScreen();
  RunFrames(2);
  Node* touched = Ui::GraphicsAt({500, 300}).front();
  while (!touched->Get<YRBaseButton>()) touched = touched->Parent();
  touched->Get<YRBaseButton>()->OnClick(Pointer());
  EXPECT_EQ(touches, 1);
}

TEST_F(MainTest, OnlyANameThatCanBeSeenBegins) {
  StartUIPresenter* const title = ShowTitle();
  const auto known = std::make_shared<UserTobuCheckData>();
  for (const auto& [name, isSeen] : {std::pair("Mio", true), {"　", false}, {"　　　　　　　　　　Mio", false}}) {
    known->Name = name;
    title->Call("ShowZamuStep", {known});
    RunUntil([&] { return title->View().AvatarCreate()->IsActive(); });
    RunFrames(2);
    EXPECT_EQ(title->View().AvatarCreate()->StartButton().Enabled(), isSeen) << name;
  }
}

TEST_F(MainTest, ARegistrationThatNobodyAnswersEnds) {
  StartUIPresenter* const title = ShowTitle();
  const auto known = std::make_shared<UserTobuCheckData>();
  known->Name = "Mio";
  title->Call("ShowZamuStep", {known});
  title->View().AvatarCreate()->StartButton().OnTappedHandler({});
  RunUntil([&] { return !Client->Sent.empty() && Client->Sent.back()->CommandName() == "user.start"; });
  EXPECT_EQ(Asked<UserStartCommand>()->Payload.Name, "Mio");
  Root->Told.clear();
  Refuse<UserStartCommand>("cluster.timeout");
  EXPECT_FALSE(title->View().AvatarCreate()->StartButton().Enabled()) << "a second touch would be a second player";
  EXPECT_TRUE(Tells("CommonUI.ShowReloadView(False)")) << Root->Told;

  const auto player = std::make_shared<UserTobuCheckData>();
  player->Code = "me";
  player->IsTutorial = true;
  const auto resumes = [&] { return title->Call("ResumeUserStart", {player}).Or(false); };
  EXPECT_TRUE(resumes()) << "the server has this player";
  EXPECT_TRUE(Root->IsNew()) << "who hasn't seen the first film";
  RunUntil([&] { return HasAsked("area.enter"); });
  EXPECT_EQ(Asked<AreaEnterCommand>()->Payload.Code, "grandpaforest");
  EXPECT_FALSE(resumes()) << "once";
}

}  // namespace Halvo
