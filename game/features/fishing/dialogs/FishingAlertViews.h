#pragma once
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// A word of warning. In layouts the two kinds are "fishing/ChumAlert" and "fishing/ShellAlert".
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

/// While chum is in the water.
class FishingChumAlertView final : public FishingAlertView {
 public:
  /// It works there, and nowhere else. The player may leave all the same.
  void ShowAreaEnter(const std::string& areaName);
  void ShowUseChum();
  void ShowUseChumOtherArea(const std::string& areaName);
};

class FishingShellAlertView final : public FishingAlertView {
 public:
  /// Fish that the last one called are still there. It may be used all the same.
  void ShowUseShell();
};

}  // namespace Halvo
