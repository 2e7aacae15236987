#pragma once
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// To begin with the account of the web, or as somebody new, who is asked once more.
class SelectAccountLinkView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickZamuButton, OnClickTesselButton, OnClickCloseButton;

  void Initialize();
  void ShowConfirmTesselLinkWindow();
  void HideConfirmTesselLinkWindow();

 private:
  void CreateConfirmTesselLinkWindow();

  WeakRef<YRWindow> _window, _confirmTesselLinkWindow;
};

/// Asks for agreement to the terms.
class TermsOfServiceView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickAgreeButton, OnClickCloseButton;

  void Initialize();
};

/// A help button with a balloon over it.
class TutorialGuidanceView final : public BaseUIComponent {
 public:
  YRBaseButton& HelpButton() const { return *_helpButton; }
  void Initialize();
  void UpdateText(std::string text);

 private:
  WeakRef<YRBaseButton> _helpButton;
  WeakRef<YRText> _guidanceText;
  WeakRef<YRImage> _balloon;
};

}  // namespace Halvo
