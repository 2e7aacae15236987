#include "game/features/overlay/CommonUIPresenter.h"

#include "engine/device/Device.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Ui.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/Settings.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenSight.h"
#include "game/framework/UIMotionUtility.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Login.h"
#include "game/ui/toolkit/AreaTouchSurface.h"

namespace Halvo {

constexpr const char* NO_STORE = "この端末にはストアがありません";

/// Returns whether a page or window is at this screen position. The area, the HUD and the overlay's own locks don't
/// count.
static bool IsPageAt(Vec2 screen) {
  constexpr std::string_view OTHERS[]{"Area", "AreaUI", "GlobalUI", "InformationUI", "CommonUI"};
  const auto hangsOver = [&](const Node* node) {
    return std::ranges::find(OTHERS, node->GetScene().Name) != std::end(OTHERS);
  };
  const auto touched = Ui::GraphicsAt(screen);
  const auto front = std::ranges::find_if_not(touched, hangsOver);
  return front != touched.end() && !(*front)->FindUpwards<AreaTouchSurface>();
}

void CommonUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  BindWindows();
  ConnectTips();
  _countdowns->DayReload = [this] { _dayEnd = Start(*this, BeginDay()); };
  _countdowns->IsSpaceOccupied = [this] {
    return _view->IsActiveLoading() || IsPageAt(_countdowns->DayCountdownCenter()) ||
           Ask(ProjectScene::Area(), "IsPlayingFilm", false) || Ask(ProjectScene::GlobalUI(), "IsSouvenirShown", false);
  };
  _countdowns->ShowDayReloadAlert = [this] { Pipe(ProjectScene::AreaUI(), "ShowHeaderAlert"); };
}

/// Returns whether the game may restart for a new day: nothing may be unsaved, loading, being written or waiting to be
/// shown.
bool CommonUIPresenter::CanRestartNow() const {
  if (IsFurnishing(ModeUtility::CurrentAreaMode) || _view->IsLoadingHeld() || _view->IsActiveLoading()) return false;
  const bool isWriting = Input::Focus() != nullptr;
  return _commandLocks.empty() && !isWriting && !_view->LevelUpView->IsActive() &&
         !Ask(ProjectScene::Main(), "IsUnfinished", false);
}

Task<> CommonUIPresenter::BeginDay() {
  const auto isAllFinished = [this] { return CanRestartNow(); };
  co_await Until(isAllFinished);
  PipeWakeIfNotRunning(ProjectScene::Main(), "Restart", true);
}

Task<> CommonUIPresenter::AskForStars() {
  while (!GardenSight::IsIdle(Main())) co_await Seconds(1);
  if (!_view->ReviewConfirmWindow) co_return;
  _view->SetAndroidReviewConfirmWindow();
  OpenWindow(*_view->ReviewConfirmWindow, Canvases::Loading, 0.5f);
}

