#include "game/features/main/StartUpChain.h"

#include "engine/device/Device.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/PlayerReason.h"
#include "game/core/services/URLConfiguration.h"
#include "game/core/services/UniversalLinksUtility.h"
#include "game/features/main/MainPresenter.h"
#include "game/framework/SharedCamera.h"
#include "game/platform/AttributionManager.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/ApiClient.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {
namespace {

constexpr const char* BAD_NETWORK = "通信環境の良い場所で再度お試しください";
constexpr const char* WRONG_CLOCK = "端末の日付と時刻が正しいか確認して、\n再度お試しください";
constexpr int64_t ENOUGH_STORAGE = 4096, ENOUGH_MEMORY = 3584;  // MB
constexpr const char* MOVED = "user.notFound";                  // error of the account service
constexpr const char* HAS_MOVED = "認証エラー:お庭は ほかの端末に うつりました";
constexpr const char *CLOSED = "server.maintenance", *DISK_FULL = "server.diskFull";
constexpr double MOVED_SECONDS = 2, VERSION_SECONDS = 10, MAINTENANCE_SECONDS = 60, RETRY_SECONDS = 3,
                 FIRST_TITLE_SECONDS = 2.2;

const char* MarkOf(bool isEnough) { return isEnough ? "○" : "×"; }
void LogLine(const std::string& line) { AppLogger::Instance().Debug(line); }

bool IsTimeout(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const TimeoutError&) {
    return true;
  } catch (...) {
    return false;
  }
}

bool IsClockWrong(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const TobuKit::HttpRequestException& e) {
    return e.Reply.HasCertificateDateError;
  } catch (...) {
    return false;
  }
}

}  // namespace

void StartUpChain::SetProgress(StartUpProgress progress) { LocalPreferences::CurrentStartUpProgress.Set(progress); }
void StartUpChain::SetStatus(StartUpStatus status) { LocalPreferences::CurrentStartUpStatus.Set(status); }

void StartUpChain::SetLoadingText(std::string text) {
  _root.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "SetLoadingText", std::move(text));
}
void StartUpChain::ShowErrorToast(std::string text) {
  _root.Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(text));
}
void StartUpChain::ShowTitle(std::string motion) {
  SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceTitle, false);
  _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowUIMotion", std::move(motion));
}

// ---- Device requirements

std::optional<int64_t> StartUpChain::CheckEnoughStorage() {
  const auto free = NativePlatformManager::Instance().GetDiscFreeSpaceMB();
  if (free && *free < ENOUGH_STORAGE) UserSettings::IsEnoughStorage = false;
  const std::string amount = free ? std::to_string(*free) + "MB" : "null";
  LogLine("[Free Storage] " + amount + " -> " + MarkOf(UserSettings::IsEnoughStorage));
  return free;
}

void StartUpChain::CheckSystemRequirements() {
  const int64_t memory = int64_t(Device::Current().GetSystemInfo().Memory >> 20);
  UserSettings::IsEnoughMemory = memory >= ENOUGH_MEMORY;
  LogLine("---- System Requirements ----");
  CheckEnoughStorage();
  LogLine("[System Memory] " + std::to_string(memory) + "MB -> " + MarkOf(UserSettings::IsEnoughMemory));
  LogLine("--------");
}

// ---- Start-up steps

void StartUpChain::GetVersion(bool autoLogin) {
  _chain.Cancel();
  _enteringArea.Cancel();
  _chain = Start(_root, Run(autoLogin));
}

void StartUpChain::EnterTitle() {
  _enteringArea.Cancel();
  _isAtTitle = true;
  _restartAutoLogin = false;
}

/// Runs all steps of the start. Stops at the first error, so that the loading screen doesn't stay open.
Task<> StartUpChain::Run(bool autoLogin) {
  const auto result = co_await Try(RunSteps(autoLogin));
  if (result) co_return;
  AppLogger::Instance().Exception(result.Error, &_root);
  SetStatus(StartUpStatus::OtherError);
  Stop();
}

