#include "game/features/main/MainPresenter.h"

#include "engine/async/Background.h"
#include "engine/base/Memory.h"
#include "engine/data/CompressedPicture.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Input.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/TextureUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/main/BackKey.h"
#include "game/features/main/Vesk.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/Refetch.h"
#include "game/framework/UIMotionUtility.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/OlderDressup.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIUtility.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

static void LogStep(std::string_view place) {
  Engine::Log::Breadcrumb("Init", {{"key", "MainPresenter." + std::string(place)}});
}

// ---- Initialisation

void MainPresenter::OnWake() {
  Input::Back().Subscribe(*this, [this] {
    if (ReciprocateScene({ProjectScene::CommonUI(), "IsScreenClosed"}).Or(false)) return;
    const auto answers = [this](const ProjectScene& scene, MethodName what) {
      return ReciprocateScene({scene, what}).Or(false);
    };
    if (BackKey::GoBack() || BackKey::IsGardenCovered()) return;
    const bool isGardenInFront = !BackKey::IsSystemInFront();
    if (isGardenInFront && (answers(ProjectScene::AreaUI(), "GoBack") || answers(ProjectScene::GlobalUI(), "GoBack")))
      return;
    if (answers(ProjectScene::CommonUI(), "AskBeforeLoss")) return;
    PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowLeaveConfirm");
  });
  Window::InterceptClose = {*this, [this] {
                              return ReciprocateScene({ProjectScene::CommonUI(), "AskBeforeLoss"}).Or(false);
                            }};
  ResolutionSettings::Initialize();
}

void MainPresenter::OnStart() {
  UIMotionUtility::SetMainPresenter(this);
  RootPresenter::OnStart();
}

void MainPresenter::OnInitialize() {
  LogStep("OnInitialize start");
  _client->Initialize();
  SetClientObserver();
  _startUp.CheckSystemRequirements();
  SetDefaultSettings();
  SoundManager::Instance().Initialize();
  MotionParameter::Instance().Initialize();
  LogStep("OnInitialize 1");

  SetContentLoader();
  ReviewManager::Instance().Initialize();
  YREffectManager::Instance().Initialize();
  Start(*this, []() -> Task<> { co_await YREffectManager::Instance().Load(); });
  LogStep("OnInitialize 2");

  Start(*this, [this]() -> Task<> {
    co_await SetResolution(false);
    _view->Initialize(SceneName());
    OpenScene(ProjectScene::CommonUI());
    OpenScene(ProjectScene::StartUI());
    OpenResidentScenes();
    _startUp.GetVersion(false);
    LogStep("OnInitialize end");
  });
}

/// Devices with little memory start with reduced quality.
void MainPresenter::SetDefaultSettings() {
  using Local = LocalPreferences;
  if (!Local::LowMemoryMode.Exists()) {
    const bool isLow = !UserSettings::IsEnoughMemory || !UserSettings::IsPermittedModel;
    Local::LowMemoryMode.Set(isLow);
    Local::LowImageQuality.Set(isLow);
    Local::LowAvatarQuality.Set(isLow);
  }
  if (Local::ConfortSetting.Exists()) return;
  const bool isLow = Local::LowMemoryMode.Get();
  Local::ConfortSetting.Set(isLow ? "custom" : "standard");
  Local::CustomLowImageQuality.Set(false);
  Local::CustomLowAvatarQuality.Set(false);
  for (auto* key : {&Local::CustomLowMemoryMode, &Local::CustomStopEffect, &Local::CustomHideOtherUser,
                    &Local::CustomHideOtherAnimal}) {
    key->Set(isLow);
  }
  Local::HideOtherUser.Set(Local::StopEffect.Get());
  Local::HideOtherAnimal.Set(Local::StopEffect.Get());
  Local::LowImageQuality.Set(false);
}

