#include "game/platform/NativePlatformManager.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/device/Device.h"
#include "game/core/names/Constant.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/protocol/ApiClient.h"

namespace Halvo {
namespace {

constexpr double CONNECT_TIMEOUT = 10, LINK_TIMEOUT = 3, SIGN_IN_TIMEOUT = 60, RETRY_DELAY = 3;  // seconds
constexpr int MAX_TRIES = 3;
constexpr const char* NETWORK_ERROR_TEXT = "通信環境の良い場所で再度お試しください";

constexpr const char* PHOTO_PREFIX = "zovivuri-screenshot";
constexpr std::string_view LINK_STATES[]{"NONE", "SAME", "USER_DIFFER", "NOT_CONNECT", "FAILED", "TIME_OUT"};

AppLogger& GetLog() { return AppLogger::Instance(); }

/// Encodes the photo on another thread, since that takes longer than a frame.
AsyncResult<Bytes> EncodePng(const Texture& photo) {
  return Background([pixels = photo.Read()] { return pixels.ToPng(); });
}

using QNB::BridgeException;
using QNB::QNBase;

}  // namespace

void NativePlatformManager::Init(Execute execute, Callback<void(std::string)> showErrorToast) {
  _execute = std::move(execute);
  _showErrorToast = std::move(showErrorToast);
}

bool NativePlatformManager::IsUnreachable(const Error& error) {
  constexpr std::array NETWORK{-1009, -1005, -1004, -1003, -1001};
  return error.domain == "NSURLErrorDomain" && std::ranges::find(NETWORK, error.code) != NETWORK.end();
}

void NativePlatformManager::LogError(std::string_view function, const Error& error) {
  GetLog().Error("[NativePlatformManager]", function, " domain=", error.domain, " code=", std::to_string(error.code),
                 " msg:", error.message);
}

// ---- Identity of the player

Task<> NativePlatformManager::ExecuteStartUp() {
  if (!_init) co_await InitQNBase();
  co_await CheckUser();
}

Task<> NativePlatformManager::InitQNBase() {
  try {
    co_await QNBase::Init();
  } catch (const BridgeException& e) {
    LogError("InitQNBase", e.Error);
    if (IsUnreachable(e.Error)) throw TimeoutError();
    throw;
  }
  GetLog().Debug("[QNBase]Init success");
  LocalNotificationManager::Init();
  _init = true;
  _socialAccountLinkState = co_await GetSocialAccountLinkState();
  GetLog().Debug("[QNBase] _socialAccountLinkState = ", LINK_STATES[int(_socialAccountLinkState)]);
}

Task<> NativePlatformManager::CheckUser() {
  std::string token;
  try {
    token = (co_await QNB::Utility::InitUserToken()).UserToken;
  } catch (const BridgeException& e) {
    LogError("CheckUser", e.Error);
    if (IsUnreachable(e.Error)) throw TimeoutError();
    if (e.Error.domain == "QNBErrorDomain" && e.Error.message == "user.notFound") {
      LocalPreferences::CurrentStartUpStatus.Set(StartUpStatus::UserNotFoundError);
    }
    throw;
  }
  GetLog().Debug("[QNBase]InitUserToken success");
  auto& api = ApiClient::Instance();
  api.Client->ChangeHost(UserSettings::Host);
  try {
    const ApiClient::Json request = ApiClient::Json::Map{{"userToken", token}};
    const auto user = co_await WithTimeout(CONNECT_TIMEOUT, api.Post(ApiType::UserCheck, request));
    UserSettings::UserCode = user["code"].As<std::string>();
    UserSettings::UserStatus = user["status"].As<std::string>();
    UserSettings::SessionID = user["sid"].As<std::string>();
  } catch (const CancelledError&) {
    throw;
  } catch (const std::exception& e) {
    if (dynamic_cast<const TimeoutError*>(&e)) _showErrorToast(NETWORK_ERROR_TEXT);
    GetLog().Error("Failed PostUserCheck : ", e.what());
    throw;
  }
  GetLog().Debug("<color=yellow>[UserCode]:", UserSettings::UserCode, "</color>");
  GetLog().Debug("<color=yellow>[UserStatus]:", UserSettings::UserStatus, "</color>");
  AnalyticsManager::Instance().SetUserID();
}

Task<> NativePlatformManager::GetUserToken() {
  GetLog().Debug("[QNBase] GetUserToken");
  co_await QNB::Utility::InitUserToken();
  GetLog().Debug("[QNBase]InitUserToken success");
}

void NativePlatformManager::CheckUserToken(Callback<void()> complete, Callback<void(const Error&)> error) {
  Start(*this, [this, complete = std::move(complete), error = std::move(error)]() -> Task<> {
    const auto checked = co_await Try(QNBase::CheckUserToken());
    if (!checked.Error) co_return complete();
    try {
      std::rethrow_exception(checked.Error);
    } catch (const BridgeException& e) {
      // The token may still be valid. Requesting a new one would invalidate it, even if the reply gets lost.
      if (IsUnreachable(e.Error)) co_return error(e.Error);
    } catch (const std::exception&) {}
    co_await RenewUserToken(complete, error);
  });
}

AsyncResult<bool> NativePlatformManager::CheckUserToken() {
  const AsyncResult<bool> isSure;
  CheckUserToken([isSure] { isSure(true); }, [isSure] { isSure(false); });
  return isSure;
}

Task<> NativePlatformManager::RenewUserToken(Callback<void()> complete, Callback<void(const Error&)> error) {
  std::optional<Error> refused;
  std::string token;
  try {
    token = co_await QNBase::ResetUserToken();
  } catch (const BridgeException& e) {
    refused = e.Error;
  }
  const auto refuse = [error](const VeskClientException& why) { error({.domain = "server", .message = why.Key}); };
  if (refused) error(*refused);
  else _execute(Request(UserTokenUpdateCommand{.UserToken = token}, complete, refuse));
}

// ---- Account with the phone's manufacturer

Task<std::string> NativePlatformManager::AuthenticateSocialAccount() {
  GetLog().Debug("[QNBase] AuthenticateSocialAccount");
  co_await GetUserToken();
  const std::string answer =
      co_await WithTimeout(SIGN_IN_TIMEOUT, Device::Current().GetService(Device::Service::SignIn).Call("authenticate"));
  _successAuthAccountLink = true;
  co_return ApiClient::Json::Deserialize(answer)["authCode"].As<std::string>();
}

Task<Halvo::SocialAccountLinkState> NativePlatformManager::GetSocialAccountLinkState() {
  using enum Halvo::SocialAccountLinkState;
  GetLog().Debug("[QNBase] GetSocialAccountLinkState");
  std::string code;
  try {
    // Limited in time, because the start of the game waits for the result.
    code = co_await WithTimeout(CONNECT_TIMEOUT, AuthenticateSocialAccount());
  } catch (const std::exception& e) {
    GetLog().Debug("[QNBase] AuthenticateSocialAccount:", e.what());
    co_return FAILED;
  }
  const auto answer = [](const char* what, auto state) {
    GetLog().Debug("[QNBase] CheckMigration success ", what);
    return state;
  };
  try {
    co_await WithTimeout(LINK_TIMEOUT, QNBase::GooglePlay::CheckMigration(code));
    co_return answer("same", SAME);
  } catch (const TimeoutError&) {
    co_return TIME_OUT;
  } catch (const BridgeException& e) {
    GetLog().Debug("domain:", e.Error.domain, ", code:", e.Error.code, ", msg:", e.Error.message);
    if (e.Error.message == "migration.userDiffer") co_return answer("user_differ", USER_DIFFER);
    if (e.Error.message == "migration.notFound") co_return answer("not_found", NOT_CONNECT);
    LogError("[QNBase] CheckMigration fail", e.Error);
    co_return FAILED;
  }
}

Task<> NativePlatformManager::UpdateSocialAccountLinkState() {
  if (_successAuthAccountLink) _socialAccountLinkState = co_await GetSocialAccountLinkState();
}

bool NativePlatformManager::CheckAccountLinking() {
  using enum Halvo::SocialAccountLinkState;
  const auto state = _socialAccountLinkState;
  if (state == NONE || state == SAME || state == FAILED) return false;
  const int count = LocalPreferences::AccountLinkCheckedCount.Get();
  if (count >= Constant::ACCOUNT_LINK_CONFIRM_COUNT) return false;
  const DateTime now = Time::UtcNow();
  if (const auto last = LocalPreferences::AccountLinkLastChecked.Get()) {
    if (now - *last <= std::chrono::seconds(Constant::ACCOUNT_LINK_CONFIRM_INTERVAL)) return false;
  }
  LocalPreferences::AccountLinkCheckedCount.Set(count + 1);
  LocalPreferences::AccountLinkLastChecked.Set(now);
  return true;
}

bool NativePlatformManager::IsNetworkError(const Error& error) {
  constexpr std::array CODES{400, 401, 403, 404, 405, 408, 409, 500, 503};
  constexpr std::array<std::string_view, 11> OTHER_ERRORS{"api.notFound",
                                                          "api.invalidParameter",
                                                          "migration.duplicateToken",
                                                          "iabhelper.user.canceled",
                                                          "iabhelper.verification.failed",
                                                          "billing.setup.incomplete",
                                                          "billing.response.result.service.unavailable",
                                                          "billing.response.result.billing.unavailable",
                                                          "billing.response.result.user.canceled",
                                                          "billing.response.result.item.unavailable",
                                                          "billing.response.result.item.already.owned"};
  return std::ranges::find(CODES, error.code) != CODES.end() &&
         std::ranges::find(OTHER_ERRORS, error.message) == OTHER_ERRORS.end();
}

Task<> NativePlatformManager::CreateMigration(bool overwrite) {
  for (;;) {
    GetLog().Debug("[NativePlatformManager] CreateMigration");
    const std::string code = co_await AuthenticateSocialAccount();
    std::optional<BridgeException> refused;
    try {
      co_await QNBase::GooglePlay::CreateMigration(code, overwrite);
    } catch (const BridgeException& e) {
      refused = e;
    }
    if (!refused) break;
    LogError("[QNBase]_createMigration fail", refused->Error);
    if (!IsNetworkError(refused->Error) || _tryCount >= MAX_TRIES) throw *refused;
    ++_tryCount;
    co_await Seconds(RETRY_DELAY, Clock::Real);
  }
  GetLog().Debug("[QNBase]_createMigration success");
  _socialAccountLinkState = Halvo::SocialAccountLinkState::SAME;
}

Task<std::string> NativePlatformManager::ApplyMigration() {
  GetLog().Debug("[NativePlatformManager] ApplyMigration");
  _tryCount = 0;
  const std::string code = co_await AuthenticateSocialAccount();
  for (;;) {
    std::optional<BridgeException> refused;
    try {
      const std::string token = co_await QNBase::GooglePlay::ApplyMigration(code);
      GetLog().Debug("[QNBase]ApplyMigration success");
      _socialAccountLinkState = Halvo::SocialAccountLinkState::SAME;
      co_return token;
    } catch (const BridgeException& e) {
      refused = e;
    }
    LogError("[QNBase]ApplyMigration fail", refused->Error);
    if (!IsNetworkError(refused->Error) || _tryCount >= MAX_TRIES) throw *refused;
    ++_tryCount;
    co_await Seconds(RETRY_DELAY, Clock::Real);
  }
}

Task<> NativePlatformManager::RemoveMigration() {
  GetLog().Debug("[NativePlatformManager] RemoveMigration");
  const std::string code = co_await AuthenticateSocialAccount();
  try {
    co_await WithTimeout(LINK_TIMEOUT, QNBase::GooglePlay::RemoveMigration(code, true));
    GetLog().Debug("[QNBase] RemoveMigration success");
    _socialAccountLinkState = Halvo::SocialAccountLinkState::NOT_CONNECT;
  } catch (const TimeoutError&) {
    GetLog().Error("[QNBase] RemoveMigration time out");
  } catch (const BridgeException& e) {
    LogError("[QNBase] RemoveMigration fail", e.Error);
    throw;
  }
}

// ---- Moving a garden with an id and a password

/// Awaits a task and calls one of the two callbacks.
template <class T>
static Task<> CallBack(Task<T> task, Callback<void(T)> complete, Callback<void(const QNB::DTO::Error&)> error) {
  std::optional<QNB::DTO::Error> refused;
  std::optional<T> answer;
  try {
    answer = co_await task;
  } catch (const BridgeException& e) {
    refused = e.Error;
  }
  refused ? error(*refused) : complete(*answer);
}

static Task<bool> WithoutResult(Task<> task) {
  co_await task;
  co_return true;
}
static Task<bool> WithoutResult(Task<std::string> task) {
  co_await task;
  co_return true;
}

void NativePlatformManager::GetUserIdHash(Callback<void(std::string)> complete, Callback<void(const Error&)> error) {
  Start(*this, CallBack<std::string>(QNBase::GetUserIdHash(), std::move(complete), std::move(error)));
}
void NativePlatformManager::CreateAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                                                   Callback<void(const Error&)> error) {
  const auto report = [error = std::move(error)](const Error& why) {
    GetLog().Debug("#### CreateAccountMigration ### E :", why.message);
    error(why);
  };
  Start(*this, CallBack<bool>(WithoutResult(QNBase::CreateAccountMigration(std::move(id), std::move(password))),
                              std::move(complete), report));
}
void NativePlatformManager::ApplyAccountMigration(std::string id, std::string password, Callback<void(bool)> complete,
                                                  Callback<void(const Error&)> error) {
  const auto report = [error = std::move(error)](const Error& why) {
    LogError("ApplyAccountMigration", why);
    error(why);
  };
  Start(*this, CallBack<bool>(WithoutResult(QNBase::ApplyAccountMigration(std::move(id), std::move(password))),
                              std::move(complete), report));
}

