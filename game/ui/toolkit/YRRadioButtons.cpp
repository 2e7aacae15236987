#include "game/ui/toolkit/YRRadioButtons.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

void YRRadioButton::Selected(bool value) {
  IsSelected = value;
  value ? _selectedPoint->Show() : _selectedPoint->Hide();
}

void YRRadioButton::OnClick(const Pointer& pointer) {
  SoundManager::Instance().PlaySe(Enabled() ? "Tap" : "DisableTap");
  if (!Enabled()) return;
  OnSelect(_key);
  InteractiveUIComponent::OnClick(pointer);
}

void YRRadioButtonsController::OnWake() {
  BaseUIComponent::OnWake();
  for (auto& button : _radioButtons) {
    button->OnSelect = {*this, [this](const std::string& key) {
                          SelectRadioButton(key);
                          OnSelect(CurrentKey);
                        }};
  }
}

void YRRadioButtonsController::SelectRadioButton(const std::string& key) {
  CurrentKey = key;
  for (auto& button : _radioButtons) {
    if (button) button->Selected(button->Key() == key);
  }
}

REGISTER_COMPONENT(YRRadioButton);
REGISTER_COMPONENT(YRRadioButtonsController);

}  // namespace Halvo
