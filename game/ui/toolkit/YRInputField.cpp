#include "game/ui/toolkit/YRInputField.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRInputField::OnWake() {
  BaseUIComponent::OnWake();
  _inputField->EditingFinished.Subscribe(*this, [this](const std::string& text) { OnEndEdit(text); });
  _inputField->EditingCancelled.Subscribe(*this, [this](const std::string& before) { Cancel(before); });
  _inputField->Changed.Subscribe(*this, [this](const std::string& text) { OnValueChanged(text); });
  _editButton->OnClick([this] {
    if (_inputField->Enabled()) Focus();
  });
}

void YRInputField::Cancel(const std::string& before) {
  if (OnEndEdit && !IsDraft && GetInputText() != before) {
    SetInputText(before);
    OnValueChanged(before);
  }
  OnCancelEdit();
}

YRInputField& YRInputField::SetFontColor(uint32_t color, uint32_t placeholderFontColor) {
  _text->Tint = Colour::Rgb(color);
  _placeholder->Tint = Colour::Rgb(placeholderFontColor);
  return *this;
}

YRInputField& YRInputField::SetFontFamily(std::string_view inputFieldFontFamily,
                                          std::string_view placeholderFontFamily) {
  _text->SetFont(inputFieldFontFamily);
  _placeholder->SetFont(placeholderFontFamily);
  return *this;
}

YRInputField& YRInputField::SetFontSize(int fontSize, int placeholderFontSize) {
  _text->FontSize = float(fontSize);
  _placeholder->FontSize = float(placeholderFontSize);
  return *this;
}

YRInputField& YRInputField::SetAlignment(TextAnchor alignment) {
  _text->Align = _placeholder->Align = alignment;
  return *this;
}

void YRInputField::Interactable(bool on) { _inputField->SetEnabled(on); }

void YRInputField::ReadOnly(bool isReadOnly) {
  _inputField->ReadOnly = isReadOnly;
  Interactable(!isReadOnly);
}

void YRInputField::OnBeginDrag(const Pointer& pointer) {
  if (_dragEventReceiver) _dragEventReceiver->ReceiveBeginDrag(pointer);
}

void YRInputField::OnDrag(const Pointer& pointer) {
  if (_dragEventReceiver) _dragEventReceiver->ReceiveDrag(pointer);
}

void YRInputField::OnEndDrag(const Pointer& pointer) {
  if (_dragEventReceiver) _dragEventReceiver->ReceiveEndDrag(pointer);
}

REGISTER_COMPONENT(YRInputField);

}  // namespace Halvo
