#pragma once
// One of several.
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A tap only tells; whoever hears it selects.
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

/// Keeps the tapped one selected.
class YRRadioButtonsController final : public BaseUIComponent {
 public:
  std::string CurrentKey;
  Callback<void(std::string key)> OnSelect;

  /// Tells nobody.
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