// ---- Device

std::string NativePlatformManager::GetAppVersion() const {
  const std::string version = Device::Current().GetSystemInfo().AppVersion;
  GetLog().Debug(version == "unknown" ? "get version:failed" : "get version:passed");
  return version;
}

std::optional<int64_t> NativePlatformManager::GetDiscFreeSpaceMB() const {
  try {
    if (const auto bytes = Device::Current().FreeSpace()) return int64_t(*bytes >> 20);
    GetLog().Error("Failed GetDiscFreeSpaceMB: unknown");
  } catch (const std::exception& e) {
    GetLog().Error("Failed GetDiscFreeSpaceMB: ", e.what());
  }
  return std::nullopt;
}

void NativePlatformManager::RequestBirthUpdate(const std::string& year, const std::string& month,
                                               const std::string& day,
                                               Callback<void(std::shared_ptr<UserBirthUpdateData>)> callback) {
  const UserBirthUpdateCommand update{.Date = year + "-" + month + "-" + day};
  CheckUserToken([=, this] { _execute(Request(update, callback)); }, [=] { callback(nullptr); });
}

std::string NativePlatformManager::NameForPicture() {
  const Time::Parts t = Time::Split(Time::ToLocal(Time::UtcNow()));
  return PHOTO_PREFIX + Format::Padded(t.Year, 4) + Format::D2(t.Month) + Format::D2(t.Day) + "-" + Format::D2(t.Hour) +
         ":" + Format::D2(t.Minute) + ":" + Format::D2(t.Second) + ".png";
}

