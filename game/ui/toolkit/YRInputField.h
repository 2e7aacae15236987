#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Text field. Inside a scrolling form, dragging it can scroll the form.
class YRInputField final : public BaseUIComponent, public PointerListener {
 public:
  Callback<void(std::string)> OnEndEdit, OnValueChanged;
  /// Called when the back key has cancelled the input. The field then has its previous text again, unless it is a
  /// draft.
  Callback<void()> OnCancelEdit;
  bool IsDraft = false;

  Engine::InputField& InputField() const { return *_inputField; }
  std::string GetInputText() const { return _inputField->Get(); }
  void SetInputText(std::string_view text) { _inputField->Set(text); }
  YRInputField& SetPlaceholderText(std::string text) { return _placeholder->Set(std::move(text)), *this; }
  /// Sets the maximum length in UTF-16 units; 0 for no limit.
  YRInputField& SetCharacterLimit(int limit) { return _inputField->MaxLength = limit, *this; }
  YRInputField& SetBackgroundColor(uint32_t color, float alpha = 1) {
    return SetBackgroundColor(Colour::Rgb(color, alpha));
  }
  YRInputField& SetBackgroundColor(Colour color) { return _background->Tint = color, *this; }
  YRInputField& SetBackground(SpriteRef sprite) { return _background->Picture = std::move(sprite), *this; }
  YRInputField& SetFontColor(uint32_t color, uint32_t placeholderFontColor);
  YRInputField& SetFontFamily(std::string_view inputFieldFontFamily, std::string_view placeholderFontFamily);
  YRInputField& SetFontSize(int fontSize, int placeholderFontSize);
  YRInputField& SetAlignment(TextAnchor alignment);
  /// Drags that begin on this field scroll `receiver`.
  void SetDragEventReceiver(WeakRef<YRScroll> receiver) { _dragEventReceiver = std::move(receiver); }
  void Focus() { _inputField->Focus(); }
  void Interactable(bool on = true);
  /// Prevents touches, but keeps the text readable.
  void ReadOnly(bool isReadOnly = true);

  unsigned HandledEvents() const override { return Drag; }
  void OnBeginDrag(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _inputField, _background, _placeholder, _text, _editButton);
  }

 private:
  void Cancel(const std::string& before);

  WeakRef<Engine::InputField> _inputField;
  WeakRef<Image> _background;
  WeakRef<Text> _placeholder, _text;
  WeakRef<YRBaseButton> _editButton;
  WeakRef<YRScroll> _dragEventReceiver;
};

}  // namespace Halvo
