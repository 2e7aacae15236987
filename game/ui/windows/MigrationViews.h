#pragma once
// Two ways to take a garden along to another phone: by an id with a password, and by an account with the phone's maker.
#include "game/platform/NativePlatformManager.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Which of the two.
class MigrationWayView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickAccountLinkButton, OnClickTokenButton;

  void Initialize();
  void EnableAccountLinkButton();
  /// Says why.
  void DisableAccountLinkButton();
  void SetTokenButtnoLabel(std::string label) { _tokenButton->SetText(std::move(label)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _accountLinkButton, _tokenButton);
  }

 private:
  WeakRef<YRThickButton> _accountLinkButton, _tokenButton;
};

/// On the old phone: shows the id, and registers the password that the player makes up.
class MigrationPrepareView final : public BaseUIComponent {
 public:
  using Error = NativePlatformManager::Error;
  WeakRef<YRThickButton> ZamuButton;
  Callback<void()> OnClose, OnCompleteMigration, OnErrorMigration;

  /// From 6 to 12 characters.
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
  std::string _id;  // none until the service has told it
  ScopedSubscription _copied;
};

/// Linking the garden to the account, or getting the one that is linked to it.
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