void CommonUIPresenter::BindWindows() {
  _view->ItemWindow->OnCloseHandler = [this] { CloseWindow(*_view->ItemWindow); };
  _view->ReloadView->ReloadButton->OnClick([this] {
    constexpr double A_TRY = 5;  // seconds; on a slow connection another click would start the attempt anew
    YRThickButton& button = *_view->ReloadView->ReloadButton;
    button.Disable();
    _retryPause = After(
        *this, A_TRY, [&button] { button.Enable(); }, Clock::Real);
    _view->ReloadView->Hide();  // the window reopens if the attempt fails, or if the garden below is still the old one
    Restart();
  });
  _view->Maintenance->BlogButton->OnClick([this] { OpenPage("staffBlogUrl"); });

  _view->AccountStoppedError->FaqButton->OnClick([this] { OpenPage("faqTopUrl"); });

  _view->ForceUpdate->ExecuteButton->OnClick([this] {
    if (!Device::Current().OpenUrl(Settings::Text("storeUrl"))) ShowErrorToast(NO_STORE);
  });
  _view->ForceUpdate->UpdateManualButton->OnClick([this] { OpenPage("manualUpdateUrl"); });

  const auto& transfer = *_view->PcItemTransferView;
  transfer.DetailLinkButton->OnClick([this] { OpenPage("pcTransferDetailUrl"); });
  for (auto& button : {transfer.CloseButton, transfer.CancelButton}) {
    button->OnClick([this] { HidePcTransferView(); });
  }

  const auto& inquiry = *_view->InquiryView;
  inquiry.FaqButton->OnClick([this] { OpenPage("faqTopUrl"); });
  inquiry.BlogButton->OnClick([this] { OpenPage("staffBlogUrl"); });
  inquiry.CloseButton->OnClick([this] { CloseWindow(*_view->InquiryView); });
  _view->Loading->InquiryButton().OnClick([this] { ShowInquiry(MailerSupport::ReqId::Top, ""); });

  const auto& requirements = *_view->SystemRequirementsAlertWindow;
  requirements.DetailButton->OnClick([this] { OpenPage("systemRequirementsHelpUrl"); });
  requirements.AgreeButton->OnClick([this] {
    CloseWindow(*_view->SystemRequirementsAlertWindow);
    LocalPreferences::IsAgreedSystemRequirements.Set(true);
  });

  ReviewManager::Instance().SetReviewConfirm({*this, [this] { Start(*this, AskForStars()); }});
  const auto endReview = [this] {
    CloseWindow(*_view->ReviewConfirmWindow);
    _view->ReviewConfirmWindow->Host().Destroy();
  };
  _view->ReviewConfirmWindow->OnExcute = [this, endReview] {
    if (!ReviewManager::Instance().ConfirmToSubmit()) ShowErrorToast(NO_STORE);
    endReview();
  };
  _view->ReviewConfirmWindow->OnCancel = [endReview] {
    ReviewManager::Instance().ConfirmToCancel();
    endReview();
  };

  _view->LeaveConfirm->OnExcute = [] { Window::Quit(); };
  _view->LeaveConfirm->OnCancel = [this] {
    if (!_view->ResourceDownLoadConfirmWindow->IsActive()) _view->Loading->HideResourceDownloadWindow();
    CloseWindow(*_view->LeaveConfirm);
  };
}

/// Connects the tips with the scenes that know the current bonuses. Scenes that aren't loaded have none.
void CommonUIPresenter::ConnectTips() {
  TipsView& tips = _view->Loading->TipsView();
  const auto ask = [this]<class T>(const ProjectScene& scene, MethodName method, T otherwise) -> T {
    try {
      return Main().ReciprocateScene({scene, std::move(method)}).Or(otherwise);
    } catch (const std::exception&) {
      return otherwise;
    }
  };
  tips.IsSquirrelAbundance = [=] { return ask(ProjectScene::Abundance(), "IsBonus", false); };
  tips.IsFishingAbundance = [=] { return ask(ProjectScene::AreaUI(), "IsFishingAbundance", false); };
  tips.MultipleTimeTargetCode = [=] { return ask(ProjectScene::AreaUI(), "MultipleTimeTargetCode", std::string()); };
}

// ---- Methods for other scenes

void CommonUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  PublishWaiting(methods);
  PublishWindows(methods);
  methods.Add("OpenLink", [this](const std::string& url) { _view->OpenLink(url); });
  methods.Add("OpenStaffBlog", [this] { OpenPage("staffBlogUrl"); });
  methods.Add("OpenFaqPage", [this] { OpenPage("faqTopUrl"); });
  methods.Add("ShowZamuLoginPage", *this, &CommonUIPresenter::ShowZamuLoginPage);
  methods.Add("CreateShareImage", [this](WeakRef<BaseUIComponent> target, int w, int h) {
    return _view->CreateSaveImageToLocal(*target, w, h);
  });
  methods.Add("CaptureRawForLocalSave", *this, &CommonUIPresenter::CaptureRawForLocalSave);
}

