#include "game/features/main/start/StartUIPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/MailerSupport.h"
#include "game/core/services/PlayerReason.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/VeskClock.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/LocalAccount.h"

namespace Halvo {

using LinkState = SocialAccountLinkState;

constexpr int FRONT = int(SceneCanvas::StartUI::TitleFront);
constexpr float DIM = 0.5f;

static NativePlatformManager& Platform() { return NativePlatformManager::Instance(); }
/// Returns whether the player has linked an account of the older service.
static bool IsZamu() { return UserSettings::UserStatus.empty() || UserSettings::UserStatus == "zamu"; }

void StartUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  ConnectWindows();
  ConnectMigration();
  ConnectAccountLink();
  CreateTitle();
}

// ---- Title

TitleView& StartUIPresenter::CreateTitle() {
  if (TitleView* const title = _view->StartView()) return *title;
  TitleView& title = _view->CreateTitleView();
  const TitleViewFrontContent& front = title.Content();
  front.StartButton().OnClick([this] {
    if (!_isErrorAppOpen) {
      _starting = Start(*this, OnClickStartButton());
      return;
    }
    Title().HideUIMotion(true);  // the buttons would be visible behind the loading text
    Pipe(ProjectScene::Main(), "GetVersion", false);
  });
  front.FailGameStartButton().OnClick([this] {
    _view->FailGameStart().ShowTop();  // the window may have been closed while its second page was open
    _view->FailGameStart().SetConfortRadio(LocalPreferences::ConfortSetting.Get());
    Open(_view->FailGameStart());
  });
  title.ShowTerms = [this] { ShowTermsOfServiceView(); };
  title.ShowSystemRequirements = [this] { PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowSystemRequirements"); };
  title.ShowMigration = [this] { ShowMigration(); };
  title.ShowInquiry = [this] {
    PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowInquiry", MailerSupport::ReqId::Top, "");
  };
  return title;
}

void StartUIPresenter::ShowUIMotion(std::string key) {
  AppLogger::Instance().Debug("Show StartUI Motion: ", key);
  Engine::Log::Breadcrumb("Init", {{"key", "StartUIPresenter.ShowUIMotion"}, {"mode", key}});
  PipeWakeIfNotRunning(ProjectScene::CommonUI(), "HideLoading", false);
  if (key == "normal") CloseFirstSteps();
  CreateTitle().ShowUIMotion(key);
}

/// Called when the player has entered a garden.
void StartUIPresenter::HideTitleView() {
  _view->DestroyTitleView();
  CloseFirstSteps();
}

/// Closes windows that a lost connection or a maintenance has left open.
void StartUIPresenter::CloseFirstSteps() {
  for (BaseUIComponent* window : std::initializer_list<BaseUIComponent*>{&_view->GameStart(), _view->AvatarCreate()}) {
    if (window && window->IsActive()) CloseWindow(*window);
  }
}

void StartUIPresenter::MorningSE() {
  constexpr double LATER = 0.74;
  _morningSeObserver.Cancel();
  const int hour = Time::Split(DateTimeUtility::JSTNow()).Hour;
  if (hour < 5 || hour > 7) return;
  _morningSeObserver = After(*this, LATER, [] { SoundManager::Instance().PlaySe(SoundConstant::SoundSorceBird); });
}

// ---- The touch that starts the game

Task<> StartUIPresenter::OnClickStartButton() {
  Title().HideUIMotion(true);
  const auto begun = co_await Try(BeginGame());
  if (!begun.Error) co_return;
  Log::Exception(begun.Error, this);
  ReShowTitle();
}

Task<> StartUIPresenter::BeginGame() {
  if (_download.IsCancelled()) co_return _download.Begin(true, UserSettings::UserCode.empty());
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceSplash);
  MorningSE();
  if (Platform().SocialAccountLinkState() == LinkState::FAILED) co_await Platform().UpdateSocialAccountLinkState();
  AccountLinkPopup& popup = _view->AccountLink();
  const std::string status = UserSettings::UserStatus;
  if (LocalAccount::IS_LOST.Get()) {  // checked first, since the server may give new players a garden at once
    Open(_view->LostGardenPanel());
  } else if (status == "new") {
    const auto showTerms = [this] {
      ShowTermsOfServiceView();
      if (std::exchange(_hasAgreed, false)) SubmitTerms();
    };
    const LinkState state = Platform().SocialAccountLinkState();
    if (state != LinkState::USER_DIFFER && state != LinkState::NOT_CONNECT) co_return showTerms();
    LockLocalScreen(FRONT, DIM);
    if (state == LinkState::USER_DIFFER) popup.ShowComfirmMigration(true, showTerms, false);
    else popup.ShowDescription(true, showTerms, false);
  } else if (Platform().CheckAccountLinking()) {
    LockLocalScreen(FRONT, DIM);
    popup.ShowDescription(
        true, [this, status] { Login(status); }, false);
  } else {
    Login(status);
  }
}

