#include "game/demo/Visit.h"

#include <filesystem>
#include <random>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "game/protocol/ApiClient.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/PlayerStatus.h"

namespace Demo {
namespace {

constexpr double PATIENCE = 10, REST = 5;  // seconds
constexpr const char *COMING_AGAIN = "サーバーに つなぎなおしているよ", *SENT_AWAY = "ほかの たんまつで あそんでいるよ";

/// Who knows it can log in as this player, so only the player may read it.
std::string DeviceId() {
  const std::string file = Device::Now().PathOf(Device::Folder::Private) + "/device-id";
  if (const auto known = Files::Read(file)) return *known;
  std::string id;
  std::random_device dice;
  for (int i = 0; i < 4; ++i) id += Format::X(dice(), 8);
  Files::Write(file, id);
  std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  return id;
}

}  // namespace

void Visit::OnStart() {
  if (Settings::Text("trustedCertificate").empty()) return;  // nobody has started a server
  _client = Host().Add<VeskClient>();
  _client->OnSocketCallbackMessage.Subscribe(
      *this, [](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { command->OnExecute(reply); });
  _client->OnReceiveError.Subscribe(*this, [](const CommandRef& command, const VeskClientException& error) {
    if (command) command->OnErrorCallback(error);
  });
  _client->OnSocketClose.Subscribe(*this, [this](int code, const std::string&) { _sentAway = code == 1000; });
  Start(*this, KeepComing());
}

template <class T> Task<std::shared_ptr<typename T::ReplyData>> Visit::Ask(T command) {
  const Load<std::shared_ptr<typename T::ReplyData>> answer;
  const auto refused = [answer](const VeskClientException& error) {
    answer.TryFail(std::make_exception_ptr(std::runtime_error(ErrorMessages::getMessage(error.Key))));
  };
  _client->Send(Request(std::move(command), answer, refused));
  co_return co_await Within(PATIENCE, answer);
}

Task<> Visit::KeepComing() {
  for (;;) {
    const auto came = co_await Try(Come());
    if (came.Error) {
      Halvo::Log::Exception(came.Error, this);
      Lost(COMING_AGAIN);
      co_await Seconds(REST, Clock::Real);
      continue;
    }
    Arrived(*came.Value);
    const auto gone = [this] { return _client->IsDisconnected(); };
    co_await Until(gone);
    Lost(_sentAway ? SENT_AWAY : COMING_AGAIN);
    if (_sentAway) co_return Halvo::Log::Error("another device plays with this account");
  }
}

Task<Visit::Player> Visit::Come() {
  _sentAway = false;
  auto& api = ApiClient::Instance();
  api.Client.emplace(URLConfiguration::APIUrl());
  const std::string device = DeviceId();
  const std::string question = ToJson(OrderedMap<std::string>{{"deviceId", device}});
  const JsonRef account = Json::Parse(co_await Within(PATIENCE, api.Client->Post("/account/device", question)));
  const std::string token(account ? (*account)["userToken"].Text() : "");

  const auto version = co_await Within(PATIENCE, api.Get(ApiType::Version));
  UserSettings::ApiVersion = version["apiVersion"].As<std::string>();
  UserSettings::Host = version["host"].As<std::string>();
  api.Client->ChangeHost(UserSettings::Host);
  ApiClient::Json who = ApiClient::Json::Map{{"userToken", token}};
  const auto user = co_await Within(PATIENCE, api.Post(ApiType::UserCheck, who));
  UserSettings::UserCode = user["code"].As<std::string>();
  UserSettings::UserStatus = user["status"].As<std::string>();
  UserSettings::SessionID = user["sid"].As<std::string>();

  const Load<> opened;
  Slot listening;
  listening = _client->OnSocketOpen.Subscribe(*this, opened);
  _client->Open(URLConfiguration::ServerUrl(), URLConfiguration::ServerOrigin());
  co_await Within(PATIENCE, opened);
  co_await Ask(UserLoginCommand::Current(token, "demo"));  // the true id is a secret, and logs tell this one
  auto me = co_await Ask(UserTobuCheckCommand());
  if (me->IsNew) {
    UserStartCommand start;
    start.Name = "ひなた";
    start.Body = {std::make_shared<ColorData>(), std::make_shared<PositionData>(), std::make_shared<PartData>()};
    me = co_await Ask(std::move(start));
  }
  const auto wealth = co_await Ask(UserInformationGetCommand());
  co_return Player{me->Name, wealth->Coin ? int64_t(wealth->Coin->Balance) : 0};
}

}  // namespace Demo
