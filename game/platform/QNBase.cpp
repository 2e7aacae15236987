#include "game/platform/QNBase.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/device/Device.h"

namespace QNB {

using DTO::Error;

// ---- Log entries

static std::string TextOf(const Error& error) {
  std::string text = "{code=" + std::to_string(error.code);
  if (!error.domain.empty()) text += ", domain=" + error.domain;
  if (!error.message.empty()) text += ", message=" + error.message;
  return text + "}";
}

DTO::Log DTO::Log::Step(std::string step, const Error* error) {
  Log log{std::move(step), {{"result", error ? "false" : "true"}}};
  if (error) log.extra["error"] = TextOf(*error);
  return log;
}
DTO::Log DTO::Log::Migration(std::string step, std::string type, const Error* error) {
  Log log = Step(std::move(step), error);
  log.extra["type"] = std::move(type);
  return log;
}
DTO::Log DTO::Log::UserToken(std::string step, const Error* error) {
  Log log = Step(std::move(step), error);
  log.extra["user_token"] = QNBase::UserToken().empty() ? "false" : "true";
  return log;
}

std::string DTO::Log::ToString() const {
  const auto now = Time::UtcNow();
  const LocalDateTime here = Time::ToLocal(now);
  const Time::Parts t = Time::Split(here);
  const int64_t offset =
      std::chrono::round<std::chrono::minutes>(here.time_since_epoch() - now.time_since_epoch()).count();
  const int64_t away = std::abs(offset);
  std::string text = "time=" + Format::Padded(t.Year, 4) + "-" + Format::D2(t.Month) + "-" + Format::D2(t.Day) + "T" +
                     Format::D2(t.Hour) + ":" + Format::D2(t.Minute) + ":" + Format::D2(t.Second) +
                     (offset < 0 ? "-" : "+") + Format::D2(away / 60) + ":" + Format::D2(away % 60) + ", step=" + step;
  for (const auto& [key, value] : extra) text += ", " + key + "=" + value;
  return text;
}

// ---- Calls to the service

constexpr double SERVICE_TIMEOUT = 15;  // seconds, so that a service that never answers doesn't block the game

static PlatformService& Service() { return Device::Current().GetService(Device::Service::Account); }

std::string QNBase::CallAtOnce(std::string method) {
  const AsyncResult<std::string> answer = Service().Call(std::move(method));
  if (!answer.Ready()) return {};
  try {
    return answer.Result();
  } catch (const std::exception&) {
    return {};  // the service is unavailable
  }
}

/// Parses an error, which is normally JSON. Any other text becomes its message.
static Error ReadError(const std::string& text) {
  const auto json = TobuKit::Serialization::Json::Deserialize(text);
  if (!json.ContainsKey("message")) return {.message = text};
  return {json["domain"].As<std::string>(), int32_t(json["code"].As<double>()), json["message"].As<std::string>()};
}

Task<QNBase::Json> QNBase::Request(std::string method, Json::List arguments, LogBuilder makeLog) {
  std::optional<Error> error;
  std::string answer;
  try {
    answer =
        co_await WithTimeout(SERVICE_TIMEOUT, Service().Call(std::move(method), Json(std::move(arguments)).ToString()));
  } catch (const CancelledError&) {
    throw;
  } catch (const TimeoutError&) {
    error = Error{"NSURLErrorDomain", -1001, "NSURLErrorTimedOut"};
  } catch (const std::exception& e) {
    error = ReadError(e.what());
  }
  if (makeLog) Engine::Log::Info("[QNB] " + makeLog(error ? &*error : nullptr).ToString());
  if (error) throw BridgeException(*error);
  co_return Json::Deserialize(answer);
}

/// Awaits a call and ignores its result.
static Task<> WithoutResult(Task<QNBase::Json> answer) { co_await answer; }
/// Returns the member `name` of the object `in`, or an empty text if there is none.
static Task<std::string> Field(Task<QNBase::Json> answer, std::string_view in, std::string_view name) {
  const QNBase::Json json = co_await answer;
  const QNBase::Json* const outer = json.TryGetValue(in);
  const QNBase::Json* const inner = outer ? outer->TryGetValue(name) : nullptr;
  co_return inner ? inner->As<std::string>() : std::string();
}

static auto Step(const char* step) {
  return [step](const Error* error) { return DTO::Log::Step(step, error); };
}
static auto TokenStep(const char* step) {
  return [step](const Error* error) { return DTO::Log::UserToken(step, error); };
}
static auto MigrationStep(const char* step, const char* type) {
  return [step, type](const Error* error) { return DTO::Log::Migration(step, type, error); };
}

Task<std::string> QNBase::RequestToken(std::string method, Json::List arguments, LogBuilder makeLog) {
  return Field(Request(std::move(method), std::move(arguments), std::move(makeLog)), "user", "token");
}

Task<> QNBase::Init() {
  const Json::List nothing;
  co_await Request("init", nothing, Step("init_end"));
  if (DeviceId().empty()) co_await RegisterDevice();
}
Task<> QNBase::RegisterDevice() { return WithoutResult(Request("registerDevice", {}, TokenStep("register_device"))); }

Task<std::string> QNBase::CreateUserToken(std::string frmId) {
  Json::List arguments = {std::move(frmId)};
  std::string token = co_await RequestToken("createUserToken", std::move(arguments), TokenStep("create_usertoken"));
  UpdateDevice();
  co_return token;
}
Task<> QNBase::CheckUserToken() {
  co_await Request("checkUserToken", {}, TokenStep("check_usertoken"));
  UpdateDevice();
}
Task<std::string> QNBase::ResetUserToken() {
  std::string token = co_await RequestToken("resetUserToken", {}, TokenStep("refresh_usertoken_end"));
  UpdateDevice();
  co_return token;
}
/// Sends information about the phone, without waiting for the result.
void QNBase::UpdateDevice() { Service().Call("updateDevice"); }
void QNBase::PurgeUserToken() { CallAtOnce("purgeUserToken"); }

Task<std::string> QNBase::GetUserIdHash() { return Field(Request("getUserId", {}, nullptr), "user", "uid"); }
Task<> QNBase::CreateAccountMigration(std::string id, std::string password) {
  return WithoutResult(Request("createAccountMigration", {std::move(id), std::move(password)},
                               MigrationStep("create_migration", "account")));
}
Task<std::string> QNBase::ApplyAccountMigration(std::string id, std::string password) {
  return RequestToken("applyAccountMigration", {std::move(id), std::move(password)},
                      MigrationStep("apply_migration", "account"));
}
Task<std::string> QNBase::CreateUserMigration() {
  return Field(Request("createUserMigration", {}, MigrationStep("create_migration", "token")), "migration", "token");
}
Task<std::string> QNBase::ApplyUserMigration(std::string migrationToken) {
  return RequestToken("applyUserMigration", {std::move(migrationToken)}, MigrationStep("apply_migration", "token"));
}

Task<> QNBase::GooglePlay::CreateMigration(std::string authCode, bool overwrite) {
  return WithoutResult(Request("createGooglePlayMigration", {std::move(authCode), overwrite},
                               MigrationStep("create_migration", "play_games")));
}
Task<std::string> QNBase::GooglePlay::ApplyMigration(std::string authCode) {
  return RequestToken("applyGooglePlayMigration", {std::move(authCode)},
                      MigrationStep("apply_migration", "play_games"));
}
Task<> QNBase::GooglePlay::CheckMigration(std::string authCode) {
  return WithoutResult(
      Request("checkGooglePlayMigration", {std::move(authCode)}, MigrationStep("check_migration", "play_games")));
}
Task<> QNBase::GooglePlay::RemoveMigration(std::string authCode, bool force) {
  return WithoutResult(Request("removeGooglePlayMigration", {std::move(authCode), force},
                               MigrationStep("remove_migration", "play_games")));
}
Task<std::string> QNBase::DeviceLink::SwitchToActive() {
  return RequestToken("switchDeviceConnect", {}, Step("switch_active"));
}

// ---- Getting a valid token

Task<Utility::Token> Utility::InitUserToken(std::string frmId) {
  if (!QNBase::UserToken().empty()) co_return co_await CheckAndResetUserToken();
  std::string token = co_await QNBase::CreateUserToken(std::move(frmId));
  co_return Token{true, std::move(token)};
}

Task<Utility::Token> Utility::CheckAndResetUserToken() {
  std::string refused;
  try {
    co_await QNBase::CheckUserToken();
    co_return Token{false, QNBase::UserToken()};
  } catch (const BridgeException& e) {
    refused = e.Error.message;
    const bool isLinked = refused == "user.notFound" && !QNBase::DeviceLink::MigrationKey().empty();
    if (refused != "api.expired" && !isLinked) throw;
  }
  std::string token;
  if (refused == "api.expired") token = co_await QNBase::ResetUserToken();
  else token = co_await QNBase::DeviceLink::SwitchToActive();
  co_return Token{true, std::move(token)};
}

Task<Utility::Token> Utility::RecreateUserToken(std::string frmId) {
  QNBase::PurgeUserToken();
  return InitUserToken(std::move(frmId));
}

}  // namespace QNB
