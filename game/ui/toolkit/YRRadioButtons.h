#pragma once
// Group of buttons of which one is selected.
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A tap only calls OnSelect, whose handler then selects the button.
class YRRadioButton : public InteractiveUIComponent {
 public:
  bool IsSelected = false;
  Callback<void(std::string key)> OnSelect;

  const std::string& Key() const { return _key; }
  YRImage& Background() const { return *_background; }
  void Selected(bool value);
  void SetText(std::string text) { _labelText->SetText(std::move(text)); }
  void SetTextColor(uint32_t color) { _labelText->SetColor(color); }

  void OnClick(const Pointer& pointer) override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _key, _background, _selectedPoint, _labelText);
  }

 private:
  std::string _key;
  WeakRef<YRImage> _background, _selectedPoint;
  WeakRef<YRText> _labelText;
};

/// Keeps the button selected that was tapped last.
class YRRadioButtonsController final : public BaseUIComponent {
 public:
  std::string CurrentKey;
  Callback<void(std::string key)> OnSelect;

  /// Doesn't call OnSelect.
  void SelectRadioButton(const std::string& key);

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _radioButtons);
  }

 private:
  std::vector<WeakRef<YRRadioButton>> _radioButtons;
};

}  // namespace Halvo
