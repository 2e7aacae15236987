// Tests of sending commands, of receiving answers and pushes, and of what the log shows of them.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/Strings.h"
#include "engine/device/LocalDevice.h"
#include "engine/net/Trust.h"
#include "game/core/services/Settings.h"
#include "game/protocol/ApiClient.h"
#include "game/protocol/BindingCommand.h"
#include "game/protocol/CommandTest.h"
#include "game/protocol/Frame.h"
#include "game/protocol/PipeCommandList.h"
#include "game/protocol/VeskClientMock.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/UserSetting.h"
#include "tools/testserver/TestServer.h"

using namespace Halvo;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

struct Numbered : Command<"area.save"> {
  static constexpr bool ALWAYS_NUMBERED = true;
};
struct Slow : Command<"user.slow"> {
  static constexpr int TIMEOUT_SECONDS = 40;
};
struct Purchase : Command<"user.slow"> {
  static constexpr bool ONCE = true;
};

TEST(Commands, SendTheirArgumentsInOrder) {
  UserSettings::FcmRegistrationToken.clear();
  UserSettings::IsEnoughMemory = false;
  const auto colour = std::make_shared<ColorData>();
  colour->Hair = 3;
  for (auto& [args, expected] : std::vector<std::pair<std::string, std::string>>{
           {Args(UserStaminaCheckCommand()), "{}"},
           {Args(UserTobuCheckCommand()), R"({"systemRequirementsFlag":false})"},
           {Args(UserBirthUpdateCommand()), R"({"date":null})"},
           {Args(UserAdvertisingCommand{.Aaid = "a"}), R"({"idfa":"","aaid":"a"})"},
           {Args(UserLoginCommand{.UA = "Android", .Code = "c"}),
            R"({"ua":"Android","apiVersion":null,"userToken":null,"code":"c","sid":null,"registrationToken":null,)"
            R"("deviceId":null,"appId":null,"appVersion":null})"},
           {Args(UserStartCommand{.Name = "n", .Body = {.Color = colour}}),
            R"({"name":"n","body":{"color":{"beard":-1,"cheek":-1,"eye":-1,"eyebrow":-1,"eyeshadow":-1,"hair":3,)"
            R"("lip":-1,"skin":-1},"position":null,"part":null},"thumbnailL":null,"thumbnailR":null})"},
           {Args(UserSettingMessageSaveCommand()), R"({"registrationToken":null})"},
           {Args(UserSettingMessageSaveStatusCommand{.Type = "eventStart", .Status = false}),
            R"({"registrationToken":null,"type":"eventStart","status":false})"},
           {Args(UserSaveMessageSettingCommand{.Setting = {.Stamina = true, .Friend = false}}),
            R"({"registrationToken":null,"setting":{"stamina":true,"friend":false}})"},
           {NamedCommand("area.updateStamina", {{"type", "water"}}).Args(), R"({"type":"water"})"},
       }) {
    EXPECT_EQ(args, expected);
  }

  const auto save = Request(UserSettingMessageSaveCommand{.Setting = {{.Announce = true}}});
  EXPECT_THAT(save->Args(), HasSubstr(R"("registrationToken":null,"setting":{"announce":true,)"));
  UserSettings::FcmRegistrationToken = "fresh";
  save->Req = 7;
  EXPECT_THAT(save->Args(), HasSubstr(R"({"registrationToken":"fresh","setting":{)"));
  EXPECT_THAT(save->Args(), HasSubstr(R"(},"_req":7})"));
  save->SetArgs({{"a", 1}});
  EXPECT_EQ(save->Args(), R"({"a":1,"_req":7})");
  EXPECT_EQ(Args(Numbered()), R"({"_req":0})");
  UserSettings::IsEnoughMemory = true;
}

