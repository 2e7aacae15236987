#include "game/platform/LocalAccount.h"

#include <filesystem>
#include <random>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/LogAlways.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "game/protocol/HttpsClient.h"

namespace Halvo {
namespace {

using Any = TobuKit::Serialization::Json;
constexpr double ACCOUNT_TIMEOUT = 10;  // seconds

/// Returns an error in the format of the account service.
std::exception_ptr MakeError(std::string domain, int64_t code, std::string message) {
  const Any error(Any::Map{{"domain", std::move(domain)}, {"code", code}, {"message", std::move(message)}});
  return std::make_exception_ptr(DeviceError(error.ToString()));
}

/// Returns the player's message for a failed write, and logs the details.
std::string PlayerMessage(const std::exception& e) {
  Engine::Log::Error(e.what());
  const auto* const file = dynamic_cast<const FileError*>(&e);
  return file && file->DiskFull ? "ストレージの空き容量が不足しています" : "ストレージに書き込めません";
}

/// Sends a request to the local server and sets `answer` to its reply or the error.
Task<> Forward(std::string path, std::string body, AsyncResult<std::string> answer,
               Callback<void(const std::string&)> onReply) {
  try {
    const HttpsClient client(URLConfiguration::APIUrl());
    const std::string reply = co_await WithTimeout(ACCOUNT_TIMEOUT, client.Post(std::move(path), std::move(body)));
    if (onReply) onReply(reply);
    answer(reply);
  } catch (const WebApiException& e) {
    answer.TryFail(MakeError("QNBErrorDomain", e.StatusCode, e.Code));
  } catch (const TimeoutError&) {
    answer.TryFail(MakeError("NSURLErrorDomain", -1001, "timeout"));
  } catch (const CancelledError&) {
    throw;
  } catch (const std::exception& e) {
    answer.TryFail(MakeError("NSURLErrorDomain", -1004, e.what()));
  }
}

}  // namespace

LocalAccount::LocalAccount(std::string file) : _file(std::move(file)), _copy(_file + ".copy") {
  const auto first = Read(_file), second = Read(_copy);
  const auto isKnown = [](auto& known) { return known && !known->DeviceId.empty(); };
  if (isKnown(first)) _identity = *first;
  else if (isKnown(second)) _identity = *second;
  else if (!first || !second) IS_LOST.Set(true);
  const bool isTwice = isKnown(first) && isKnown(second) && first->UserToken == second->UserToken;
  if (!isTwice && !_identity.DeviceId.empty()) CatchAndLog([&] { Save(); });
}

std::optional<LocalAccount::Identity> LocalAccount::Read(const std::string& file) {
  try {
    const auto text = Files::ReadOrThrow(file);
    if (!text) return Identity();
    auto known = FromJson<Identity>(*text);
    if (!known.DeviceId.empty()) return known;
    throw JsonError("it contains no device id");
  } catch (const std::exception& e) {
    Engine::Log::Error("the account file was damaged and will be renamed to " + file + ".damaged: " + e.what());
    CatchAndLog([&] {
      Files::Remove(file + ".damaged");
      Files::Move(file, file + ".damaged");
    });
    return std::nullopt;
  }
}

void LocalAccount::Save() {
  using std::filesystem::perms;
  if (_identity.DeviceId.empty()) return;
  for (const std::string& file : {_file, _copy}) {
    Files::Write(file, ToJson(_identity), true);
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write);
  }
}

AsyncResult<std::string> LocalAccount::Call(std::string method, std::string arguments) {
  const AsyncResult<std::string> answer;
  if (method == "getDeviceId") answer(_identity.DeviceId);
  else if (method == "getUserToken") answer(_identity.UserToken);
  else if (method == "getDeviceConnectKey") answer("");  // linking several devices isn't simulated
  else if (method == "init") answer("");
  else if (method == "purgeUserToken") _identity.UserToken.clear(), CatchAndLog([&] { Save(); }), answer("");
  else Start(*this, Ask(std::move(method), std::move(arguments), answer));
  return answer;
}

Task<> LocalAccount::Ask(std::string method, std::string arguments, AsyncResult<std::string> answer) {
  if (_identity.DeviceId.empty()) {  // long and random, because whoever knows the id can play as this player
    std::random_device random;
    for (int i = 0; i < 8; ++i) _identity.DeviceId += Format::X(random(), 8);
    try {
      Save();
    } catch (const std::exception& e) {
      _identity.DeviceId.clear();
      answer.TryFail(MakeError("NSCocoaErrorDomain", 640, PlayerMessage(e)));
      co_return;
    }
    LogAlways("local device: uses an account of the local server; the device id is in " + _file);
  }
  Any request(Any::Map{{"deviceId", _identity.DeviceId}, {"userToken", _identity.UserToken}});
  request.Set("arguments", Any::Deserialize(std::move(arguments)));
  request.Set("firstStage", Settings::Text("firstStage"));
  const bool isMove = method.starts_with("apply");
  co_await Forward("/account/" + method, request.ToString(), answer, [this, isMove](const std::string& reply) {
    const Any json = Any::Deserialize(reply);
    if (!json.ContainsKey("user") || !json["user"].ContainsKey("token")) return;
    const auto token = json["user"]["token"].As<std::string>();
    _identity.UserToken = token;
    if (isMove) IS_LOST.Set(false);
    CatchAndLog([&] { Save(); });  // if this fails, the next start requests a new token with the device's id
  });
}

bool LocalSignIn::Available() const { return !Settings::Text("signInAccount").empty(); }

AsyncResult<std::string> LocalSignIn::Call(std::string, std::string) {
  if (!Available()) return PlatformService::Call("authenticate");
  const AsyncResult<std::string> answer;
  const Any request(Any::Map{{"account", Settings::Text("signInAccount")}});
  Start(*this, Forward("/account/signIn", request.ToString(), answer, nullptr));
  return answer;
}

}  // namespace Halvo