void MainPresenter::SetContentLoader() {
  _contentLoader = std::make_unique<Halvo::ContentLoader>();
  const auto onFailure = [this](const char* what, StartUpStatus status, bool isShown) {
    return FailureHandler(*this, [=, this](const std::exception_ptr& error) {
      const bool hasCaller = _startUp.IsInitChecking() || _contentLoader->DownLoadMaxFileSize.Get() != 0;
      if (isShown || hasCaller) Pipe(ProjectScene::CommonUI(), "ShowErrorToast", what);
      try {
        std::rethrow_exception(error);
      } catch (const std::exception& e) {
        AppLogger::Instance().Debug(what, ": ", e.what());
      }
      StartUpChain::SetStatus(status);
    });
  };
  _contentLoader->FailedConnection =
      onFailure("通信環境の良い場所で再度お試しください", StartUpStatus::NetworkError, false);
  _contentLoader->DiskFullError = onFailure("ストレージの空き容量が不足しています", StartUpStatus::StorageError, true);
  DownloadFailed.Subscribe(*this, [this] {  // if the connection is good, nothing else would load the missing files
    constexpr double PAUSE = 15;            // the content host may be unavailable for hours
    if (_refetchTimer.Active()) return;
    _refetchTimer = After(
        *this, PAUSE, [] { Refetch(); }, Clock::Real);
  });
  VeskClock::Jumped.Subscribe(*this, [this] { Pipe(ProjectScene::Area(), "UpdatePlantGrowthTimer"); });
  World::LowMemory().Subscribe(*this, [this] {
    Log::Debug("!!!!!!Memory Emergency Purge MainPresenter!!!!!!");
    AppLogger::Instance().Debug("Low Memory (allowMemoryPurge is ", _allowMemoryPurge, ")");
    OnLowMemory();
  });
  SkinUIFactory::Instance().SetContentLoader(_contentLoader.get());
  SoundManager::Instance().SetContentLoader(_contentLoader.get());
}

Task<> MainPresenter::SetResolution(bool forceLow) {
  ResolutionSettings::UpdateQualitySetting(forceLow);
  co_await NextFrame();
  SetCanvasSize();
}

void MainPresenter::OpenResidentScenes() {
  for (auto* scene : {&ProjectScene::Area(), &ProjectScene::AreaUI(), &ProjectScene::GlobalUI(),
                      &ProjectScene::Abundance(), &ProjectScene::InformationUI()}) {
    OpenScene(*scene);
  }
}

// ---- Commands

