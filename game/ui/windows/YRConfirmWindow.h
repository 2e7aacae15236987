#pragma once
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Question with up to two answers.
class YRConfirmWindow final : public BaseUIComponent {
 public:
  Callback<void()> OnExcute, OnCancel;
  Callback<void()> OnBack;  // action of the back key, if both answers change something

  void Initialize();
  YRText& Text() const { return *_text; }
  void SetText(std::string text) { _text->SetText(std::move(text)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("text", _text);
    field("executeButton", _executeButton, Optional);
    field("cancelButton", _cancelButton, Optional);
  }

 private:
  WeakRef<YRText> _text;
  WeakRef<YRThickButton> _executeButton, _cancelButton;
};

}  // namespace Halvo