void CommonUIPresenter::PublishWaiting(MethodTable& methods) {
  methods.Add("StandbyAppAwakeLoading", *this, &CommonUIPresenter::StandbyAppAwakeLoading);
  methods.Add("StandbyLoading", [this] { return _view->StandbyLoading(); });
  methods.Add("StartLoadingAndTips",
              [this](TipsType tipsType, bool doMotion) { _view->StartLoading(tipsType, doMotion, 0.6f); });
  methods.Add("StartLoading",
              [this](bool doMotion, float alpha) { _view->StartLoading(TipsType::None, doMotion, alpha); });
  methods.Add("IsActiveLoading", [this] { return _view->IsActiveLoading(); });
  methods.Add("HideLoading", [this](bool doMotion) {
    if (!_view->IsLoadingHeld()) _view->HideLoading(doMotion);
  });
  methods.Add("HoldLoading", [this](TipsType tipsType, bool doMotion) { _view->HoldLoading(tipsType, doMotion); });
  methods.Add("OfferWayOut", [this](Callback<void()> leave, const WeakRef<Owner>& wait) {
    _view->OfferWayOut({*wait, std::move(leave)});
  });
  methods.Add("HandOverLoading", [this] { _view->HandOverLoading(); });
  methods.Add("ReleaseLoading", [this](bool doMotion) { _view->ReleaseLoading(doMotion); });
  methods.Add("SetLoadingText", *this, &CommonUIPresenter::SetLoadingText);
  methods.Add("SetLoadingTextNonLog", [this](const std::string& text) { _view->SetWorkingText(text); });
  methods.Add("SetLoadingProgress", [](float) {});  // nothing displays it
  methods.Add("SetupDownloadState", [this] { _view->Loading->SetupDownloadState(); });
  methods.Add("UpdataDownloadState", [this](const std::string& state) { _view->UpdateDownloadState(state); });
  methods.Add("HideDownloadState", [this] { _view->Loading->HideDownloadState(); });
  methods.Add("ShowAccountStoppedError", [this] {
    _view->Loading->Hide();
    _view->ReloadView->Hide();
    _view->AccountStoppedError->Show();
  });
  methods.Add("ShowAllTipsForDebug", *this, &CommonUIPresenter::ShowAllTipsForDebug);

  methods.Add("ShowCallbackCommandLoading", *this, &CommonUIPresenter::ShowCallbackCommandLoading);
  methods.Add("HideCallbackCommandLoader", *this, &CommonUIPresenter::HideCallbackCommandLoader);
  methods.Add("CloseScreen", [this](uint32_t id) { _commandLocks[id] = ScreenLock(Canvases::Loading, 0, true); });
  methods.Add("IsScreenClosed", [this] { return !_commandLocks.empty(); });
  methods.Add("LogWaitingResponseCommandList", *this, &CommonUIPresenter::LogWaitingResponseCommandList);
  methods.Add("StandbyMiniLoading", [this] { _view->StandbyMiniLoading(); });
  methods.Add("StartMiniLoading", [this] { _view->StartMiniLoading(); });
  methods.Add("HideMiniLoading", [this] { _view->HideMiniLoading(); });

  methods.Add("ShowErrorToast", *this, &CommonUIPresenter::ShowErrorToast);
  methods.Add("ShowToast", [this](std::string message) { _view->ShowToast(std::move(message)); });
  methods.Add("HideErrorToast", [this] { _view->HideErrorToast(); });
  methods.Add("LockScreen", [this](float alpha) { LockLocalScreen(int(Canvases::Lock), alpha); });
  methods.Add("UnlockScreen", [this] { UnlockLocalScreen(int(Canvases::Lock)); });
}

