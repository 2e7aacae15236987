#pragma once
// Fields of the panel that edits a step. Their titles are set in the layouts.
#include "game/features/filmeditor/CinemaEditStepper.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRLayouts.h"

namespace Halvo {

class StepperEditComponent final : public BaseUIComponent {
 public:
  CinemaEditStepper& Stepper() const { return *_stepper; }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _stepper);
  }

 private:
  WeakRef<YRText> _label;
  WeakRef<CinemaEditStepper> _stepper;
};

/// Field with a value from a list. Its button opens the list.
class ButtonEditComponent final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void SetText(std::string_view label) { _inputField->SetInputText(label); }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _inputField, _button);
  }

 private:
  WeakRef<YRText> _label;
  WeakRef<YRInputField> _inputField;
  WeakRef<YRBaseButton> _button;
};

class TextEditComponent final : public BaseUIComponent {
 public:
  YRInputField& InputField() const { return *_inputField; }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _inputField);
  }

 private:
  WeakRef<YRText> _label;
  WeakRef<YRInputField> _inputField;
};

class CheckEditComponent final : public BaseUIComponent {
 public:
  YRCheckBox& CheckBox() const { return *_checkBox; }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _checkBox);
  }

 private:
  WeakRef<YRText> _label;
  WeakRef<YRCheckBox> _checkBox;
};

/// Field that shows whether a list has entries. Its button opens the window that edits them.
class OptionEditComponent final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  YRCheckBox& CheckBox() const { return *_checkBox; }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _label, _checkBox, _button);
  }

 private:
  WeakRef<YRText> _label;
  WeakRef<YRCheckBox> _checkBox;
  WeakRef<YRBaseButton> _button;
};

/// Fields for a speech balloon.
class BalloonEditComponent final : public BaseUIComponent {
 public:
  StepperEditComponent& XEdit() const { return *_xEdit; }
  StepperEditComponent& YEdit() const { return *_yEdit; }
  CheckEditComponent& IsReverseEdit() const { return *_isReverseEdit; }
  ButtonEditComponent& NameLabelColorEdit() const { return *_nameLabelColorEdit; }
  ButtonEditComponent& TypeEdit() const { return *_typeEdit; }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _label, _xEdit, _yEdit, _isReverseEdit, _nameLabelColorEdit, _typeEdit);
  }

 private:
  WeakRef<YRVerticalLayout> _container;
  WeakRef<YRText> _label;
  WeakRef<StepperEditComponent> _xEdit, _yEdit;
  WeakRef<CheckEditComponent> _isReverseEdit;
  WeakRef<ButtonEditComponent> _nameLabelColorEdit, _typeEdit;
};

}  // namespace Halvo