void MainPresenter::SetClientObserver() {
  _client->OnSocketOpen.Subscribe(_observers, [this] {
    _closeHandling.Cancel();
    if (_startUp.IsRestarting()) return;  // the restart connects again at its end
    _reconnectTimer.Cancel();
    _areas.ResetLogin();
    const bool isNewDay = _disconnectedSince && CanStartNewDay();
    // After a lost connection, the window stays until the player's data is up to date, so that nothing is bought twice.
    if (isNewDay || !_disconnectedSince) OnReconnected();
    if (isNewDay) return Restart(true);
    _startUp.StartLoginAuth();
  });
  _client->OnSocketLost.Subscribe(_observers, [this] {
    if (_startUp.IsRestarting()) return;
    ShowReloadView();
    MarkDisconnected();
  });
  _client->OnAnswerOverdue.Subscribe(_observers, [this](const CommandRef& command) {
    Pipe(ProjectScene::CommonUI(), "ShowCallbackCommandLoading", command->Req, command);
  });
  _client->OnAnswerAfterTimeout.Subscribe(_observers, [this] { _areas.Refetch(); });
  _client->OnSocketClose.Subscribe(_observers, [this] {
    if (!_startUp.IsRestarting() && !_startUp.IsAtTitle()) _closeHandling = Start(*this, HandleServerClose());
  });
  _client->OnSocketCallbackMessage.Subscribe(
      _observers,
      [this](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { Receive(command, reply); });
  _client->OnSocketPushMessage.Subscribe(_observers, [this](const std::string& push, const JsonRef& content) {
    Receive(push, content ? *content : Json());
  });
  _client->OnSocketError.Subscribe(_observers, [this](const VeskClientException& error) {
    if (error.Exception && !_disconnectedSince) Log::Exception(error.Exception, this);
    WaitForNetwork();
  });
  _client->OnReceiveError.Subscribe(_observers, [this](const CommandRef& command, const VeskClientException& error) {
    OnReceiveError(command, error);
  });
}

/// Restarts the game if the garden was moved to another device, or if a maintenance runs. In other cases the player can
/// reload.
Task<> MainPresenter::HandleServerClose() {
  const bool hasMoved = co_await StartUpChain::HasGardenMoved();
  if (_startUp.IsRestarting()) co_return;
  if (hasMoved) co_return Restart(true);
  ShowReloadView();
  const bool isClosed = co_await StartUpChain::IsServerInMaintenance();
  if (!isClosed || _startUp.IsRestarting()) co_return;
  _disconnectedSince.reset();
  Restart(true);
}

/// Reconnects in short intervals while the garden stays open, since unsaved changes would be lost otherwise. If the
/// player was in another area, or still entering one, the login leads home.
void MainPresenter::WaitForNetwork() {
  constexpr double PAUSE = 3;  // seconds
  ShowReloadView();
  MarkDisconnected();
  if (!CanResumeGarden() && !IsLoggingIn()) return;
  if (!_maintenanceCheck.Active()) _maintenanceCheck = Start(*this, CheckMaintenance());
  _reconnectTimer = After(
      *this, PAUSE, [this] { _client->Open(); }, Clock::Real);
}

/// Restarts the game if a maintenance runs. Its announcement may have been missed while the device was asleep.
Task<> MainPresenter::CheckMaintenance() {
  const bool isClosed = co_await StartUpChain::IsServerInMaintenance();
  if (!isClosed || (!_disconnectedSince && !IsLoggingIn())) co_return;
  _disconnectedSince.reset();
  Restart(true);
}

bool MainPresenter::IsLoggingIn() const {
  return !_areas.HasLoggedIn() && !_startUp.IsAtTitle() && !_startUp.IsRestarting();
}

void MainPresenter::MarkDisconnected() {
  if (!_disconnectedSince && _areas.HasLoggedIn()) _disconnectedSince = World::Now(Clock::Real);
}

void MainPresenter::OnReconnected() {
  _reconnectTimer.Cancel();
  _disconnectedSince.reset();
  Pipe(ProjectScene::CommonUI(), "HideReloadView");
}

bool MainPresenter::CanStartNewDay() { return ReciprocateScene({ProjectScene::CommonUI(), "MayBeginDay"}).Or(false); }

bool MainPresenter::CanResumeGarden() {
  constexpr double MAX_LENGTH = 600;
  const bool isLong = _disconnectedSince && World::Now(Clock::Real) - *_disconnectedSince > MAX_LENGTH;
  if (isLong && !ReciprocateScene({ProjectScene::CommonUI(), "IsGardenUnsaved"}).Or(false)) _disconnectedSince.reset();
  return _disconnectedSince.has_value();
}

void MainPresenter::ExecuteCommand(CommandRef command) {
  if (std::string target = command->Target(); !target.empty()) _newestByTarget[std::move(target)] = command;
  const uint32_t id = _client->Send(command);
  if (id == 0) return;
  // Commands for plants block only the plants concerned, not the screen.
  const bool isInGarden = command->CommandName().starts_with("grids.");
  if (command->IsOnce() && !isInGarden) Pipe(ProjectScene::CommonUI(), "CloseScreen", id);
  if (command->EnableLoader()) Pipe(ProjectScene::CommonUI(), "ShowCallbackCommandLoading", id, command);
}

void MainPresenter::Receive(const CommandRef& command, const std::shared_ptr<IResponse>& reply) {
  CatchAndLog([&] {
    const auto* const data = dynamic_cast<const ResponseData*>(reply.get());
    if (data) _stamina.AddEarnings(*data);
    command->OnExecute(reply);
    if (data) RouteLists(command, *data);
  });
  if (command->CommandName() == DressupDressupCommand::CommandName) CatchAndLog([&] { UpdateOwnClothes(*reply); });
  Pipe(ProjectScene::CommonUI(), "HideCallbackCommandLoader", command->Req);
}

void MainPresenter::RouteLists(const CommandRef& command, const ResponseData& reply) {
  if (!reply.Lists) return;
  const ReplyLists& lists = *reply.Lists;
  if (!lists.UserStaminaUpdate.empty()) _stamina.UpdateStamina(lists.UserStaminaUpdate);
  if (!lists.UserLevelup.empty()) _stamina.UpdateLevel(lists.UserLevelup);
  if (!lists.QuestProceed.empty()) PipeWakeIfNotRunning(ProjectScene::Quest(), "OnQuestProceed", lists.QuestProceed);
  if (lists.QuestComplete.empty()) return;
  const CallValue chances = lists.PresentchanceComplete.empty() ? CallValue() : CallValue(lists.PresentchanceComplete);
  PipeWakeIfNotRunning(ProjectScene::Quest(), "OnQuestComplete", lists.QuestComplete,
                       std::string(command->CommandName()), chances);
}

void MainPresenter::UpdateOwnClothes(const IResponse& reply) {
  const auto avatar = Model.UserAvatar->Clone();
  avatar->Body->Item = dynamic_cast<const DressupDressupData&>(reply).List;
  SetSelfAvatarData(avatar, false);
}

void MainPresenter::ShowLostAnswerToast() {
  const LostAnswer lost = std::exchange(_lostAnswer, LostAnswer::Nothing);
  const bool isHome = std::exchange(_hasVisitEnded, false);
  if (lost == LostAnswer::Nothing && !isHome) return;
  std::string what = isHome ? "つうしんが きれて お庭に もどりました。" : "へんじが とどきませんでした。";
  if (lost == LostAnswer::Change) what += "\nできて いるか たしかめてね";
  else if (!isHome) what += "\nいまの ようすを しらべるね";
  Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(what));
}