Task<> StartUpChain::RunSteps(bool autoLogin) {
  const bool isOpen = co_await CheckVersion(autoLogin);
  if (!isOpen) co_return;
  const bool isKnown = co_await CheckUser();
  if (!isKnown) co_return;
  LogLine("[QNBase] Complete init.");
  Engine::Log::Breadcrumb("Init", {{"key", "MainPresenter.CompleteQNBaseInit"}});
  _root.SetCanvasSize();
  if (UICamera::Get()) UICamera::Get()->ClearColour.reset();  // from now on some scene always covers the whole screen
  if (autoLogin && !_isReplaced) co_return co_await Reload();
  const bool isUpToDate = co_await CheckResources();
  if (!isUpToDate) co_return;
  if (std::exchange(_isReplaced, false)) {
    Stop(false);
    _root.Pipe(ProjectScene::CommonUI(), "HideReloadView");
    ShowErrorToast(HAS_MOVED);
  }
  co_await ShowTitleOrDownload();
}

void StartUpChain::Stop(bool showsError) {
  if (showsError) {
    _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ErrorAppOpen");
    ShowTitle("error");
    if (_restartAutoLogin) _root.ShowReloadView();  // the button of this window retries
  }
  _root.HideReloadCover();
  _root.HideCountDowns();
  _restartAutoLogin = false;
}

static Task<ApiClient::Json> AskVersion() {
  ApiClient::Json facts = co_await WithTimeout(VERSION_SECONDS, ApiClient::Instance().Get(ApiType::Version));
  if (!facts.ContainsKey("host")) throw std::runtime_error("the answer names no game server");
  co_return facts;
}

Task<bool> StartUpChain::CheckVersion(bool autoLogin) {
  _retryTimer.Cancel();
  const auto& common = ProjectScene::CommonUI();
  _root.PipeWakeIfNotRunning(common, "StandbyAppAwakeLoading");
  _root.PipeWakeIfNotRunning(common, "StartLoadingAndTips", TipsType::AwakeApp, false);
  SetLoadingText("バージョン確認中・・・");
  SetProgress(StartUpProgress::GetVersion);
  if (autoLogin) _root.ShowReloadCover();
  _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowStart");
  _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ResetErrorAppOpen");

  ApiClient::Instance().Client->ChangeHost(URLConfiguration::APIUrl());
  auto version = co_await Try(AskVersion());
  _isMaintenance = !version && MessageOf(version.Error) == CLOSED;
  if (_isMaintenance) {
    _root.PipeWakeIfNotRunning(common, "HideLoading", false);
    SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceTitle, false);
    _root.PipeWakeIfNotRunning(common, "ShowMaintenance");
    Stop(false);
    // Polls, since most players keep the game open and so cause no OnPause().
    _retryTimer = After(
        _root, MAINTENANCE_SECONDS, [this] { GetVersion(false); }, Clock::Real);
    co_return false;
  }
  // The maintenance window is hidden even if the request has failed, because a touch at the title then retries.
  _root.PipeWakeIfNotRunning(common, "HideMaintenance");
  if (!version) {
    const bool isLate = IsTimeout(version.Error);
    if (const char* why = isLate ? BAD_NETWORK : IsClockWrong(version.Error) ? WRONG_CLOCK : nullptr) {
      ShowErrorToast(why);
      LogLine(why);
    }
    SetStatus(isLate ? StartUpStatus::NetworkError : StartUpStatus::OtherError);
    AppLogger::Instance().Error("Failed GetVersion : ", MessageOf(version.Error));
    Stop();
    if (autoLogin) _retryTimer = Start(_root, AwaitServer());
    co_return false;
  }

  const auto& facts = *version;
  UserSettings::ApiVersion = facts["apiVersion"].As<std::string>();
  UserSettings::Host = facts["host"].As<std::string>();
  LogLine("<color=yellow>[ApiVersion]:" + UserSettings::ApiVersion + "</color>");
  LogLine("<color=yellow>[Host]:" + UserSettings::Host + "</color>");
  LogLine("<color=yellow>[StatURL]:" + URLConfiguration::StatURL() + "</color>");
  if (!facts["forceUpdate"].As<bool>()) co_return true;
  Stop();
  _root.PipeWakeIfNotRunning(common, "ShowForceUpdate");
  co_return false;
}