void CommonUIPresenter::PublishWindows(MethodTable& methods) {
  methods.Add("ShowReloadView", *this, &CommonUIPresenter::ShowReloadView);
  methods.Add("HideReloadView", [this] { _view->ReloadView->Hide(); });
  methods.Add("ShowItemWindow", *this, &CommonUIPresenter::ShowItemWindow);
  methods.Add("HideItemWindow", [this] { CloseWindow(*_view->ItemWindow); });
  methods.Add("PrepareShowLevelUp", *this, &CommonUIPresenter::PrepareShowLevelUp);
  methods.Add("ShowLevelUp", *this, &CommonUIPresenter::ShowLevelUp);
  // These windows explain why reloading is impossible, so they replace the reload window.
  methods.Add("ShowMaintenance", [this] {
    _view->ReloadView->Hide();
    _view->Maintenance->Show();
  });
  methods.Add("HideMaintenance", [this] { _view->Maintenance->Hide(); });
  methods.Add("ShowForceUpdate", [this] {
    _view->ReloadView->Hide();
    OpenWindow(*_view->ForceUpdate, Canvases::Loading, 0.5f);
  });
  methods.Add("HideForceUpdate", [this] { CloseWindow(*_view->ForceUpdate); });
  methods.Add("ShowSystemRequirements", *this, &CommonUIPresenter::ShowSystemRequirements);
  methods.Add("ShowInquiry", *this, &CommonUIPresenter::ShowInquiry);
  methods.Add("ShowLeaveConfirm", [this] { ShowLeaveConfirm("ゲームを おわりますか？"); });
  methods.Add("IsGardenUnsaved", *this, &CommonUIPresenter::IsGardenUnsaved);
  methods.Add("AskBeforeLoss", *this, &CommonUIPresenter::AskBeforeLoss);
  methods.Add("SetPcMigrateCompleteData", [this](std::shared_ptr<IResponse> data) {
    _pcMigrateCompleteData = std::dynamic_pointer_cast<PcMigrateCompleteData>(data);
  });
  methods.Add("CheckHasPcTransferData", [this] { return _pcMigrateCompleteData != nullptr; });
  methods.Add("ShowPcTransferView", *this, &CommonUIPresenter::ShowPcTransferView);
  methods.Add("HidePcTransferView", *this, &CommonUIPresenter::HidePcTransferView);
  methods.Add("ShowResourceDownLoadConfirmWindow", *this, &CommonUIPresenter::ShowResourceDownLoadConfirmWindow);
  methods.Add("HideResourceDownLoadConfirmWindow", *this, &CommonUIPresenter::HideResourceDownLoadConfirmWindow);

  methods.Add("ShowMaintenanceCountDown", *_countdowns, &CountdownHeaders::ShowMaintenanceCountDown);
  methods.Add("HideMaintenanceCountDown", *_countdowns, &CountdownHeaders::HideMaintenanceCountDown);
  methods.Add("ShowAM5CountDown", *_countdowns, &CountdownHeaders::ShowAM5CountDown);
  methods.Add("ShowAM5CountDownForDebug", *_countdowns, &CountdownHeaders::ShowAM5CountDownForDebug);
  methods.Add("HideAM5CountDown", *_countdowns, &CountdownHeaders::HideAM5CountDown);
  methods.Add("MayBeginDay", [this] { return _countdowns->IsDayOver() && CanRestartNow(); });
  methods.Add("IsShowingHeaderAlert", *_countdowns, &CountdownHeaders::IsShowingHeaderAlert);
  methods.Add("SetHeaderAlertSeen", *_countdowns, &CountdownHeaders::SetHeaderAlertSeen);
}

// ---- Loading screen and waiting

/// Called when the game starts or restarts. Releases all locks and closes the windows that belong to the old garden.
/// The list of transferred items opens again with the next garden.
bool CommonUIPresenter::StandbyAppAwakeLoading() {
  CloseWindow(*_view->PcItemTransferView);
  CloseWindow(*_view->LevelUpView);
  _levelUpTimeout.Cancel();
  _dayEnd.Cancel();  // the restart begins the new day
  _countdowns->HideAM5CountDown();
  ReleaseLocks();
  _view->ForgetLoadingHolds();
  _waitingResponseCommandList.clear();
  _commandLocks.clear();
  if (_view->IsActiveMiniLoading()) _view->HideMiniLoading();
  return _view->StandbyAppAwakeLoading();
}

