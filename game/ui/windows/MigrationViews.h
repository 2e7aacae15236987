#pragma once
// Pages for moving a garden to another phone, either with an id and a password or with an account of the phone's maker.
#include "game/platform/NativePlatformManager.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Page to choose one of the two methods.
class MigrationWayView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickAccountLinkButton, OnClickTokenButton;

  void Initialize();
  void EnableAccountLinkButton();
  /// Disables the button and shows the reason as its text.
  void DisableAccountLinkButton();
  void SetTokenButtnoLabel(std::string label) { _tokenButton->SetText(std::move(label)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _accountLinkButton, _tokenButton);
  }

 private:
  WeakRef<YRThickButton> _accountLinkButton, _tokenButton;
};

/// Page on the old phone that shows the migration id and registers a password chosen by the player.
class MigrationPrepareView final : public BaseUIComponent {
 public:
  using Error = NativePlatformManager::Error;
  WeakRef<YRThickButton> ZamuButton;
  Callback<void()> OnClose, OnCompleteMigration;
  Callback<void(const Error&)> OnErrorMigration;

  /// Returns whether the text has 6 to 12 characters.
  static bool IsPassword(std::string_view text);

  YRThickButton& ConfirmOKButton() const { return *_confirmOKButton; }
  void Initialize();
  void Show() override;
  void HideConfirmPanel() { _confirmPanel->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _window, _idText, _copyButton, _copyCompleteBalloon, _passwordPrepareInputField,
           _passwordPrepareConfirmInputField, _prepareButton, _confirmPanel, _confirmOKButton, ZamuButton);
  }

 private:
  void ValidatePreparePassword();
  void CopyId();
  void CreateAccountMigration();
  void SetId(std::string id);

  WeakRef<YRWindow> _window;
  WeakRef<YRText> _idText;
  WeakRef<YRBaseButton> _copyButton;
  WeakRef<YRImage> _copyCompleteBalloon;
  WeakRef<YRInputField> _passwordPrepareInputField, _passwordPrepareConfirmInputField;
  WeakRef<YRThickButton> _prepareButton, _confirmOKButton;
  WeakRef<BaseUIComponent> _confirmPanel;
  std::string _id;  // migration id; empty until the account service has sent it
  ScopedSubscription _copied;
};

/// Page for linking the garden to an account, or for loading the garden that is linked to it.
class AccountLinkView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickPrepareButton, OnClickMigrationButton;

  void Initialize();
  void EnableMigrationButton() { _migrationButton->Enable(); }
  void DisableMigrationButton() { _migrationButton->Disable(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _description, _prepareButton, _migrationButton);
  }

 private:
  WeakRef<YRText> _title, _description;
  WeakRef<YRThickButton> _prepareButton, _migrationButton;
};

}  // namespace Halvo
