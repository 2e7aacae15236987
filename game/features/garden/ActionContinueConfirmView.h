#pragma once
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Window that asks the player to confirm ending garden editing or removing plants.
class ActionContinueConfirmView final : public BaseUIComponent {
 public:
  using Action = Callback<void()>;

  struct Question {
    std::string Message, CancelText, DecideText, Alert;
    bool CanClose = false;        // whether a button closes the window without an answer
    bool IsPlantRemoval = false;  // shows the "don't ask again" checkbox
  };

  Callback<void(const Action&)> OnSelectedAction;

  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize();
  void UpdateData(Action onCancel, Action onContinue, const Question& question);
  bool CheckedAlertPlantRemove() const { return _checkboxAlertPlantRemove->IsSelected(); }
  void UncheckedAlertPlantRemove() { _checkboxAlertPlantRemove->Unselect(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _descriptionText, _alertText, _cancelButton, _continueButton, _closeButton,
           _checkboxAlertPlantRemove);
  }

 private:
  WeakRef<YRText> _descriptionText, _alertText;
  WeakRef<YRThickButton> _cancelButton, _continueButton, _closeButton;
  WeakRef<YRCheckBox> _checkboxAlertPlantRemove;
  Action _onCancel, _onContinue;
};

}  // namespace Halvo
