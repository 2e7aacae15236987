#include "game/features/main/start/MigrationView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {

void MigrationView::Initialize() {
  for (auto& field : {_idInputField, _passwordInputField}) field->OnValueChanged = [this] { ValidateIdAndPass(); };
  _executeButton->OnClick([this] { OnSubmit(); });
  _window->OnBackAction = [this] { ShowMigrationWayView(); };
  _window->OnCloseAction = [this] { OnClose(); };
  _window->Initialize();
  _migrationWayView->Initialize();
  _migrationWayView->SetTokenButtnoLabel("機種変更IDで移行する");
  _migrationWayView->Hide();
  ValidateIdAndPass();
}

void MigrationView::ValidateIdAndPass() {
  const bool isGood =
      !_idInputField->GetInputText().empty() && MigrationPrepareView::IsPassword(_passwordInputField->GetInputText());
  isGood ? _executeButton->Enable() : _executeButton->Disable();
}

void MigrationView::ApplyAccountMigration() {
  _executeButton->Disable();  // disabled until the answer arrives
  const auto complete = [this] {
    ValidateIdAndPass();
    OnCompleteMigration();
    OnClose();
  };
  const auto fail = [this](const QNB::DTO::Error& error) {
    // Clears a refused password, since the next one would be added to it unseen. An unanswered one may be right.
    if (error.message.starts_with("migration.")) _passwordInputField->SetInputText("");
    ValidateIdAndPass();
    OnErrorMigration(error.message);
  };
  NativePlatformManager::Instance().ApplyAccountMigration(
      _idInputField->GetInputText(), _passwordInputField->GetInputText(), {*this, complete}, {*this, fail});
}

void MigrationView::Show() {
  if (UserSettings::UserStatus == "new" || !LocalPreferences::IsEndTutorial.Get()) ZamuButton->Hide();
  ShowMigrationWayView();
  BaseUIComponent::Show();
}

void MigrationView::ShowMigrationWayView() {
  _confirmPanel->Hide();
  _tokenExcuteContainer->Hide();
  _window->HideBackButton();
  _window->SetTitle("データ移行");
  const auto state = NativePlatformManager::Instance().SocialAccountLinkState();
  const bool canLink = state == SocialAccountLinkState::NOT_CONNECT || state == SocialAccountLinkState::USER_DIFFER;
  canLink ? _migrationWayView->EnableAccountLinkButton() : _migrationWayView->DisableAccountLinkButton();
  _migrationWayView->Show();
  _otherWays->Show();
}

void MigrationView::ShowTokenMigrationView() {
  _passwordInputField->SetInputText("");  // otherwise the player would add to a password that can't be seen
  ValidateIdAndPass();
  _confirmPanel->Hide();
  _tokenExcuteContainer->Show();
  _window->ShowBackButton();
  _window->SetTitle("機種変更ID/パスワードで移行");
  _migrationWayView->Hide();
  _otherWays->Hide();  // the execute button is at the same place
}

REGISTER_COMPONENT(MigrationView);
REGISTER_COMPONENT(ATTConfirmView);

}  // namespace Halvo
