#pragma once
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Message with a button that closes it.
class AlertView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickClose;

  void UpdateDescription(std::string txt) { _descriptionText->SetText(std::move(txt)); }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _descriptionText, _closeButton);
  }

 private:
  WeakRef<YRText> _descriptionText;
  WeakRef<YRThickButton> _closeButton;
};

/// Question with a button for each of two answers. Creates all of its parts.
class ConfirmView : public BaseUIComponent {
 public:
  using Choice = Callback<void(Callback<void()> onCompleted)>;
  WeakRef<YRThickButton> CancelButton, SubmitButton;
  Choice OnSubmitAction, OnCancelAction;

  void Initialize();
  void UpdateDescription(std::string txt, float x, float y);
  void SetSubmitButton(std::string txt) { SubmitButton->SetText(std::move(txt)); }
  void SetCancelButton(std::string txt) { CancelButton->SetText(std::move(txt)); }

 protected:
  WeakRef<YRWindow> _window;
  WeakRef<YRText> _descriptionText;
  Callback<void()> _onCancel, _onSubmit;  // passed to the actions, which call them when they are done
};

/// Plain background of tiles. Its node has a child "Background" with the picture.
class VeskWindowBehaviour final : public BaseUIComponent {
 public:
  static constexpr std::string_view ComponentNameBackground = "Background";

  VeskWindowBehaviour& SetSize(float width, float height) override;
  VeskWindowBehaviour& SetWindowImage(SpriteRef sprite);
  void OnWake() override;

 private:
  WeakRef<Image> _background;
};

}  // namespace Halvo
