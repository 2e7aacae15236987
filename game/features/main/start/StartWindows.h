#pragma once
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Offers to start with an account of the older service or as a new player. The latter is confirmed once more.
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

/// Asks the player to accept the terms.
class TermsOfServiceView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickAgreeButton, OnClickCloseButton;

  void Initialize();
};

/// Help button with a text in a balloon.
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
