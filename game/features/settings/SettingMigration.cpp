// SettingPresenter: moving the garden to another device.
#include "game/core/services/PlayerReason.h"
#include "game/core/services/UserSettings.h"
#include "game/features/settings/SettingPresenter.h"

namespace Halvo {

using LinkState = SocialAccountLinkState;

static NativePlatformManager& Platform() { return NativePlatformManager::Instance(); }

void SettingPresenter::ConnectMigration() {
  _view->MigrationWayView().OnClickAccountLinkButton = [this] { ShowPage(SettingType::AccountLink); };
  _view->MigrationWayView().OnClickTokenButton = [this] { ShowMigration(); };

  MigrationPrepareView& prepare = _view->Migration();
  prepare.OnClose = [this] { HideMigration(); };
  prepare.OnCompleteMigration = [this] { ShowErrorToast("機種変更IDの発行に成功しました。"); };
  prepare.OnErrorMigration = [this](const NativePlatformManager::Error& error) {
    // Without an answer, nobody knows which password is valid now.
    const bool isUncertain = NativePlatformManager::IsUnreachable(error);
    ShowErrorToast(isUncertain ? "発行できたか わかりません。\nもう一度「発行する」を おしてください。"
                               : ReasonForPlayers(error.message, "機種変更IDの発行に失敗しました。"));
  };
  prepare.ConfirmOKButton().OnClick([this] { ShowMigrationWayView(); });
  prepare.ZamuButton->OnClick([this] {
    HideMigration();
    PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowZamuLoginPage", false);
  });

  const auto over = [this](auto show) {
    _question.Open(_view->AccountLinkPopup(), MIDDLE);
    show(_view->AccountLinkPopup());
  };
  _view->AccountLinkView().OnClickPrepareButton = [over] {
    const LinkState state = Platform().SocialAccountLinkState();
    if (state == LinkState::NOT_CONNECT) over([](auto& popup) { popup.ShowDescription(false, nullptr, true); });
    if (state == LinkState::USER_DIFFER) over([](auto& popup) { popup.ShowComfirmOverwritePrepare(nullptr, true); });
  };
  _view->AccountLinkView().OnClickMigrationButton = [over] {
    if (Platform().SocialAccountLinkState() != LinkState::USER_DIFFER) return;
    over([](auto& popup) { popup.ShowComfirmOverwriteMigration(false, true); });
  };
  AccountLinkPopup& popup = _view->AccountLinkPopup();
  popup.OnPrepare = [this](bool overwrite, const Callback<void()>&) {
    Start(*this, ExcuteAccountLinkPrepare(overwrite));
  };
  popup.OnMigration = [this] { Start(*this, ExcuteAccountLinkMigration()); };
  popup.OnClose = [this] { _question.Close(); };
  _view->ZamuLinkNoticeView().OnExcute = [this] { _question.Close(); };
}

void SettingPresenter::StartMigration() {
  YRThickButton& zamu = *_view->Migration().ZamuButton;
  const bool isLinked = UserSettings::UserStatus.empty() || UserSettings::UserStatus == "zamu";
  zamu.SetText(isLinked ? "Zamu連携済み" : "Zamu連携");
  if (isLinked) {
    zamu.Disable();
    zamu.BaseImage->SetColor(0xE7C596);
    zamu.SetTextColor(0xA0A0A0);
  } else {
    zamu.Enable();
  }
  ShowMigrationWayView();
}

void SettingPresenter::ShowMigrationWayView() {
  HideMigration();
  UpdateAccountLinkButton();
  ShowPage(SettingType::MigrationWay);
}

void SettingPresenter::UpdateAccountLinkButton() {
  const LinkState state = Platform().SocialAccountLinkState();
  const bool isUsable = state == LinkState::NOT_CONNECT || state == LinkState::USER_DIFFER;
  isUsable ? _view->MigrationWayView().EnableAccountLinkButton() : _view->MigrationWayView().DisableAccountLinkButton();
  if (state == LinkState::NOT_CONNECT) _view->AccountLinkView().DisableMigrationButton();
  if (state == LinkState::USER_DIFFER) _view->AccountLinkView().EnableMigrationButton();
}

void SettingPresenter::ShowMigration() {
  _question.Open(_view->Migration(), MIDDLE);
  _view->Migration().HideConfirmPanel();
}

void SettingPresenter::HideMigration() {
  if (_view->Migration().IsActive()) _question.Close();
}

void SettingPresenter::LinkZamu() {
  if (!Main().IsTutorial()) return PipeWakeIfNotRunning(ProjectScene::StartUI(), "ShowZamuLoginPage", false);
  _question.Open(_view->ZamuLinkNoticeView(), MIDDLE);
}

Task<> SettingPresenter::ExcuteAccountLinkPrepare(bool overwrite) {
  AccountLinkPopup& popup = _view->AccountLinkPopup();
  popup.SetBusy(true);
  const auto linked = co_await Try(Platform().CreateMigration(overwrite));
  popup.SetBusy(false);
  if (!linked) co_return;
  ShowMigrationWayView();
  popup.ShowCompletePrepare(nullptr, true);
}

Task<> SettingPresenter::ExcuteAccountLinkMigration() {
  AccountLinkPopup& popup = _view->AccountLinkPopup();
  popup.SetBusy(true);
  const auto moved = co_await Try(Platform().ApplyMigration());
  popup.SetBusy(false);
  if (moved) Pipe(ProjectScene::Main(), "Restart", true);
}

}  // namespace Halvo
