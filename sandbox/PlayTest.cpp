// Client and server together, as on a player's machine.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/net/Trust.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/VeskClock.h"
#include "game/platform/LocalAccount.h"
#include "game/platform/QNBase.h"
#include "game/protocol/ApiClient.h"
#include "game/protocol/VeskClient.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"
#include "sandbox/DataLock.h"
#include "sandbox/FullDisk.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A server that runs on a thread of its own.
class RunningHost {
 public:
  explicit RunningHost(const std::string& folder, const std::string& stage = {})
      : _host({.Data = folder, .Content = folder, .Settings = folder + "/client.json", .Faults = true, .Stage = stage}),
        _thread([this] { _host.Run(); }) {}
  ~RunningHost() {
    _host.Stop();
    _thread.join();
  }

 private:
  Sandbox::Host _host;
  std::thread _thread;
};

class Play : public testing::Test {
 protected:
  const std::string folder = std::filesystem::temp_directory_path() / ("play" + std::to_string(getpid()));
  std::optional<RunningHost> host;
  VeskClient* client = nullptr;
  Owner owner;
  std::vector<std::string> news;
  std::string deviceId = "this device, and no other", token;

  void SetUp() override {
    Files::MakeFolder(folder);
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = folder + "/device"}));
    UserSettings::UserCode.clear();
    StartHost();
    client = &Node::Create("client").Add<VeskClient>();
    client->OnSocketOpen.Subscribe(owner, [&] { news.push_back("open"); });
    client->OnSocketClose.Subscribe(
        owner, [&](int code, const std::string&) { news.push_back("closed " + std::to_string(code)); });
    client->OnSocketLost.Subscribe(owner, [&] { news.push_back("lost"); });
    client->OnSocketError.Subscribe(owner,
                                    [&](const VeskClientException& error) { news.push_back("failed " + error.Key); });
    client->OnSocketPushMessage.Subscribe(
        owner, [&](const std::string& name, const JsonRef&) { news.push_back("push " + name); });
    client->OnSocketCallbackMessage.Subscribe(
        owner, [](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { command->OnExecute(reply); });
    client->OnReceiveError.Subscribe(owner, [&](const CommandRef& command, const VeskClientException& error) {
      news.push_back(std::string(command ? command->CommandName() : "-") + " " + error.Key);
    });
  }
  void TearDown() override {
    client->Host().DestroyNow();
    host.reset();
    std::filesystem::remove_all(folder);
  }

  void StartHost(const std::string& stage = {}) {
    host.reset();
    host.emplace(folder, stage);
    Settings::Load(folder + "/client.json");
    Trust::SetExtraCertificates(Settings::Text("trustedCertificate"));
    ApiClient::Instance().Client.emplace(URLConfiguration::APIUrl());
  }

  void WaitFor(const std::function<bool()>& ready) {
    for (int i = 0; i < 10'000 && !ready(); ++i) {
      World::Step(0.002);  // the client's timeouts pass as quickly as for players
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(ready());
  }
  void WaitForNews(size_t count) {
    WaitFor([&] { return news.size() >= count; });
  }

  /// Returns the server's answer, or its error as "status code detail".
  std::variant<ApiClient::Json, std::string> Ask(Task<ApiClient::Json> question) {
    std::optional<std::variant<ApiClient::Json, std::string>> answer;
    const auto flow = [&]() -> Task<> {
      try {
        answer = co_await question;
      } catch (const WebApiException& e) {
        answer = std::to_string(e.StatusCode) + " " + e.Code + " " + e.what();
      }
    };
    Start(owner, flow);
    WaitFor([&] { return answer.has_value(); });
    return *answer;
  }
  std::string Refusal(Task<ApiClient::Json> question) { return std::get<std::string>(Ask(std::move(question))); }

  template <class T> std::shared_ptr<typename T::ReplyData> Ask(T command) {
    std::shared_ptr<typename T::ReplyData> answer;
    const auto before = std::ptrdiff_t(news.size());
    const auto isPush = [](const std::string& name) { return name.starts_with("push "); };
    client->Send(Request(std::move(command), [&](auto& reply) { answer = reply; }));
    WaitFor([&] { return answer || !std::all_of(news.begin() + before, news.end(), isPush); });
    return answer;
  }

  void Post(const std::string& path, const std::string& body, std::string* answer = nullptr) {
    bool done = false;
    const auto flow = [&]() -> Task<> {
      const Bytes text = co_await ApiClient::Instance().Client->Post(path, body);
      if (answer) *answer = text;
      done = true;
    };
    Start(owner, flow);
    WaitFor([&] { return done; });
  }

  void LogIn() {
    if (token.empty()) {
      std::string answer;
      Post("/account/createUserToken", ToJson(OrderedMap<std::string>{{"deviceId", deviceId}}), &answer);
      token = (*Json::Parse(answer))["user"]["token"].Text();
    }
    auto& api = ApiClient::Instance();
    const auto version = std::get<0>(Ask(api.Get(ApiType::Version)));
    UserSettings::ApiVersion = version["apiVersion"].As<std::string>();
    UserSettings::Host = version["host"].As<std::string>();
    api.Client->ChangeHost(UserSettings::Host);
    const auto user = std::get<0>(Ask(api.Post(ApiType::UserCheck, ApiClient::Json::Map{{"userToken", token}})));
    UserSettings::UserCode = user["code"].As<std::string>();
    UserSettings::UserStatus = user["status"].As<std::string>();
    UserSettings::SessionID = user["sid"].As<std::string>();

    news.clear();
    client->Open(URLConfiguration::ServerUrl(), URLConfiguration::ServerOrigin());
    WaitForNews(1);
    ASSERT_THAT(news, ElementsAre("open"));
    ASSERT_TRUE(Ask(UserLoginCommand::Current(token, "device")));
  }

  static UserStartCommand NewPlayer(std::string name) {
    return {.Name = std::move(name),
            .Body = {std::make_shared<ColorData>(), std::make_shared<PositionData>(), std::make_shared<PartData>()}};
  }
};

