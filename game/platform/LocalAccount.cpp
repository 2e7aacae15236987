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
constexpr double ACCOUNT_PATIENCE = 10;  // seconds

/// Returns an error in the format of the account service.
std::exception_ptr Failure(std::string domain, int64_t code, std::string message) {
  const Any error(Any::Map{{"domain", std::move(domain)}, {"code", code}, {"message", std::move(message)}});
  return std::make_exception_ptr(DeviceError(error.ToString()));
}

/// Returns the player's message for a failed write, and logs the details.
std::string Reason(const std::exception& e) {
  Engine::Log::Error(e.what());
  const auto* const file = dynamic_cast<const FileError*>(&e);
  return file && file->DiskFull ? "ストレージの空き容量が不足しています" : "ストレージに書き込めません";
}

/// Sends a request to the local server and sets `answer` to its reply or the error.
Task<> Forward(std::string path, std::string body, AsyncResult<std::string> answer,
               Callback<void(const std::string&)> hear) {
  try {
    const HttpsClient client(URLConfiguration::APIUrl());
    const std::string said = co_await WithTimeout(ACCOUNT_PATIENCE, client.Post(std::move(path), std::move(body)));
    if (hear) hear(said);
    answer(said);
  } catch (const WebApiException& e) {
    answer.TryFail(Failure("QNBErrorDomain", e.StatusCode, e.Code));
  } catch (const TimeoutError&) {
    answer.TryFail(Failure("NSURLErrorDomain", -1001, "timeout"));
  } catch (const CancelledError&) {
    throw;
  } catch (const std::exception& e) {
    answer.TryFail(Failure("NSURLErrorDomain", -1004, e.what()));
  }
}

}  // namespace

LocalAccount::LocalAccount(std::string file) : _file(std::move(file)), _second(_file + ".copy") {
  const auto first = Read(_file), second = Read(_second);
  const auto isKnown = [](auto& known) { return known && !known->DeviceId.empty(); };
  if (isKnown(first)) _known = *first;
  else if (isKnown(second)) _known = *second;
  else if (!first || !second) IS_LOST.Set(true);
  const bool isTwice = isKnown(first) && isKnown(second) && first->UserToken == second->UserToken;
  if (!isTwice && !_known.DeviceId.empty()) CatchAndLog([&] { Keep(); });
}

std::optional<LocalAccount::Known> LocalAccount::Read(const std::string& file) {
  try {
    const auto text = Files::ReadOrThrow(file);
    if (!text) return Known();
    auto known = FromJson<Known>(*text);
    if (!known.DeviceId.empty()) return known;
    throw JsonError("it says nothing");
  } catch (const std::exception& e) {
    Engine::Log::Error("what this device is known by was damaged, and lies in " + file + ".damaged: " + e.what());
    CatchAndLog([&] {
      Files::Remove(file + ".damaged");
      Files::Move(file, file + ".damaged");
    });
    return std::nullopt;
  }
}

void LocalAccount::Keep() {
  using std::filesystem::perms;
  if (_known.DeviceId.empty()) return;
  for (const std::string& file : {_file, _second}) {
    Files::Write(file, ToJson(_known), true);
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write);
  }
}

AsyncResult<std::string> LocalAccount::Call(std::string method, std::string arguments) {
  const AsyncResult<std::string> answer;
  if (method == "getDeviceId") answer(_known.DeviceId);
  else if (method == "getUserToken") answer(_known.UserToken);
  else if (method == "getDeviceConnectKey") answer("");  // linking several devices isn't simulated
  else if (method == "init") answer("");
  else if (method == "purgeUserToken") _known.UserToken.clear(), CatchAndLog([&] { Keep(); }), answer("");
  else Start(*this, Ask(std::move(method), std::move(arguments), answer));
  return answer;
}

Task<> LocalAccount::Ask(std::string method, std::string arguments, AsyncResult<std::string> answer) {
  if (_known.DeviceId.empty()) {  // long and random, because whoever knows the id can play as this player
    std::random_device dice;
    for (int i = 0; i < 8; ++i) _known.DeviceId += Format::X(dice(), 8);
    try {
      Keep();
    } catch (const std::exception& e) {
      _known.DeviceId.clear();
      answer.TryFail(Failure("NSCocoaErrorDomain", 640, Reason(e)));
      co_return;
    }
    LogAlways("local device: accounts are those of the local server, which knows this device by " + _file);
  }
  Any question(Any::Map{{"deviceId", _known.DeviceId}, {"userToken", _known.UserToken}});
  question.Set("arguments", Any::Deserialize(std::move(arguments)));
  question.Set("firstStage", Settings::Text("firstStage"));
  co_await Forward("/account/" + method, question.ToString(), answer, [this](const std::string& said) {
    const Any told = Any::Deserialize(said);
    if (!told.ContainsKey("user") || !told["user"].ContainsKey("token")) return;
    const auto token = told["user"]["token"].As<std::string>();
    _known.UserToken = token;
    CatchAndLog([&] { Keep(); });  // if this fails, the next start requests a new token with the device's id
  });
}

bool LocalSignIn::Available() const { return !Settings::Text("signInAccount").empty(); }

AsyncResult<std::string> LocalSignIn::Call(std::string, std::string) {
  if (!Available()) return PlatformService::Call("authenticate");
  const AsyncResult<std::string> answer;
  const Any question(Any::Map{{"account", Settings::Text("signInAccount")}});
  Start(*this, Forward("/account/signIn", question.ToString(), answer, nullptr));
  return answer;
}

}  // namespace Halvo