/// Returns whether the picture exists, and logs an error if not.
static bool CheckExists(const TextureRef& picture) {
  if (!picture) GetLog().Debug("画像保存失敗　画像が見つかりません");
  return picture != nullptr;
}

Task<bool> NativePlatformManager::Save(TextureRef picture) {
  if (!CheckExists(picture)) co_return false;
  const std::string name = NameForPicture();
  const Bytes png = co_await EncodePng(*picture);
  try {
    co_await Device::Current().SaveToAlbum(name, png);
    co_return true;
  } catch (const std::exception& e) {
    GetLog().Debug("画像保存失敗: ", e.what());
    co_return false;
  }
}

Task<bool> NativePlatformManager::Share(TextureRef picture, std::string userCode, std::string message) {
  if (!CheckExists(picture)) co_return false;
  if (message.empty()) {
    message = "【お庭コード:{0}】▶︎" + Settings::Text("shareLink") + "\n" + Settings::Text("shareHashtag");
  }
  message = Strings::Replace(message, "{0}", userCode);
  try {
    const std::string file = Device::Current().PathOf(Device::Folder::Cache) + "/" + NameForPicture();
    const Bytes png = co_await EncodePng(*picture);
    Files::Write(file, png);
    co_await Device::Current().Share(message, file);
    co_return true;
  } catch (const CancelledError&) {
    throw;
  } catch (const std::exception& e) {
    GetLog().Error("Failed Share: ", e.what());
    co_return false;
  }
}

}  // namespace Halvo