/// Retries while the reload window is open; all other scenes are closed already.
Task<> StartUpChain::AwaitServer() {
  for (bool hasAnswered = false; !hasAnswered;) {
    co_await Seconds(RETRY_SECONDS, Clock::Real);
    const auto version = co_await Try(AskVersion());
    hasAnswered = version || MessageOf(version.Error) == CLOSED;
  }
  _root.Restart(true);
}

Task<bool> StartUpChain::HasGardenMoved() {
  const auto checked = co_await Try(WithTimeout(MOVED_SECONDS, QNB::QNBase::CheckUserToken()));
  co_return !checked && MessageOf(checked.Error) == MOVED;
}

Task<bool> StartUpChain::IsServerInMaintenance() {
  const auto version = co_await Try(AskVersion());
  co_return !version && MessageOf(version.Error) == CLOSED;
}

Task<bool> StartUpChain::CheckUser() {
  SetLoadingText("ユーザー情報確認中・・・");
  SetProgress(StartUpProgress::CheckUser);
  _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ResetErrorAppOpen");

  auto& platform = NativePlatformManager::Instance();
  auto checked = co_await Try(platform.ExecuteStartUp());
  if (!checked && MessageOf(checked.Error) != MOVED) {
    co_await Seconds(RETRY_SECONDS);
    checked = co_await Try(platform.ExecuteStartUp());
  }
  if (!checked && MessageOf(checked.Error) == MOVED) {
    QNB::QNBase::PurgeUserToken();
    _isReplaced = true;                                 // true until the player is informed, even if the start fails
    checked = co_await Try(platform.ExecuteStartUp());  // starts as a new player
  }
  if (checked) co_return true;

  const std::string why = MessageOf(checked.Error);
  if (IsTimeout(checked.Error)) {
    ShowErrorToast(BAD_NETWORK);
    LogLine("Failed ExecuteStartUp Error: " + why);
    SetStatus(StartUpStatus::NetworkError);
  } else {
    AppLogger::Instance().Error("Failed ExecuteStartUp (", why, ")");
    ShowErrorToast(why == MOVED ? HAS_MOVED : "認証エラー:" + ReasonForPlayers(why, "時間を置いて再度お試しください"));
    if (why == MOVED) EnterTitle();
    SetStatus(StartUpStatus::OtherError);
  }
  Stop();
  co_return false;
}

Task<bool> StartUpChain::CheckList(Task<> update, std::string name) {
  const auto updated = co_await Try(std::move(update));
  if (updated) co_return true;
  Log::Error(name, "更新エラー:", MessageOf(updated.Error));
  try {
    std::rethrow_exception(updated.Error);
  } catch (const ResourceUpdateException& e) {
    if (e.IsFatal()) {
      Stop();
      co_return false;
    }
  } catch (...) {}
  SetStatus(StartUpStatus::OtherError);
  co_return true;
}

Task<bool> StartUpChain::CheckResources() {
  auto& content = *_root.ContentLoader();
  SetLoadingText("アセット更新確認中・・・");
  SetProgress(StartUpProgress::CheckAssetListResource);
  const bool hasAssets = co_await CheckList(content.AssetListResourceCheck(), "アセット");
  if (!hasAssets) co_return false;
  SetLoadingText("コンテンツ更新確認中・・・");
  SetProgress(StartUpProgress::CheckContentListResource);
  const bool hasContent = co_await CheckList(content.ContentListResourceCheck(), "コンテンツ");
  co_return hasContent;
}