void StartUIPresenter::Login(std::string userStatus) {
  constexpr double BEFORE_LOGIN = 0.2;
  const auto succeed = [this] { Pipe(ProjectScene::Main(), "SuccessPlatformLogin"); };
  if (userStatus == "zamu") return succeed();
  if (userStatus != "tessel") return;
  // The loading screen stays until the garden, or the window with the error, hides it.
  LoadingScreenLock(Main(), TipsType::TesselLogin).Detach();
  After(*this, BEFORE_LOGIN, succeed);
}

// ---- Windows over the title

void StartUIPresenter::Open(BaseUIComponent& window) {
  LockLocalScreen(FRONT, DIM);
  window.Show();
}

void StartUIPresenter::CloseWindow(BaseUIComponent& window) {
  window.Hide();
  UnlockLocalScreen(FRONT);
}

void StartUIPresenter::ConnectWindows() {
  _view->Prologue().OnPrologueEnd = [this] { _view->Prologue().Hide(); };

  GameStartView& terms = _view->GameStart();
  const auto closeTerms = [this] {
    CloseWindow(_view->GameStart());
    ReShowTitle();
  };
  terms.CloseButton().OnClick(closeTerms);
  terms.CancelButton().OnClick(closeTerms);
  terms.SubmitButton().OnClick([this] { SubmitTerms(); });

  FailGameStartView& fail = _view->FailGameStart();
  fail.CloseButton().OnClick([this] { CloseWindow(_view->FailGameStart()); });
  fail.CacheClearButton().OnClick([this] {
    CloseWindow(_view->FailGameStart());
    Pipe(ProjectScene::Main(), "ClearContentCache");
    _download.Begin(true, false);
  });
  fail.UpdateResolution = [this] { Pipe(ProjectScene::Main(), "UpdateResolution", false); };

  YRConfirmWindow& lost = _view->LostGardenPanel();
  lost.Initialize();
  lost.OnCancel = [this] {
    LocalAccount::IS_LOST.Set(false);
    CloseWindow(_view->LostGardenPanel());
    _starting = Start(*this, OnClickStartButton());
  };
  lost.OnExcute = [this] {
    CloseWindow(_view->LostGardenPanel());
    ShowMigration();
  };

  _view->ATTConfirm().SubmitButton().OnClick([this] {
    LocalPreferences::IsShowedATTPanel.Set(true);
    _view->ATTConfirm().Hide();
  });
}

void StartUIPresenter::ShowTermsOfServiceView() {
  Open(_view->GameStart());
  _view->GameStart().ShowTermsOfService();
}

void StartUIPresenter::SubmitTerms() {
  if (_download.IsCancelled()) {  // the game can't start without the download, so ask again
    _hasAgreed = true;
    CloseWindow(_view->GameStart());
    return _download.Begin(true, true);
  }
  LoadingScreenLock(Main()).Detach();  // loading screen until the avatars are loaded
  _view->GameStart().Hide();
  _view->GameStart().SubmitButton().Disable();
  Main().OpenClient();
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Tutorial_Start);
  _creation.ShowAvatarCreateView();
}

/// Called when the server knows no avatar of this player, also again after a reconnect.
void StartUIPresenter::ShowStartView() {
  _view->GameStart().ShowStart();
  _creation.ShowAvatarCreateView();
}

// ---- Moving a garden to this phone

void StartUIPresenter::ShowMigration() {
  MigrationView& migration = _view->Migration();
  const bool isZamu = IsZamu();
  YRThickButton& zamu = *migration.ZamuButton;
  zamu.SetText(isZamu ? "Zamu連携済み" : "PC版トブヴェスクの引き継ぎ");
  isZamu ? zamu.Disable() : zamu.Enable();
  if (isZamu) {
    zamu.BaseImage->SetColor(0xE7C596);
    zamu.SetTextColor(0xA0A0A0);
  }
  isZamu ? migration.UnInstallAlertButton->Show() : migration.UnInstallAlertButton->Hide();
  Open(migration);
}

void StartUIPresenter::HideMigration() {
  if (!_view->Migration().IsActive()) return;
  CloseWindow(_view->Migration());
}