void CommonUIPresenter::SetLoadingText(const std::string& text) {
  _view->SetWorkingText(text);
  AppLogger::Instance().Debug(text);
  Engine::Log::Breadcrumb("Loading", {{"key", text}});
}

void CommonUIPresenter::ShowAllTipsForDebug() {
  if (_view->StandbyLoading()) _view->StartLoading(TipsType::DebugAll, false, 0.6f);
}

void CommonUIPresenter::ShowCallbackCommandLoading(uint32_t id, std::shared_ptr<ServerRequestCommand> command) {
  _waitingResponseCommandList[id] = std::move(command);
  if (_view->IsActiveMiniLoading()) return;
  _view->StandbyMiniLoading();
  AfterFrames(*this, 1, [this] {
    if (!_waitingResponseCommandList.empty()) _view->StartMiniLoading();
  });
}

void CommonUIPresenter::HideCallbackCommandLoader(uint32_t reqId) {
  _waitingResponseCommandList.erase(reqId);
  if (_waitingResponseCommandList.empty() && _view->IsActiveMiniLoading()) _view->HideMiniLoading();
  // Unlocks the screen after two frames, when the scenes show the result.
  if (_commandLocks.contains(reqId)) AfterFrames(*this, 2, [this, reqId] { _commandLocks.erase(reqId); });
}

void CommonUIPresenter::LogWaitingResponseCommandList() const {
  std::string list = "<color=green> レスポンスが来ていないコマンドリスト\n";
  for (auto& [id, command] : _waitingResponseCommandList) {
    list += StringUtility::join("[_req:", id, "] ", command->CommandName(), "\n");
  }
  Log::Debug(list, "</color>");
}

void CommonUIPresenter::ShowErrorToast(const std::string& message) {
  if (message == "error.request.frequency") return Log::Info("リクエスト連打だめだよ");
  constexpr std::string_view SILENT[]{"error.no such method front.log", "error.area.fullPeople", "error.lost"};
  if (std::ranges::find(SILENT, message) != std::end(SILENT)) return;
  _view->ShowErrorToast(message);
}

// ---- Locks

void CommonUIPresenter::Hold(BaseUIComponent& window, Canvases canvas, float alpha, bool fixedAlpha) {
  std::erase_if(_locks, [&](const Lock& lock) { return lock.Window == &window; });
  _locks.push_back({window, canvas, alpha, fixedAlpha});
  LockLocalScreen(int(canvas), alpha, fixedAlpha);
}

/// Ends a window's lock. If another open window locks the same canvas, its lock stays.
void CommonUIPresenter::Release(const BaseUIComponent& window) {
  const auto held = std::ranges::find_if(_locks, [&](const Lock& lock) { return lock.Window.Get() == &window; });
  if (held == _locks.end()) return;
  const Canvases canvas = held->Canvas;
  _locks.erase(held);
  const auto other = std::ranges::find(_locks, canvas, &Lock::Canvas);
  if (other == _locks.end()) UnlockLocalScreen(int(canvas));
  else LockLocalScreen(int(canvas), other->Alpha, other->FixedAlpha);
}

void CommonUIPresenter::OpenWindow(BaseUIComponent& window, Canvases canvas, float alpha, bool fixedAlpha) {
  Hold(window, canvas, alpha, fixedAlpha);
  window.Show();
}

void CommonUIPresenter::CloseWindow(BaseUIComponent& window) {
  window.Hide();
  Release(window);
}

/// Releases all locks except those of open windows.
void CommonUIPresenter::ReleaseLocks() {
  for (int i = 0; i <= int(Canvases::Share); ++i) UnlockLocalScreen(0);  // one lock at most for each canvas
  std::erase_if(_locks, [](const Lock& lock) { return !lock.Window || !lock.Window->IsActive(); });
  for (auto& lock : _locks) LockLocalScreen(int(lock.Canvas), lock.Alpha, lock.FixedAlpha);
}