Task<> StartUpChain::ShowTitleOrDownload() {
  EnterTitle();
  SetLoadingText("更新確認中・・・");
  SetProgress(StartUpProgress::DownLoadInit);
  const bool isNew = UserSettings::UserStatus == "new";
  const bool isComplete = _root.ContentLoader()->InitDownLoadIsEnd();
  LogLine(isComplete ? "No Init Download" : "Need Init Download");
  ShowTitle(isComplete ? "normal" : isNew ? "firstDownload" : "updateDownload");
  SetProgress(StartUpProgress::ShowTop);
  if (!isComplete && isNew) co_await Seconds(FIRST_TITLE_SECONDS);
  co_await CheckAndShowSystemRequirements();
  if (!isComplete) _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "StartDownLoad", isNew);
  _isInitChecking = false;
}

Task<> StartUpChain::CheckAndShowSystemRequirements() {
  const auto isAgreed = [] { return LocalPreferences::IsAgreedSystemRequirements.Get(); };
  if (UserSettings::IsEnoughSystemRequirements() || isAgreed()) co_return;
  _root.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowSystemRequirements");
  co_await Until(isAgreed);
}

Task<> StartUpChain::Reload() {
  const auto& common = ProjectScene::CommonUI();
  SetLoadingText("リロード準備中・・・");
  ShowTitle("restart");
  co_await NextFrame(3, Phase::LateUpdate);
  // The loading screen stays until the garden, or the window with the error, hides it.
  LoadingScreenLock(_root, TipsType::Reload, false).Detach();
  _root.Pipe(common, "HideReloadView");
  _root.HideReloadCover();
  OpenClient();
  _restartAutoLogin = _isInitChecking = false;
}

// ---- Connection and login

void StartUpChain::OpenClient() {
  _isAtTitle = false;
  _root.Client().Open(URLConfiguration::ServerUrl(), URLConfiguration::ServerOrigin());
}

void StartUpChain::StartLoginAuth() {
  _retryTimer.Cancel();
  _enteringArea.Cancel();  // cancels entering an area through the previous connection
  const auto login = UserLoginCommand::Current(QNB::QNBase::UserToken(), QNB::QNBase::DeviceId());
  const auto fail = [this](const VeskClientException& error) { FailureLogin(error); };
  const auto check = [this, fail] {
    const auto onReply = [this, wasNew = UserSettings::UserStatus == "new"](auto& reply) {
      SucceedCheckTobu(reply, wasNew && UserSettings::UserStatus != "new");
    };
    _root.ExecuteCommand(Request(UserTobuCheckCommand(), {_root, onReply},
                                 {_root, [this](const VeskClientException& error) { FailureCheckTobu(error); }}));
  };
  _root.ExecuteCommand(Request(login, {_root, check}, {_root, fail}));
}

void StartUpChain::FailureLogin(const VeskClientException& error) {
  Log::Error(error.Message());
  // If the answer to the registration was lost, the server knows the player, but this device doesn't: no failure.
  const bool hasStarted = UserSettings::UserStatus == "new" && error.Key == "user.mismatch";
  if (error.Key == DISK_FULL) ShowErrorToast(ErrorMessages::getMessage(DISK_FULL));
  else if (!error.IsOutcomeUnknown() && !hasStarted) ShowErrorToast("認証に失敗しました");
  _root.HandleEnterError(error);  // otherwise the loading screen would never end
}

void StartUpChain::FailureCheckTobu(const VeskClientException& error) {
  Log::Error(error.Message());
  if (error.Key == "user.accountStopped") _root.Pipe(ProjectScene::CommonUI(), "ShowAccountStoppedError");
  else _root.HandleEnterError(error);
}