TEST(Commands, ImagesHaveTheirFormatsPrefix) {
  const Base64Image picture{std::string(100, 'p') + "!"};
  const std::string text = ToJson(picture), plain = Base64::Encode(picture.Png);
  EXPECT_EQ(plain.back(), '=');
  EXPECT_EQ(text.size(), plain.size() - 1 + 5 + 2);
  EXPECT_EQ(FromJson<Base64Image>(text).Png, picture.Png);
  std::string forged = text;
  forged[forged.size() - 2] ^= 1;
  EXPECT_THROW(FromJson<Base64Image>(forged), JsonError);
  EXPECT_THROW(ToJson(Base64Image{"tiny"}), JsonError);
}

TEST(Commands, OnlyRequestsExpectAResponse) {
  const auto silent = Request(UserStaminaCheckCommand());
  silent->SetEnableLoader(true);
  EXPECT_FALSE(silent->EnableLoader() || silent->IsWaitResponse());
  int stamina = 0;
  const auto request = Request(UserStaminaCheckCommand(), [&](auto& reply) { stamina = reply->Stamina->Value; });
  request->SetEnableLoader(true);
  EXPECT_TRUE(request->EnableLoader());
  request->OnExecute(request->ReadReply(*Json::Parse(R"({"stamina":{"value":12},"quest.add":[{"questId":"q"}]})")));
  EXPECT_EQ(stamina, 12);
}

TEST(PushCommands, AreParsedIntoRecords) {
  const auto row = PipeCommandList::Of<MaintenanceUpdateData>({{ProjectScene::CommonUI(), "ShowMaintenance"}});
  const auto data = std::dynamic_pointer_cast<MaintenanceUpdateData>(row.ReadResponse(*Json::Parse(R"({"_id":"m"})")));
  EXPECT_EQ(data->Id, "m");
}

TEST(LoggedCopy, OmitsSecretsAndImages) {
  const std::string picture(300, 'A');
  for (auto& [frame, expected] : std::vector<std::pair<std::string, std::string>>{
           {R"({"userToken":"a\"b","sid" : "s","registrationToken":null,"x":"sid"})",
            R"({"userToken":"***","sid" : "***","registrationToken":null,"x":"sid"})"},
           {R"({"image":")" + picture + R"(","_req":12})",
            R"({"image":"base64は読めないので省略",<color=#cccccc>"_req":12</color>})"},
           {R"({"a":{"sid":4,"image":"small"}})", R"({"a":{"sid":"***","image":"small"}})"},
           {R"({"sid":"cut)", R"({"sid":"***")"},
           {R"({"user":{"token":"t"},"authCode":"a b","code":"c"})",
            R"({"user":{"token":"***"},"authCode":"***","code":"c"})"},
           {R"({"sid":)", R"({"sid":)"},
           {"\"", "\""},
           {"", ""},
       }) {
    EXPECT_EQ(RedactForLog(frame, true), expected);
  }
  EXPECT_EQ(RedactForLog(R"(_:{"_req":12,"sid":"s"})"), R"(_:{"_req":12,"sid":"***"})");
}

struct Session {
  std::string Sid;
  void Describe(auto& field) { FIELDS(field, Sid); }
};