TEST_F(Play, ANewPlayerIsSavedAndCanLogInAgain) {
  LogIn();
  EXPECT_EQ(UserSettings::UserStatus, "new");
  EXPECT_TRUE(Ask(UserTobuCheckCommand())->IsNew);
  EXPECT_FALSE(Ask(UserSettingGetCommand()));
  EXPECT_FALSE(Ask(NewPlayer("abcdefghijk")));
  EXPECT_THAT(news, ElementsAre("open", "user.setting.get area.lostUser", "user.start user.rangeInvalid"));
  // Names without visible characters, or that change the writing direction.
  for (const char* name : {"   ", "　", "\u200B", "\u202Eabc", "\u0301\u0302", "\u2800"}) {
    EXPECT_FALSE(Ask(NewPlayer(name))) << name;
  }
  const auto started = Ask(NewPlayer("花子"));
  ASSERT_TRUE(started);
  EXPECT_FALSE(Ask(NewPlayer("花子")));

  EXPECT_TRUE(Ask(UserSettingSaveCommand{.Land = 2})->Success);
  EXPECT_FALSE(Ask(UserSettingSaveCommand{.Land = 3}));
  EXPECT_TRUE(Ask(UserSettingMessageSaveCommand{.Setting = {{.Announce = true}}})->Success);
  EXPECT_TRUE(Ask(UserSettingMessageSaveStatusCommand{.Type = "stamina", .Status = true})->Success);
  EXPECT_TRUE(Ask(UserBirthUpdateCommand{.Date = "1999-1-31"})->Success);
  EXPECT_FALSE(Ask(UserBirthUpdateCommand{.Date = "1999-2-31"}));
  EXPECT_TRUE(Ask(UserTutorialEndCommand())->Success);

  StartHost();
  LogIn();
  EXPECT_EQ(UserSettings::UserCode, started->Code);
  const auto me = Ask(UserTobuCheckCommand());
  EXPECT_EQ(me->Name, "花子");
  EXPECT_FALSE(me->IsNew || me->IsTutorial || me->IsGod());
  EXPECT_EQ(Ask(UserSettingGetCommand())->Land, Audience::Nobody);
  const auto messages = Ask(UserSettingMessageGetCommand())->Allow;
  EXPECT_TRUE(messages->Announce && messages->Stamina && !messages->EventStart);
  EXPECT_EQ(Ask(UserStaminaCheckCommand())->Stamina->Value, 30);
  EXPECT_EQ(Ask(UserInformationGetCommand())->BirthDate, 917'740'800'000);
}

TEST_F(Play, LinkingTheOlderServiceImportsBelongings) {
  LogIn();
  ASSERT_TRUE(Ask(NewPlayer("花子")));
  bool isDone = false;
  const auto connect = [&]() -> Task<> {
    TobuKit::HttpRequest page("GET", "https://" + URLConfiguration::APIUrl() + "/zamu/success");
    page.SetHeader("X-Session-ID", UserSettings::SessionID);
    co_await TobuKit::HttpClient().Send(std::move(page));
    isDone = true;
  };
  Start(owner, connect);
  WaitFor([&] { return isDone; });
  LogIn();
  EXPECT_EQ(UserSettings::UserStatus, "zamu");
  EXPECT_THAT(news, Contains("push pcmigrate.complete"));
  LogIn();
  EXPECT_THAT(news, testing::Not(Contains("push pcmigrate.complete"))) << "once";
}

TEST_F(Play, AGardenCanMoveToAnotherDevice) {
  using QNB::QNBase;
  const auto hold = [&](const std::string& phone) {
    const auto device = std::make_shared<LocalDevice>(DeviceSettings{.Root = folder + "/" + phone});
    device->Connect(Device::Service::Account, std::make_shared<LocalAccount>(folder + "/" + phone + "/account.json"));
    Device::Use(device);
  };
  // Returns the result, or the key of the error.
  const auto ask = [&](Task<std::string> question) {
    std::optional<std::string> answer;
    const auto flow = [&]() -> Task<> {
      try {
        answer = co_await question;
      } catch (const QNB::BridgeException& e) {
        answer = e.Error.message;
      }
    };
    Start(owner, flow);
    WaitFor([&] { return answer.has_value(); });
    return *answer;
  };
  const auto check = []() -> Task<std::string> {
    co_await QNBase::CheckUserToken();
    co_return "good";
  };
  const auto offer = [](std::string id, std::string password) -> Task<std::string> {
    co_await QNBase::CreateAccountMigration(id, password);
    co_return "offered";
  };

  hold("old");
  token = ask(QNBase::CreateUserToken());
  LogIn();
  const std::string player = Ask(NewPlayer("花子"))->Code;
  const std::string id = ask(QNBase::GetUserIdHash());
  EXPECT_EQ(ask(offer("somebody", "かぶかぶ")), "api.invalidParameter");
  EXPECT_EQ(ask(offer(id, "かぶかぶ")), "offered");
  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(folder + "/old/account.json").permissions(),
            perms::owner_read | perms::owner_write);

  hold("new");
  const std::string blockingFolder = folder + "/new/account.json.part~";  // makes writing fail, as on a full disk
  Files::MakeFolder(blockingFolder);
  EXPECT_EQ(ask(QNBase::CreateUserToken()), "ストレージに書き込めません");
  Files::Remove(blockingFolder);
  EXPECT_EQ(ask(QNBase::ApplyAccountMigration("somebody", "かぶかぶ")), "migration.notFound");
  EXPECT_EQ(ask(QNBase::ApplyAccountMigration(id, "だいこん")), "migration.verificationFailed");
  news.clear();
  Files::MakeFolder(blockingFolder);
  token = ask(QNBase::ApplyAccountMigration(id, "かぶかぶ"));
  EXPECT_EQ(QNBase::UserToken(), token) << "the migration succeeds even if the token can't be saved";
  Files::Remove(blockingFolder);
  token = ask(QNBase::ApplyAccountMigration(id, "かぶかぶ"));
  EXPECT_EQ(QNBase::UserToken(), token) << "the reply may have been lost";
  WaitForNews(1);
  EXPECT_THAT(news, ElementsAre("closed 1000")) << "the old device is disconnected";
  LogIn();
  EXPECT_EQ(UserSettings::UserCode, player);

  hold("old");
  EXPECT_EQ(ask(check()), "user.notFound");
}

