#pragma once
#include "game/ui/toolkit/LayoutContainers.h"
#include "game/ui/toolkit/YRAutoText.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Says something and leaves two choices. Derived windows hang OnSubmit() and OnCancel() on the buttons.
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

/// The frame of a whole screen.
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