void MainPresenter::OnReceiveError(const CommandRef& command, const VeskClientException& error) {
  if (command && command->MustArrive() && (error.IsOutcomeUnknown() || !_areas.IsAuthenticated())) {
    Pipe(ProjectScene::CommonUI(), "HideCallbackCommandLoader", command->Req);
    const std::string target = command->Target();
    if (!target.empty() && _newestByTarget[target].lock() != command) return;  // the old command would undo the new one
    if (_areas.IsAuthenticated() && !_client->IsDisconnected()) return ExecuteCommand(command);
    return _unsentCommands.push_back(command);
  }
  const bool isAsked =
      command && _areas.IsAuthenticated() && command->CommandName() != UserHeartbeatCommand::CommandName;
  const bool isSilence = isAsked && error.Key == "cluster.timeout";
  const bool isDisconnected = command && error.Key == "disconnected" && command->Req != 0;
  if (isSilence || (isAsked && isDisconnected)) _lostAnswer = std::max(_lostAnswer, LostAnswer::Query);
  if ((isSilence || isDisconnected) && command->IsOnce()) _lostAnswer = LostAnswer::Change;
  // If the page that asked for data is closed, the player isn't informed about the failure.
  const auto hasCaller = [&] {
    return command->OnErrorCallback && !(command->OnErrorCallback.Deaf() && command->IsMutation());
  };
  // For a lost connection there is a window of its own.
  const bool hasHandler = command && (error.IsOutcomeUnknown() || hasCaller());
  if (command) CatchAndLog([&] { command->Fail(error); });
  if (isSilence) _areas.Refetch();  // shows the player a message
  if (!hasHandler) {
    Pipe(ProjectScene::CommonUI(), "ShowErrorToast", ErrorMessages::getMessage(error.Key));
    if (error.IsTemporary) Pipe(ProjectScene::Area(), "ResetMultiSelectorFromError");
  }
  if (command) Pipe(ProjectScene::CommonUI(), "HideCallbackCommandLoader", command->Req);
}

/// Sends queued commands first, so that the server knows which films the player has seen.
void MainPresenter::EnterAfterLogin(const std::string& code) {
  for (auto& command : std::exchange(_unsentCommands, {})) ExecuteCommand(command);
  _areas.EnterAfterLogin(code);
}

void MainPresenter::RequestSelfAreaEnter() {
  if (!IsSelfArea()) RequestAreaEnter(GetSelfCode(), true);
}

// ---- Pausing, low memory and quitting

void MainPresenter::HideCountDowns() {
  Pipe(ProjectScene::CommonUI(), "HideMaintenanceCountDown");
  Pipe(ProjectScene::CommonUI(), "HideAM5CountDown");
}

void MainPresenter::OnPause(bool isPaused) {
  if (!_contentLoader) return;  // not initialised yet
  if (isPaused) {
    _stamina.UpdateStaminaRecoveryNotification();
    Pipe(ProjectScene::Area(), "UpdatePlantGrewupNotification");
    return;
  }
  LocalNotificationManager::CancelPlantsGrewup();  // the notifications were for the time away
  LocalNotificationManager::CancelStaminaRecovery();
  if (_startUp.IsMaintenance()) {
    HideCountDowns();
    _startUp.GetVersion(false);
  } else if (_client->IsDisconnected() && !_startUp.IsAtTitle()) {
    if (!CanResumeGarden()) HideCountDowns();  // otherwise the garden and its countdowns stay
    Restart(true);
    _startUp.CheckEnoughStorage();
  } else {
    Pipe(ProjectScene::Area(), "UpdatePlantGrowthTimer");
  }
}

void MainPresenter::OnQuit() {
  if (_client) CloseSocketClient();
}

void MainPresenter::OnLowMemory() {
  constexpr double UNTIL_ALL_IS_FREE = 0.5;
  After(*this, UNTIL_ALL_IS_FREE, [] {
    CompressedPicture::Trim();
    RunInBackground(Memory::ReleaseFreeMemory);
  });
  Start(*this, _contentLoader->SetSecondaryMemCachePurge(!_allowMemoryPurge));
  _scenes.LowMemPurgeScene();
  if (!_allowMemoryPurge) return;
  TextureUtility::MemCachePurge();
  Start(*this, _contentLoader->MemCachePurge(false));
}