TEST_F(Play, OtherClientsDontStartAtTheStageOfThisServer) {
  StartHost("all");
  token.clear();
  LogIn();  // the client names no stage, as in a game that isn't started by ./run
  EXPECT_EQ(UserSettings::UserCode, "");
}

TEST_F(Play, ASecondServerWaitsForTheFirst) {
  Sandbox::Options options{.Data = folder}, next{.Data = folder, .Settings = folder + "/next.json", .Stage = "all"};
  Files::MakeFolder(folder + "/port/in its place");
  std::optional<Sandbox::DataLock> first(std::in_place, options);
  first->WritePort("1234");
  std::thread waiting([&] { const Sandbox::DataLock second(next); });
  WaitFor([&] { return Files::Exists(next.Settings); });
  const JsonRef settings = Json::Parse(*Files::Read(next.Settings));
  EXPECT_EQ((*settings)["apiHost"].Text(), "127.0.0.1:1234");
  EXPECT_EQ((*settings)["firstStage"].Text(), "all") << "the second server keeps its own stage";
  first.reset();
  waiting.join();
  EXPECT_EQ(next.Port, 1234);
}

TEST_F(Play, ThePlayerSurvivesEachDamagedFile) {
  namespace fs = std::filesystem;
  using Damage = std::function<void(const std::string&)>;
  const auto overwrite = [](size_t from, auto byte) {
    return [=](const std::string& file) {
      std::string bytes = *Files::Read(file);
      for (size_t i = bytes.size() * from / 4; i < bytes.size() * (4 - from) / 4; ++i) bytes[i] = byte(i);
      Files::Write(file, bytes);
    };
  };
  const std::vector<std::pair<const char*, Damage>> damages{
      {"cut", [](auto& file) { fs::resize_file(file, *Files::Size(file) * 99 / 100); }},
      {"empty", [](auto& file) { fs::resize_file(file, 0); }},
      {"random", overwrite(0, [](size_t i) { return char(i * i * 31 >> 3); })},
      {"zeros in the middle", overwrite(1, [](size_t) { return '\0'; })},
      {"unreadable", [](auto& file) { fs::permissions(file, fs::perms::none); }},
      {"a folder", [](auto& file) {
         Files::Remove(file);
         Files::MakeFolder(file + "/in its place");
       }}};
  LogIn();
  const std::string code = Ask(NewPlayer("花子"))->Code;
  for (const std::string file : {"/sandbox.db", "/identity.json"}) {
    for (auto& [what, damage] : damages) {
      SCOPED_TRACE(file + " is " + what);
      host.reset();
      damage(folder + file);
      StartHost();
      LogIn();
      EXPECT_EQ(UserSettings::UserCode, code);
      EXPECT_TRUE(Ask(AreaEnterCommand{.Code = "land-" + code}));
    }
  }
}