void StartUIPresenter::ConnectMigration() {
  MigrationView& migration = _view->Migration();
  migration.OnClose = [this] {
    HideMigration();
    ReShowTitle();
  };
  migration.ConfirmOKButton().OnClick([&migration] { migration.ShowMigrationWayView(); });
  migration.ZamuButton->OnClick([this] {
    HideMigration();
    if (UserSettings::UserStatus == "tessel") ShowZamuLoginPage(false);
    else _starting = Start(*this, OnClickStartButton());
  });
  migration.OnSubmit = [this, &migration] {
    if (UserSettings::UserStatus == "new") return migration.ApplyAccountMigration();
    _view->AccountLink().ShowComfirmOverwriteById([&migration] { migration.ApplyAccountMigration(); }, true);
  };
  migration.OnCompleteMigration = [this] { Pipe(ProjectScene::Main(), "CompleteMigration"); };
  migration.OnErrorMigration = [this](const std::string& reason) {
    const std::string text = reason == "migration.blocked"
                                 ? "パスワードを 5回 まちがえました。1時間後に もう一度 お試しください。"
                             : reason.starts_with("migration.") || reason == "api.invalidParameter"
                                 ? "データ移行に失敗しました。機種変更IDとパスワードをお確かめください。"
                                 : ReasonForPlayers(reason, "通信環境の良い場所で再度お試しください");
    PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowErrorToast", text);
  };
  migration.MigrationWayView().OnClickTokenButton = [&migration] { migration.ShowTokenMigrationView(); };
  migration.MigrationWayView().OnClickAccountLinkButton = [this] {
    AccountLinkPopup& popup = _view->AccountLink();
    if (Platform().SocialAccountLinkState() == LinkState::USER_DIFFER) popup.ShowComfirmOverwriteMigration(true, true);
    else popup.ShowNeedPrepare(true);
  };

  // This window opens over the migration window, which has locked the title already.
  YRConfirmWindow& notice = _view->UnInstallAlertPanel();
  migration.UnInstallAlertButton->OnClick([&notice] { notice.Show(); });
  notice.Initialize();
  notice.OnCancel = [&notice] { notice.Hide(); };
}

void StartUIPresenter::ConnectAccountLink() {
  AccountLinkPopup& popup = _view->AccountLink();
  popup.OnPrepare = [this](bool overwrite, const Callback<void()>& complete) {
    Start(*this, ExcuteAccountLinkPrepare(overwrite, complete));
  };
  popup.OnMigration = [this] { Start(*this, ExcuteAccountLinkMigration()); };
  popup.OnCreateNewUserIgnoreMigration = [this] { ShowTermsOfServiceView(); };
  popup.OnClose = [this] { CloseAccountLink(); };
}

void StartUIPresenter::CloseAccountLink() {
  _view->AccountLink().Hide();
  if (!_view->Migration().IsActive()) UnlockLocalScreen(FRONT);
}

Task<> StartUIPresenter::ExcuteAccountLinkPrepare(bool overwrite, Callback<void()> completeHandler) {
  AccountLinkPopup& popup = _view->AccountLink();
  popup.SetBusy(true);
  const auto linked = co_await Try(Platform().CreateMigration(overwrite));
  popup.SetBusy(false);
  if (linked) co_return popup.ShowCompletePrepare(completeHandler, false);
  ShowFailedSignIn(linked.Error);
}

Task<> StartUIPresenter::ExcuteAccountLinkMigration() {
  AccountLinkPopup& popup = _view->AccountLink();
  popup.SetBusy(true);
  const auto moved = co_await Try(Platform().ApplyMigration());
  popup.SetBusy(false);
  if (!moved) co_return ShowFailedSignIn(moved.Error);
  const auto restart = [this] {
    HideMigration();
    Pipe(ProjectScene::Main(), "GetVersion", false);
  };
  popup.ShowCompleteMigration(restart, _view->Migration().IsActive());
}

void StartUIPresenter::ShowFailedSignIn(const std::exception_ptr& error) {
  Pipe(ProjectScene::CommonUI(), "ShowErrorToast", ReasonForPlayers(MessageOf(error), "認証に失敗しました"));
}

void StartUIPresenter::ShowZamuLoginPage(bool isStart) {
  PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowZamuLoginPage", isStart);
}

void StartUIPresenter::SuccessMolnAuth(bool isStart) {
  if (isStart) Pipe(ProjectScene::Main(), "SuccessPlatformLogin");
  else Pipe(ProjectScene::Main(), "Restart", true);
}

// ---- Methods for other scenes

void StartUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("ShowStart", [this] { CreateTitle(); });
  methods.Add("ErrorAppOpen", [this] { _isErrorAppOpen = true; });
  methods.Add("ResetErrorAppOpen", [this] { _isErrorAppOpen = false; });
  methods.Add("ShowUIMotion", *this, &StartUIPresenter::ShowUIMotion);
  methods.Add("StartDownLoad", [this](bool isNew) { _download.Begin(false, isNew); });
  methods.Add("ReTryStartDownLoad", [this](bool isNew) { _download.Begin(true, isNew); });
  methods.Add("ExcuteDownloadInitAssets", [this] { _download.SetContinue(true); });
  methods.Add("CancelDownloadInitAssets", [this] { _download.SetContinue(false); });
  methods.Add("ShowStartView", *this, &StartUIPresenter::ShowStartView);
  methods.Add("ShowZamuStep", _creation, &AvatarCreation::ShowZamuStep);
  methods.Add("ResumeUserStart", _creation, &AvatarCreation::Resume);
  methods.Add("HideTitleView", *this, &StartUIPresenter::HideTitleView);
  methods.Add("ShowZamuLoginPage", *this, &StartUIPresenter::ShowZamuLoginPage);
  methods.Add("SuccessMolnAuth", *this, &StartUIPresenter::SuccessMolnAuth);
}

void StartPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  PipeWakeIfNotRunning(ProjectScene::CommonUI(), "HideLoading", true);
}

REGISTER_COMPONENT(StartUIPresenter);
REGISTER_COMPONENT(StartPresenter);

}  // namespace Halvo
