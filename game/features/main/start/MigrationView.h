#pragma once
#include "game/ui/windows/MigrationViews.h"

namespace Halvo {

/// Moves a garden from another phone to this one.
class MigrationView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> ZamuButton;
  WeakRef<YRBaseButton> UnInstallAlertButton;
  Callback<void()> OnClose, OnCompleteMigration;
  Callback<void(const std::string& reason)> OnErrorMigration;
  /// Called when the player has entered ID and password.
  Callback<void()> OnSubmit;

  Halvo::MigrationWayView& MigrationWayView() const { return *_migrationWayView; }
  YRThickButton& ConfirmOKButton() const { return *_confirmOKButton; }
  void Initialize();
  void Show() override;
  void ShowMigrationWayView();
  void ShowTokenMigrationView();
  /// Fetches the garden with the entered ID and password.
  void ApplyAccountMigration();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _window, _idInputField, _passwordInputField, _executeButton, _confirmPanel, _confirmOKButton);
    FIELDS(field, ZamuButton, UnInstallAlertButton, _migrationWayView, _tokenExcuteContainer, _otherWays);
  }

 private:
  void ValidateIdAndPass();

  WeakRef<YRWindow> _window;
  WeakRef<YRInputField> _idInputField, _passwordInputField;
  WeakRef<YRThickButton> _executeButton, _confirmOKButton;
  WeakRef<BaseUIComponent> _confirmPanel, _tokenExcuteContainer, _otherWays;
  WeakRef<Halvo::MigrationWayView> _migrationWayView;
};

/// Explains the question that the phone itself will ask about advertising.
class ATTConfirmView final : public BaseUIComponent {
 public:
  YRBaseButton& SubmitButton() const { return *_submitButton; }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _submitButton);
  }

 private:
  WeakRef<YRBaseButton> _submitButton;
};

}  // namespace Halvo