TEST_F(Play, AFullDiskIsReportedAtLogin) {
  LogIn();
  const Sandbox::FullDisk disk;
  const auto question = ApiClient::Json::Map{{"userToken", token}};
  EXPECT_EQ(Refusal(ApiClient::Instance().Post(ApiType::UserCheck, question)),
            "500 server.diskFull " + ErrorMessages::getMessage("server.diskFull"));
}

TEST_F(Play, PlayersCanLogInDespiteDamagedRecords) {
  LogIn();
  const auto started = Ask(NewPlayer("花子"));
  ASSERT_TRUE(started);
  Post("/world", R"({"give": "coin", "count": 777})");
  const int32_t coins = Ask(UserInformationGetCommand())->Coin->Balance;
  const std::string own = token;
  for (const std::string kind : {"land", "player", "account"}) {
    SCOPED_TRACE(kind);
    host.reset();
    {
      auto database = TobuKit::Sqlite3::Sqlite3Database::Open(folder + "/sandbox.db");
      database.Prepare("UPDATE records SET data = '[5]' WHERE kind = '" + kind + "'").Step();
    }
    StartHost();
    token = kind == "account" ? "" : own;  // an empty token makes the client request a new one
    LogIn();
    const auto me = Ask(UserTobuCheckCommand());
    ASSERT_TRUE(me);
    const std::string code = me->IsNew ? Ask(NewPlayer("花子"))->Code : me->Code;
    EXPECT_TRUE(Ask(AreaEnterCommand{.Code = "land-" + code}));
    if (kind == "account") continue;  // without this record the device can't be matched to its player
    EXPECT_EQ(code, started->Code);
    EXPECT_EQ(Ask(UserInformationGetCommand())->Coin->Balance, coins);
  }
}

