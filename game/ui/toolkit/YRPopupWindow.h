#pragma once
#include "game/ui/toolkit/LayoutContainers.h"
#include "game/ui/toolkit/YRAutoText.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Message with two choices. Derived classes connect OnSubmit() and OnCancel() to the buttons.
class YRPopupWindow : public YRAnchorLayout {
 public:
  WeakRef<YRThickButton> SubmitButton, CancelButton;
  Callback<void()> OnSubmitAction, OnCancelAction;

  void OnSubmit() { OnSubmitAction(); }
  void OnCancel() { OnCancelAction(); }

  void OnStart() override;
  void Describe(auto& field) {
    YRAnchorLayout::Describe(field);
    FIELDS(field, _backgroundImage);
    field("descriptionText", _descriptionText, Optional);
    FIELDS(field, SubmitButton, CancelButton);
  }

 protected:
  WeakRef<YRImage> _backgroundImage;
  WeakRef<YRAutoText> _descriptionText;
};

/// Frame of a screen that covers the whole window.
class YRScreen : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> CloseButton;
  WeakRef<YRText> Title;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, CloseButton, Title);
  }
};

}  // namespace Halvo