// ---- Windows

/// Starts the game again. Before the touch at the title nobody is logged in, since new players have to accept the
/// terms.
void CommonUIPresenter::Restart() {
  if (Ask(ProjectScene::Main(), "IsAtTitle", false)) Pipe(ProjectScene::Main(), "GetVersion", false);
  else Pipe(ProjectScene::Main(), "Restart", true);
}

void CommonUIPresenter::ShowReloadView(bool autoReload) {
  RotateUtility::DenyPortrait();
  _view->HideLoading(false);  // nothing more will be received
  _view->ReloadView->Show();
  if (autoReload) Restart();
}

void CommonUIPresenter::ShowItemWindow(std::shared_ptr<BaseItemData> data, Vec2 position) {
  if (!data) return;
  _view->ItemWindow->SetData(*data);
  _view->ItemWindow->SetPosition(position);
  OpenWindow(*_view->ItemWindow, Canvases::Back, 0, true);
}

/// Locks the screen for the level-up window, which follows within two seconds. After five seconds the lock ends without
/// it.
void CommonUIPresenter::PrepareShowLevelUp() {
  Hold(*_view->LevelUpView, Canvases::Back, 0.5f);
  _view->LevelUpView->PrepareAvatar(Main().GetSelfAvatarData());
  _levelUpTimeout = After(*this, 5, [this] {
    if (_view->LevelUpView->IsActive()) return;
    Release(*_view->LevelUpView);
    PipeWakeIfNotRunning(ProjectScene::Quest(), "OnCompleteLevelUp");
  });
}

void CommonUIPresenter::ShowLevelUp(std::shared_ptr<UserLevelupData> data) {
  if (!data) return;
  _levelUpTimeout.Cancel();
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceLevelUp);
  const auto staminaMax = data->StaminaMax ? std::optional(data->StaminaMax->To) : std::nullopt;
  _view->LevelUpView->CloseButton->OnClick([this, staminaMax] { CloseLevelUp(staminaMax); });
  OpenWindow(*_view->LevelUpView, Canvases::Back, 0.5f);
  _view->LevelUpView->UpdateData(*data, Main().GetSelfAvatarData());
}

void CommonUIPresenter::CloseLevelUp(std::optional<int> staminaMax) {
  const auto stamina = Main().GetUserStamina();
  if (staminaMax && !(stamina && stamina->IsActiveUnlimitedStamina())) {
    Pipe(ProjectScene::Main(), "RecoveryStaminaWithDrop", *staminaMax, 0);
  }
  CloseWindow(*_view->LevelUpView);
  PipeWakeIfNotRunning(ProjectScene::Quest(), "OnCompleteLevelUp");
}

void CommonUIPresenter::ShowSystemRequirements() {
  _view->SystemRequirementsAlertWindow->UpdateText();
  OpenWindow(*_view->SystemRequirementsAlertWindow, Canvases::Loading, 0.5f);
}

void CommonUIPresenter::ShowInquiry(MailerSupport::ReqId reqId, const std::string& zovivuriId) {
  _view->InquiryView->MailButton->OnClick([this, reqId, zovivuriId] {
    MailerSupport::Instance().Open(reqId, zovivuriId,
                                   {*this, [this](const std::string& fault) { ShowErrorToast(fault); }},
                                   {*this, [this](const std::string& news) { _view->ShowToast(news); }});
  });
  OpenWindow(*_view->InquiryView, Canvases::Loading, 0.5f);
}

void CommonUIPresenter::ShowLeaveConfirm(const char* question) {
  _view->LeaveConfirm->SetText(question);
  _view->Loading->ShowResourceDownloadWindow();  // hides the loading animal, which would be drawn above this window
  OpenWindow(*_view->LeaveConfirm, Canvases::Webview, 0.5f);
}

