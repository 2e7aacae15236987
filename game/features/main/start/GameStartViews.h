#pragma once
#include "game/ui/toolkit/YRRadioButtons.h"
#include "game/ui/windows/ConfortSetting.h"

namespace Halvo {

/// Terms of use. New players can accept them; others can only read them.
class GameStartView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& SubmitButton() const { return *_submitButton; }
  void ShowTermsOfService();
  void ShowStart() { _termsOfServiceContainer->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleText, _closeButton, _termsOfServiceContainer, _termsOfServiceBackground, _cancelButton);
    FIELDS(field, _submitButton, _scroll, _privacyPolicyText);
  }

 private:
  WeakRef<YRText> _titleText, _privacyPolicyText;
  WeakRef<YRThickButton> _closeButton, _cancelButton, _submitButton;
  WeakRef<BaseUIComponent> _termsOfServiceContainer;
  WeakRef<YRImage> _termsOfServiceBackground;
  WeakRef<YRScroll> _scroll;
};

/// Settings for devices on which the game runs badly: reduced quality, or downloading all content again.
class FailGameStartView final : public BaseUIComponent {
 public:
  Callback<void()> UpdateResolution;

  YRThickButton& CacheClearButton() const { return *_cacheClearButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize();
  void ShowTop();
  /// Selects an entry without calling a handler.
  void SetConfortRadio(const std::string& key) { _confortRadioButtonsController->SelectRadioButton(key); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _backButton, _topContainer, _cacheClearButton, _confortSettingContainer);
    FIELDS(field, _confortRadioButtonsController, _confortCustomButton, _confortSettingView, _closeButton);
    FIELDS(field, _confortSettingCompleteWindow);
  }

 private:
  void OnSelectConfortRadio(const std::string& key);
  /// Sets all six quality settings.
  void ControlConfort(const std::string& mode, bool saves);
  void ShowConfortSetting();

  WeakRef<YRText> _title;
  WeakRef<YRThickButton> _backButton, _cacheClearButton, _confortCustomButton, _closeButton;
  WeakRef<BaseUIComponent> _topContainer, _confortSettingContainer;
  WeakRef<YRRadioButtonsController> _confortRadioButtonsController;
  WeakRef<ConfortSettingView> _confortSettingView;
  WeakRef<ConfortSettingCompleteWindow> _confortSettingCompleteWindow;
};

}  // namespace Halvo
