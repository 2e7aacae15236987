#pragma once
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Base class of the warnings. Layouts use the templates "fishing/ChumAlert" and "fishing/ShellAlert".
class FishingAlertView : public BaseUIComponent {
 public:
  YRBaseButton& SubmitButton() const { return *_submitButton; }
  YRBaseButton& CancelButton() const { return *_cancelButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _submitButton, _cancelButton, _descriptionText, _warnText);
  }

 protected:
  void ShowQuestion(std::string text, std::string warning = {});
  void ShowNotice(std::string text);

 private:
  void Show(std::string text, std::string warning, float width, float buttonX);
  using BaseUIComponent::Show;

  WeakRef<YRBaseButton> _submitButton, _cancelButton;
  WeakRef<YRText> _descriptionText, _warnText;
};

/// Warnings while chum is active.
class FishingChumAlertView final : public FishingAlertView {
 public:
  /// Asks whether to leave the spot `areaName`, where the chum works.
  void ShowAreaEnter(const std::string& areaName);
  void ShowUseChum();
  void ShowUseChumOtherArea(const std::string& areaName);
};

class FishingShellAlertView final : public FishingAlertView {
 public:
  /// Asks whether to use another shell although fish called by the last one are still there.
  void ShowUseShell();
};

}  // namespace Halvo