TEST(ApiClient, IdentifiesTheClient) {
  std::vector<TestRequest> received;
  const TestServer server([&](const TestRequest& request) {
    received.push_back(request);
    return request.Method == "GET" ? TestReply{204} : TestReply{.Body = R"({"sid":"s"})"};
  });
  Trust::SetExtraCertificates(server.Certificate());
  Settings::Set("apiUser", "qz");
  Settings::Set("apiPassword", "hwtk");
  const std::string folder = std::filesystem::temp_directory_path() / ("api" + std::to_string(getpid()));
  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = folder}));
  auto& api = ApiClient::Instance();
  api.Client.emplace("localhost:" + std::to_string(server.Port()));
  api.Client->AppVersion = "1.0 (beta)";

  Owner owner;
  bool done = false;
  const auto flow = [&]() -> Task<> {
    auto version = api.Get(ApiType::Version, {"a b", "", "c"}, {{"q", "x&y"}}, {{"DeviceName", "d"}});
    const auto nothing = co_await version;
    EXPECT_FALSE(nothing.HasValue());
    const UserTokenUpdateCommand question{.UserToken = "t"};
    const auto answer = co_await api.Post<Session>(ApiType::UserCheck, question);
    EXPECT_EQ(answer.Sid, "s");
    done = true;
  };
  Start(owner, flow);
  for (int i = 0; i < 10'000 && !done; ++i) {
    World::Step(1.0 / 30);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_EQ(received.size(), 2u);
  EXPECT_EQ(received[0].Path, "/version/a%20b/c?q=x%26y");
  EXPECT_EQ(received[1].Path + received[1].Body, R"(/user/check{"userToken":"t"})");
  for (auto [name, value] : {std::pair("Content-Type", "application/json"),
                             {"X-App-Version", "1.0 [beta]"},
                             {"X-Platform", "Android"},
                             {"Authorization", "Basic cXo6aHd0aw=="},
                             {"X-Device-Name", "d"}}) {
    EXPECT_EQ(received[0].Header(name), value);
  }
  std::filesystem::remove_all(folder);
}

// ---- the client without a server

class ClientTest : public testing::Test {
 protected:
  VeskClientMock& client = Node::Create("client").Add<VeskClientMock>();
  Owner subscriber;
  std::vector<std::string> news;