TEST_F(Play, VisitsFollowTheOwnersSettings) {
  LogIn();
  const std::string first = Ask(NewPlayer("花子"))->Code;
  const auto own = Ask(AreaEnterCommand{.Code = "land-" + first});
  EXPECT_EQ(own->Area->UserCode, first);
  EXPECT_EQ(own->Owner->Name, "花子");
  EXPECT_EQ(own->Users.size(), 1u);
  EXPECT_EQ(own->Point->Stamina->Value, 30);
  ASSERT_TRUE(own->Area->Portal && own->Area->Position);
  EXPECT_TRUE(Ask(UserSettingSaveCommand{.Land = 2})->Success);

  token.clear();
  deviceId = "another device, with another id";
  LogIn();
  EXPECT_FALSE(Ask(AreaEnterCommand{.Code = "land-" + first}));
  EXPECT_TRUE(Ask(NewPlayer("👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧👍🏽🇯🇵🍅")))
      << "six signs";
  EXPECT_FALSE(Ask(AreaEnterCommand{.Code = "land-" + first}));
  EXPECT_FALSE(Ask(AreaEnterCommand{.Code = "land-nobody"}));
  EXPECT_THAT(news,
              ElementsAre("open", "area.enter area.lostUser", "area.enter area.privateOnly", "area.enter area.noArea"));
}

TEST_F(Play, HeartbeatsSetTheClock) {
  VeskClock::Adjust(0);
  LogIn();
  const auto distance = [] { return std::abs((VeskClock::UtcNow() - Time::UtcNow()) / std::chrono::seconds(1)); };
  WaitFor([&] { return distance() < 5; });
  client->Close();
  WaitForNews(2);
  EXPECT_THAT(news, ElementsAre("open", "closed 1000"));
  EXPECT_TRUE(client->IsDisconnected());
}

TEST_F(Play, AFrozenServerIsDetected) {
  LogIn();
  Post("/faults", R"({"command":"user.heartbeat","drop":true})");
  news.clear();
  for (int i = 0; i < 5 && news.empty(); ++i) World::Step(10);  // lets up to 50 seconds pass
  EXPECT_THAT(news, Contains("lost")) << "the client reports the lost connection at once";
  WaitFor([&] { return news.back() == "open"; });
}

TEST_F(Play, MalformedFramesAreSkipped) {
  LogIn();
  for (auto [name, size] : {std::pair("\xff", 1), {"", 1}, {"user.start", 9 << 20}}) {
    client->Send(std::make_shared<NamedCommand>(name, NamedCommand::Arguments{{"x", std::string(size, 'x')}}));
  }
  WaitForNews(4);
  EXPECT_TRUE(Ask(UserHeartbeatCommand()));
  EXPECT_THAT(news, ElementsAre("open", "push error", "push error", "push error"));
}

TEST_F(Play, ASecondLoginDisconnectsTheFirst) {
  LogIn();
  VeskClient& other = Node::Create("other").Add<VeskClient>();
  other.OnSocketOpen.Subscribe(owner, [&] { other.Send(Request(UserLoginCommand::Current(token, "device"))); });
  other.Open(URLConfiguration::ServerUrl(), URLConfiguration::ServerOrigin());
  WaitForNews(2);
  EXPECT_THAT(news, ElementsAre("open", "closed 1000"));
  EXPECT_FALSE(other.IsDisconnected());
  other.Host().DestroyNow();
}

TEST_F(Play, WrongCredentialsAreRefused) {
  LogIn();
  const auto current = UserLoginCommand::Current(token, "device");
  for (auto field : {&UserLoginCommand::UserToken, &UserLoginCommand::SessionID, &UserLoginCommand::Code}) {
    auto wrong = current;
    wrong.*field = "guessed";
    EXPECT_FALSE(Ask(wrong));
    EXPECT_EQ(news.back(), "user.login user.mismatch");
  }
  auto& api = ApiClient::Instance();
  EXPECT_EQ(Refusal(api.Post(ApiType::UserCheck, ApiClient::Json::Map{{"userToken", "guessed"}})),
            "401 user.notFound invalid user token");
  Settings::Set("apiPassword", "guessed");
  EXPECT_EQ(Refusal(api.Get(ApiType::Version)), "401 unauthorized wrong client credentials");
}

