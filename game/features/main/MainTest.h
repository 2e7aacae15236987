#pragma once
// Fixture for tests of the root presenter: the real start of the game with a mock client and a test server.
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
  bool IsClosed = false;
  int Reconnects = 0;

  void Initialize() override {}
  void Open(std::vector<std::string> urls, std::string) override { Urls = std::move(urls); }
  void Open() override { ++Reconnects; }
  void Close() override { IsClosed = true; }
  bool IsDisconnected() const override { return IsClosed; }
  uint32_t Send(const CommandRef& command) override {
    Sent.push_back(command);
    return command->Req = command->IsWaitResponse() ? uint32_t(Sent.size()) : 0;
  }
  void SendHeartbeat() override {}
  void StartHeartbeatTimer() override {}
  void StopHeartbeatTimer() override {}
};

/// Records calls to other scenes as "CommonUI.ShowErrorToast(...)" and opened ones as "+Area".
struct RecordingRoot final : MainPresenter {
  std::string Calls;
  std::map<std::string, CallValue> Answers;

  void PipeScene(PipeCommand command, bool) override {
    std::string with;
    for (auto& argument : command.Args) with += (with.empty() ? "" : ",") + argument.Text();
    Calls += Name(command) + "(" + with + ") ";
  }
  CallValue ReciprocateScene(const PipeCommand& command) override { return Answers[Name(command)]; }
  void OpenScene(const ProjectScene& scene, bool) override { Calls += "+" + scene.ToString() + " "; }
  static std::string Name(const PipeCommand& command) {
    return command.SceneName + "." + std::string(std::string_view(command.MethodName));
  }
  void Describe(auto& field) { MainPresenter::Describe(field); }
};

/// Mock of the phone's account service.
struct FakeAccount final : PlatformService {
  std::string Refusal, Methods;
  bool IsPurged = false, IsSilent = false;
  bool IsRefusalPurged = false;  // whether purging the token ends the refusal
  AsyncResult<std::string> Call(std::string method, std::string) override {
    const AsyncResult<std::string> answer;
    Methods += method + " ";
    IsPurged |= method == "purgeUserToken";
    if (method == "purgeUserToken" && IsRefusalPurged) Refusal.clear();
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
    kinds.Add<RecordingRoot>("RecordingRoot");
    kinds.Add<FakeClient>("FakeClient");
    UseDevice({.Root = Folder, .Memory = 6000, .Space = 20000});
    UserSettings::NotificationSetting = nullptr;
    Put("version", R"({"apiVersion":"1","forceUpdate":false,"host":")" + host + "\"}");
    SetUser("tessel");
    PutBundles("furniture", {});
    Put("content/content.yr", List({}));
    Files::Write(Folder + "/layouts/Root.xml", R"(<scene name="Root">
      <node id="main"><Vesk mainPresenter="#main"/><RecordingRoot/></node>
      <node id="client"><FakeClient/></node>
      <node id="view"><MainView canvases="#base" camera="#eye" systemCanvas="#base"/></node>
      <node id="eye"><Camera halfHeight="640"/></node>
      <canvas id="base"><YRCanvas/><node id="cover"><BaseUIComponent/></node></canvas>
    </scene>)");
  }

  void UseDevice(const DeviceSettings& settings) {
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
    StartGame();
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("StartUI"); });
    const auto isThere = [] { return World::FindComponent<StartUIPresenter>() && World::FindComponent<TitleView>(); };
    for (int i = 0; i < 2000 && !isThere(); ++i) {  // loading the large pictures takes longer while other tests run
      RunFrames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(isThere());
    return World::FindComponent<StartUIPresenter>();
  }

  /// Creates an avatar and sends the registration.
  void RegisterAvatar(StartUIPresenter& title) {
    const auto known = std::make_shared<UserTobuCheckData>();
    known->Name = "Mio";
    title.Call("ShowZamuStep", {known});
    title.View().AvatarCreate()->StartButton().OnTappedHandler({});
    RunUntil([&] { return HasSent("user.start"); });
  }

  /// Starts the game and waits for this call.
  void StartGame(const std::string& until = "+InformationUI ") {
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Root"); });
    RunUntilCall(until);
    Client = World::FindComponent<FakeClient>();
  }
  void RunUntilCall(const std::string& what) {
    RunUntil([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));  // the client reports a timeout after 333 frames
      return (Root = World::FindComponent<RecordingRoot>()) && HasCall(what);
    });
  }
  /// Opens the connection as a touch at the title does.
  void Connect() {
    StartGame("StartUI.StartDownLoad(False)");
    Root->OpenClient();
  }
  void EnterGarden() {
    Connect();
    const auto self = std::make_shared<AvatarData>();
    self->Code = "me";
    Root->Model.SetUserAvatarData(self, false);
    Root->Answers["Area.GetAreaId"] = std::string("land-me");
    Root->EnterAfterLogin("me");
  }
  bool HasCall(const std::string& what) const { return Root->Calls.find(what) != std::string::npos; }

  /// Returns the latest command of this type.
  template <class T> std::shared_ptr<ServerRequest<T>> LastSent() const {
    for (auto command = Client->Sent.rbegin(); command != Client->Sent.rend(); ++command) {
      if (auto asked = std::dynamic_pointer_cast<ServerRequest<T>>(*command)) return asked;
    }
    ADD_FAILURE() << T::CommandName << " was not sent";
    return nullptr;
  }
  bool HasSent(std::string_view name) const {
    return std::ranges::any_of(Client->Sent, [&](auto& sent) { return sent->CommandName() == name; });
  }
  template <class T> void Reply(const std::string& json) {
    const auto asked = LastSent<T>();
    Client->OnSocketCallbackMessage(asked, asked->ReadReply(*Json::Parse(json)));
  }
  template <class T> void Refuse(const std::string& key) {
    Client->OnReceiveError(LastSent<T>(), {.Key = key, .IsTemporary = true});
  }
  void Push(const std::string& name, const std::string& json) {
    Root->Calls.clear();
    Client->OnSocketPushMessage(name, Json::Parse(json));
  }

  const std::shared_ptr<FakeAccount> Account = std::make_shared<FakeAccount>();
  RecordingRoot* Root = nullptr;
  FakeClient* Client = nullptr;
};

}  // namespace Halvo
