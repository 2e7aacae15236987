#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Asks whether a player should be blocked or unblocked. The owner carries out the decision.
class ProfileBlockConfirmView final : public BaseUIComponent {
 public:
  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRThickButton& CancelButton() const { return *_cancelButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const std::string& code, const std::string& name);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _submitButton, _cancelButton, _thumbnail, _nameText);
  }

 private:
  WeakRef<YRThickButton> _submitButton, _cancelButton;
  WeakRef<YRImage> _thumbnail;
  WeakRef<YRText> _nameText;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