TEST_F(Play, InjectedFaultsReachTheClient) {
  LogIn();
  news.clear();
  Post("/faults", R"({"command":"user.tobu.check","refuse":"user.accountStopped","delay":0.01})");
  EXPECT_FALSE(Ask(UserTobuCheckCommand()));
  Post("/faults", R"({"push":"server.stop","data":{}})");
  WaitForNews(2);
  EXPECT_THAT(news, ElementsAre("user.tobu.check user.accountStopped", "push server.stop"));

  for (auto [body, what] : {std::pair("no JSON", "object"), {R"({"comand":"user.start"})", "comand"}}) {
    WebRequest bad("POST", "https://" + Settings::Text("apiHost") + "/faults");
    bad.Body(body);
    const auto reply = bad.Send();
    WaitFor([&] { return reply.Ready(); });
    EXPECT_EQ(reply.Result().Status, 400);
    EXPECT_THAT(reply.Result().Body, testing::HasSubstr(what));
  }

  // The client reconnects after the connection is cut. Then the server ends.
  news.clear();
  Post("/faults", R"({"command":"user.setting.get","drop":true})");
  client->Send(Request(UserSettingGetCommand(), [] {}));
  Post("/faults", R"({"cut":true,"clear":true})");
  WaitForNews(3);
  EXPECT_THAT(news, ElementsAre("lost", "user.setting.get disconnected", "open"));
  Post("/faults", R"({"command":"user.start","cut":true,"drop":true,"once":true})");
  news.clear();
  client->Send(Request(NewPlayer("太郎"), [] {}));
  WaitForNews(3);
  EXPECT_THAT(news, ElementsAre("lost", "user.start disconnected", "open"));
  EXPECT_TRUE(Ask(UserLoginCommand::Current(token, "device")));
  EXPECT_TRUE(Ask(UserTobuCheckCommand())->IsNew) << "the first command was lost, so the player is still new";
  EXPECT_TRUE(Ask(NewPlayer("太郎"))) << "the fault applies only to the first command";
  auto& api = ApiClient::Instance();
  for (auto [fault, refusal] :
       {std::pair("html", "404  unknown error has occurred"), {"503", "503 server.maintenance server.maintenance"}}) {
    Post("/faults", std::string(R"({"web":")") + fault + "\"}");
    EXPECT_EQ(Refusal(api.Get(ApiType::Version)), refusal);
  }
  Post("/faults", R"({"clear":true})");
  news.clear();
  Post("/world", R"({"event":"maintenance","minutes":5})");
  WaitForNews(1);
  news.clear();
  LogIn();
  EXPECT_THAT(news, Contains("push maintenance.update")) << "also sent to players who log in later";
  news.clear();
  Post("/world", R"({"event":"maintenance","minutes":0.001})");
  WaitForNews(2);
  EXPECT_THAT(news, ElementsAre("push maintenance.update", "push server.stop"));
  EXPECT_EQ(Refusal(api.Get(ApiType::Version)), "503 server.maintenance server.maintenance");
  news = {"open"};
  Post("/faults", R"({"web":"update"})");
  EXPECT_TRUE(std::get<0>(Ask(api.Get(ApiType::Version)))["forceUpdate"].As<bool>());
  host.reset();
  WaitForNews(3);
  EXPECT_THAT(news, ElementsAre("open", "lost", "failed Abnormal"));
  EXPECT_TRUE(client->IsDisconnected());
}

TEST_F(Play, OnlyContentFilesAreServed) {
  Files::Write(folder + "/content/price.json", "[]");
  Files::Write(folder + "/secret", "x");
  for (auto [path, status] : {std::pair("content/price.json", 200),
                              {"content/%2e%2e/secret", 404},
                              {"blog", 200},
                              {"news/news_1", 200},
                              {"news/nothing", 401},
                              {"content", 401},
                              {"content/", 404},
                              {"identity.json", 401}}) {
    WebRequest request("GET", "https://" + Settings::Text("contentHost") + "/" + path);
    const auto reply = request.Send();
    WaitFor([&] { return reply.Ready(); });
    EXPECT_EQ(reply.Result().Status, status) << path;
  }
}

}  // namespace