void MainPresenter::ClearContentCache() {
  Vesk::DeleteContentCache();
  _contentLoader->MemPurgeByDirectory("/furniture");
  _contentLoader->ClearAssetCacheList();
  _contentLoader->ResetDownloadFileSize();
}

void MainPresenter::Close() {
  RootPresenter::Close();
  _observers.CancelOwned();
}

// ---- Restarting

void MainPresenter::Restart(bool autoLogin) {
  _reconnectTimer.Cancel();  // the timer would replace the connection that is opened below
  if (autoLogin && CanResumeGarden()) {
    ShowReloadView();  // pressing its button has hidden the window, but the data is still outdated
    const bool isAlmostBack = _areas.IsAuthenticated() && !_client->IsDisconnected() && !CanStartNewDay();
    if (!isAlmostBack) _client->Open();  // reopening the connection each time would never succeed on a slow one
    return;
  }
  if (autoLogin && !_startUp.BeginRestart()) return;
  _areas.Reset();
  _stamina.CancelLevelUp();
  const auto& common = ProjectScene::CommonUI();
  PipeWakeIfNotRunning(common, "StandbyAppAwakeLoading");
  PipeWakeIfNotRunning(common, "StartLoadingAndTips", TipsType::Reload, false);
  PipeWakeIfNotRunning(common, "SetLoadingText", "再起動中・・・");
  if (autoLogin) ShowReloadCover();
  SkinUIFactory::Instance().Initialize("skin_default");
  UIUtility::ResetHeaderObject();
  ReviewManager::Instance().RestartInitialize();
  Start(*this, RestartScenes(autoLogin));
}

Task<> MainPresenter::RestartScenes(bool autoLogin) {
  std::vector<std::string> staying;
  for (auto* scene : {&ProjectScene::Main(), &ProjectScene::StartUI(), &ProjectScene::CommonUI()}) {
    staying.push_back(scene->ToString());
  }
  co_await CloseAllScenesBut(std::move(staying));
  Pipe(ProjectScene::CommonUI(), "HideItemWindow");
  OpenResidentScenes();
  if (autoLogin) co_return _startUp.GetVersion(true);
  HideCountDowns();
  _startUp.EnterTitle();
  CloseSocketClient();
  PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowUIMotion", "restartSelfAreaDownload");
}

// ---- Methods for other scenes

void MainPresenter::Publish(MethodTable& methods) {
  RootPresenter::Publish(methods);
  auto& sound = SoundManager::Instance();
  methods.Add("Restart", *this, &MainPresenter::Restart);
  methods.Add("HideReloadView", *this, &MainPresenter::HideReloadCover);
  methods.Add("GoOn", _areas, &AreaNavigator::ResumeArea);
  methods.Add("ClearContentCache", *this, &MainPresenter::ClearContentCache);
  methods.Add("UpdateResolution", *this, &MainPresenter::SetResolution);
  methods.Add("ControlBgm", sound, &SoundManager::SetMuteBgm);
  methods.Add("ControlSe", sound, &SoundManager::SetMuteSe);
  methods.Add("IsMuteBgm", [&sound] { return sound.IsMuteBgm; });
  methods.Add("IsMuteSe", [&sound] { return sound.IsMuteSe; });
  methods.Add("StartCreateAvatar", [this] { _allowMemoryPurge = false; });
  methods.Add("EndCreateAvatar", [this] { _allowMemoryPurge = true; });

  methods.Add("GetVersion", _startUp, &StartUpChain::GetVersion);
  methods.Add("IsAtTitle", _startUp, &StartUpChain::IsAtTitle);
  methods.Add("SuccessPlatformLogin", _startUp, &StartUpChain::OpenClient);
  methods.Add("CompleteMigration", [this] { _startUp.GetVersion(true); });
  methods.Add("OnLoggedIn", _startUp, &StartUpChain::OnLoggedIn);
  methods.Add("CompleteTutorial", _startUp, &StartUpChain::CompleteTutorial);
  methods.Add("FailureLogin", _startUp, &StartUpChain::FailureLogin);

  methods.Add("RequestUserInformationGet", _stamina, &StaminaCounter::RequestUserInformationGet);
  methods.Add("OnBuy", _stamina, &StaminaCounter::OnBuy);
  methods.Add("RecoveryStaminaWithDrop", _stamina, &StaminaCounter::RecoveryStaminaWithDrop);
}

REGISTER_COMPONENT(MainView);
REGISTER_COMPONENT(MainPresenter);

}  // namespace Halvo