/// Returns whether changes of the garden would be lost if the game ended now.
bool CommonUIPresenter::IsGardenUnsaved() const {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  // The book of designs opens only after saving.
  const bool isFurnishing = IsFurnishing(mode) && mode != SelectMode::Design;
  const MethodName mayLose = isFurnishing ? MethodName("IsEditUnsaved") : MethodName("IsSaveLate");
  return Ask(ProjectScene::Area(), mayLose, false);
}

/// Called when the player closes the program's window. Returns true if it first asks whether unsaved changes may be
/// lost. A second attempt closes the program.
bool CommonUIPresenter::AskBeforeLoss() {
  if (_view->LeaveConfirm->IsActive() || !IsGardenUnsaved()) return false;
  ShowLeaveConfirm("もようがえを 保存しないで\nゲームを おわりますか？");
  return true;
}

void CommonUIPresenter::ShowPcTransferView() {
  if (!_pcMigrateCompleteData) return;
  OpenWindow(*_view->PcItemTransferView, Canvases::Back, 0.5f);
  _view->PcItemTransferView->UpdateData(*_pcMigrateCompleteData);
}

void CommonUIPresenter::HidePcTransferView() {
  _pcMigrateCompleteData = nullptr;
  CloseWindow(*_view->PcItemTransferView);
}

/// Asks before a large download. The answer goes to the scene that asked.
void CommonUIPresenter::ShowResourceDownLoadConfirmWindow(const std::string& size, const std::string& type) {
  struct Way {
    std::string_view Type;
    ProjectScene& Scene;
    MethodName Execute, Cancel;
  };
  const Way ways[]{
      {"Init", ProjectScene::StartUI(), "ExcuteDownloadInitAssets", "CancelDownloadInitAssets"},
      {"AreaEnter", ProjectScene::Area(), "ExcuteDownloadFurniture", "CancelDownloadFurniture"},
      {"FishingAreaEnter", ProjectScene::Fishing(), "ExcuteDownloadFurniture", "CancelDownloadFurniture"},
  };
  auto& window = *_view->ResourceDownLoadConfirmWindow;
  for (const Way& way : ways) {
    if (way.Type != type) continue;
    const auto answer = [this, &scene = way.Scene](const MethodName& method) {
      return [this, &scene, method] {
        Pipe(scene, method);
        HideResourceDownLoadConfirmWindow();
      };
    };
    window.ExecuteButton->OnClick(answer(way.Execute));
    window.CancelButton->OnClick(answer(way.Cancel));
  }
  _view->Loading->ShowResourceDownloadWindow();
  window.UpdateSize(size);
  OpenWindow(window, Canvases::Loading, 0.5f);
}

void CommonUIPresenter::HideResourceDownLoadConfirmWindow() {
  _view->Loading->HideResourceDownloadWindow();
  CloseWindow(*_view->ResourceDownLoadConfirmWindow);
}

// ---- Web pages and pictures

void CommonUIPresenter::OpenPage(std::string_view setting) { _view->OpenLink(Settings::Text(setting)); }

void CommonUIPresenter::ShowZamuLoginPage(bool isStart) {
  if (!_view->AuthWebView) {
    _view->CreateZamuAuthPage();
    _view->AuthWebView->SuccessMolnAuth = [this, isStart] {
      _view->HideZamuLoginPage();
      Pipe(ProjectScene::StartUI(), "SuccessMolnAuth", isStart);
    };
    _view->AuthWebView->FailMolnAuth = [this] {
      _view->HideZamuLoginPage();
      ShowErrorToast("認証に失敗しました");
      WebPage::ClearCookies();
    };
  }
  _view->AuthWebView->ShowZamuLoginPage();
}

void CommonUIPresenter::CaptureRawForLocalSave(TextureRef texture) {
  _view->HideErrorToast();
  Start(*this, [this, texture]() -> Task<> {
    const auto done = co_await Try(_view->CaptureRawForLocalSave(texture));
    if (done) co_return;
    Log::Exception(done.Error, this);
    ShowErrorToast("シェア画像の準備に失敗しました");
  });
}

REGISTER_COMPONENT(CommonUIPresenter);

}  // namespace Halvo