/// `hasBegun`: the player has registered while this request was running, and is already entering the first area.
void StartUpChain::SucceedCheckTobu(const std::shared_ptr<UserTobuCheckData>& reply, bool hasBegun) {
  if (const std::string link = UniversalLinksUtility::GetLocalUniversalLink(); !link.empty()) {
    LogLine("universal_link: " + link);
    UniversalLinksUtility::ClearLocalUniversalLink();
  }
  MainModel& model = _root.Model;
  if (model.ZovivuriId() != reply->ZovivuriId) _root.ClearUnsentCommands();
  model.SetZovivuriId(reply->ZovivuriId);
  _root.PipeWakeIfNotRunning(ProjectScene::Area(), "SetUserId", reply->Code);
  if (!reply->Code.empty()) {
    const auto self = std::make_shared<AvatarData>();
    self->ZamuId = reply->ZamuId;
    self->Body = reply->Body;
    self->Code = reply->Code;
    self->ZovivuriId = reply->ZovivuriId;
    self->Name = reply->Name;
    self->IsGod = reply->IsGod();
    model.SetUserAvatarData(self, false);
  }
  // If the server knows the player although this device still registers one, the reply to the registration was lost.
  const bool isRegistering = UserSettings::UserStatus == "new";
  model.SetNew(reply->IsNew || (reply->IsTutorial && (isRegistering || model.IsNew())));
  model.IsTutorial = reply->IsNew || reply->IsTutorial;
  LocalPreferences::IsEndTutorial.Set(!model.IsTutorial);
  Start(_root, [this]() -> Task<> { co_await _root.ContentLoader()->LoadAnimationFurnitureList(); });
  if (hasBegun) return;

  if (!reply->IsNew) {
    if (isRegistering) {
      UserSettings::UserStatus = "tessel";
      UserSettings::UserCode = reply->Code;
    }
    // Shown only after a login, which corrects the clock, and not to new players, whom the countdown would interrupt.
    _root.Pipe(ProjectScene::CommonUI(), "ShowAM5CountDown");
    _enteringArea = Start(_root, EnterFirstArea(reply));
    return;
  }
  LocalPreferences::IsFirstHelp.Set(true);
  Start(_root, [skin = reply->Skinset]() -> Task<> { co_await SkinUIFactory::Instance().ChangeAllSkin(skin); });
  if (reply->UsedPc) _root.PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowZamuStep", reply);
  else _root.Pipe(ProjectScene::StartUI(), "ShowStartView");
}

/// Enters the player's garden, or the forest if the opening film is still to come.
Task<> StartUpChain::EnterFirstArea(std::shared_ptr<UserTobuCheckData> player) {
  const auto changed = co_await Try(SkinUIFactory::Instance().ChangeAllSkin(player->Skinset));
  if (changed.Error) Log::Exception(changed.Error, &_root);  // the garden opens with the old skin
  if (_root.IsNew()) _root.Pipe(ProjectScene::StartUI(), "ResumeUserStart", player);
  _root.EnterAfterLogin(player->Code);
  OnLoggedIn();
}

void StartUpChain::OnLoggedIn() {
  _root.RequestUserInformationGet();
  _root.ShowLostAnswerToast();
  _root.PipeWakeIfNotRunning(ProjectScene::AreaUI(), "RequestAbundanceStatus", true);
}

// ---- End of the tutorial

void StartUpChain::RequestUserTutorialEnd() {
  const auto end = [this](auto& reply) {
    if (!reply->Success) return;
    CompleteTutorial();
    AttributionManager::TrackTutorial();
  };
  _root.ExecuteCommand(Request(UserTutorialEndCommand(), {_root, end}));
}

void StartUpChain::CompleteTutorial() {
  _root.Model.IsTutorial = false;
  LocalPreferences::IsEndTutorial.Set(true);
  _root.Pipe(ProjectScene::GlobalUI(), "UnlockMenu");
  _root.Pipe(ProjectScene::AreaUI(), "UnlockEditButton");
  _root.Pipe(ProjectScene::AreaUI(), "UnlockFishingButton");
  _root.PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestDedazavCheck");
  _root.PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");
  _root.PipeWakeIfNotRunning(ProjectScene::AreaUI(), "RequestAbundanceStatus", false);
}

}  // namespace Halvo