  void SetUp() override {
    client.Initialize();
    client.OnReceiveError.Subscribe(subscriber, [&](const CommandRef& command, const VeskClientException& error) {
      news.push_back(std::string(command ? command->CommandName() : "-") + " " + error.Key +
                     (error.IsTemporary ? "?" : "!"));
    });
    client.OnSocketPushMessage.Subscribe(subscriber, [&](const std::string& name, const JsonRef& value) {
      news.push_back("push " + name + (value ? "" : " null"));
    });
    client.OnSocketCallbackMessage.Subscribe(
        subscriber,
        [&](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { command->OnExecute(reply); });
  }
  void TearDown() override { client.Host().DestroyNow(); }
};

TEST_F(ClientTest, DispatchesMessages) {
  for (auto& [frame, expected] : std::vector<std::pair<std::string, std::string>>{
           {"", ""},
           {"no colon", ""},
           {"area.user.talk:{\"text\":\"a:b\"}", "push area.user.talk"},
           {"server.stop:", "push server.stop null"},
           {"_:{}", "push _"},
           {"_:{\"_req\":99}", ""},
           {"error:{\"name\":\"point.noStamina\"}", "push error"},
           {"error:{\"name\":\"maintenance.zamu\",\"_req\":2}", "- maintenance.zamu!"},
           {"user.disconnect:{}", ""},
       }) {
    news.clear();
    client.Receive(frame);
    EXPECT_EQ(news, expected.empty() ? std::vector<std::string>() : std::vector{expected}) << frame;
  }
}

TEST_F(ClientTest, ReportsErrorsToTheRequest) {
  client.AddMock({"user", {{"stamina.check", [](const Json&) { return ""; }}}});
  for (auto& [refusal, key] : std::vector<std::pair<std::string, std::string>>{
           {R"("name":"point.noStamina","code":1)", "point.noStamina"},
           {R"("code":500)", "500"},
           {R"("code":null)", "サーバーエラー"},
       }) {
    news.clear();
    const auto command = Request(UserStaminaCheckCommand(), [](auto&) {});
    client.Send(command);
    const std::string frame = "error:{\"_req\":" + std::to_string(command->Req) + "," + refusal + "}";
    client.Receive(frame);
    client.Receive(frame);  // the second answer is ignored
    EXPECT_THAT(news, ElementsAre("user.stamina.check " + key + "?"));
  }
  news.clear();
  const auto command = Request(UserStaminaCheckCommand(), [](auto&) {});
  client.Send(command);
  client.Receive("_:{\"_req\": " + std::to_string(command->Req) + ",\"name\":\"\xff\"}");
  EXPECT_THAT(news, ElementsAre("user.stamina.check サーバーエラー?"));
}

TEST_F(ClientTest, RequestsFailWithoutAConnection) {
  EXPECT_FALSE(client.IsDisconnected());
  EXPECT_EQ(client.VeskClient::Send(Request(UserStaminaCheckCommand())), 0u);
  EXPECT_THAT(news, ElementsAre()) << "the error is reported later, when the sender is ready for it";
  World::Step(0.03);
  client.Open({}, "https://game/");
  client.VeskClient::Open();
  EXPECT_THAT(news, ElementsAre("user.stamina.check disconnected!", "- disconnected!"));
}

TEST_F(ClientTest, CompletesEachCommandExactlyOnce) {
  client.AddMock(
      {"user", {{"stamina.check", [](const Json&) { return ""; }}, {"slow", [](const Json&) { return ""; }}}});
  std::string events;
  const auto send = [&]<class T>(T command) {
    const auto request = Request(
        std::move(command), [&] { events += "answer "; },
        [&](const VeskClientException& error) { events += error.Key + " "; });
    client.Send(request);
    return request;
  };
  client.OnReceiveError.Subscribe(subscriber, [](const CommandRef& command, const VeskClientException& error) {
    if (command) command->Fail(error);
  });
  client.OnAnswerAfterTimeout.Subscribe(subscriber, [&] { events += "done after all "; });
  client.OnAnswerOverdue.Subscribe(
      subscriber, [&](const CommandRef& command) { events += std::string(command->CommandName()) + "? "; });
  const auto wait = [&](int seconds) {
    for (int i = 0; i < seconds * 4; ++i) World::Step(0.25);
    return std::exchange(events, {});
  };
  uint32_t late = send(UserStaminaCheckCommand())->Req;
  EXPECT_EQ(wait(1), "");
  EXPECT_EQ(wait(2), "user.stamina.check? ");
  World::Step(600);  // the device was asleep
  EXPECT_EQ(wait(10), "");
  EXPECT_EQ(wait(3), "cluster.timeout ");
  client.Receive("_:{\"_req\":" + std::to_string(late) + "}");
  EXPECT_EQ(wait(1), "done after all ");
  client.Receive("_:{\"_req\":" + std::to_string(late) + "}");
  EXPECT_EQ(wait(1), "");

  EXPECT_FALSE(ShutdownBlocker::Any());
  send(Slow());
  EXPECT_TRUE(ShutdownBlocker::Any());
  EXPECT_EQ(wait(35), "user.slow? ");
  client.Open({"wss://127.0.0.1:1/"}, "https://game/");  // commands of the previous connection fail
  EXPECT_EQ(wait(1), "disconnected ");

  send(Purchase());
  EXPECT_EQ(wait(20), "user.slow? disconnected ") << "the client reconnects, since the server could still execute it";

  late = send(UserStaminaCheckCommand())->Req;
  client.Receive("_:{\"_req\":" + std::to_string(late) + "}");
  EXPECT_EQ(wait(20), "answer ");
  send(UserStaminaCheckCommand());
  client.Initialize();  // discards the command
  EXPECT_EQ(wait(1), "lost ");
}

TEST_F(ClientTest, MocksReplaceTheServer) {
  client.AddMock({"user", {{"stamina.check", [](const Json& args) {
                              return "_:{\"stamina\":{\"value\":" + std::to_string(args["_req"].Integer()) + "}}";
                            }}}});
  int value = 0;
  client.Send(Request(UserStaminaCheckCommand(), [&](auto& reply) { value = reply->Stamina->Value; }));
  EXPECT_EQ(value, 2);  // the first request number
  client.Send(std::make_shared<NamedCommand>("nobody.answers"));
}

}  // namespace
