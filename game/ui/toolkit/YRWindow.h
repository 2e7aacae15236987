#pragma once
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Framed window with a title, a close button and a back button.
class YRWindow : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> CloseButton, BackButton;
  Callback<void()> OnCloseAction, OnBackAction;

  virtual void Initialize();
  void SetTitle(std::string title) { _titleText->SetText(std::move(title)); }
  void SetWindowImage(SpriteRef sprite) { _backgroundImage->SetImage(std::move(sprite)); }
  void ShowCloseButton();
  void HideCloseButton();
  /// Moves the title to make room for the button.
  void ShowBackButton();
  void HideBackButton();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("background", _backgroundImage);
    field("frame", _frameImage);
    field("title", _titleText);
    field("dotLine", _dotLine, Optional);
    field("close", CloseButton);
    field("back", BackButton);
    field("enableBack", _enableBackButton);
    field("enableDotLine", _enableDotLine);
    field("enableClose", _enableCloseButton);
  }

 private:
  WeakRef<YRImage> _backgroundImage, _frameImage, _dotLine;
  WeakRef<YRText> _titleText;
  bool _enableBackButton = false, _enableDotLine = false, _enableCloseButton = true;
};

}  // namespace Halvo
