#include "game/ui/toolkit/YRStepper.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

void YRStepper::OnStart() { Initialize(); }

/// Buttons that are hidden aren't notified when the finger is released, so counting must stop here.
void YRStepper::OnDisable() { DisposeCountContinue(); }

YRStepper& YRStepper::Initialize() {
  _plusButton->OnDown([this] { Hold(&YRStepper::CountUp, &YRStepper::RepeatCountUp); });
  _minusButton->OnDown([this] { Hold(&YRStepper::CountDown, &YRStepper::RepeatCountDown); });
  for (auto& button : {_plusButton, _minusButton}) {
    button->TakesDoubleClicks = true;
    button->OnUp([this] { DisposeCountContinue(); });
  }
  ShowCount();
  _minusButton->SetEnableFaceColor(Colour::Rgb(0xFF7C79));
  _plusButton->SetEnableFaceColor(Colour::Rgb(0x78DBAD));
  for (auto& button : {_plusButton, _minusButton}) button->ApplyEnableColor();
  return *this;
}

void YRStepper::ShowCount() { _countText->SetText(std::to_string(Count)); }

void YRStepper::Hold(void (YRStepper::*step)(), void (YRStepper::*repeat)()) {
  (this->*step)();
  _longPressObserver = Start(*this, [this, repeat]() -> Task<> {
    for (float wait = 0.5f;; wait = 0.05f) {
      co_await Seconds(wait);
      (this->*repeat)();
    }
  });
}

YRStepper& YRStepper::SetRange(int min, int max, bool resetCount) {
  _min = std::max(min, 1);
  _max = std::min(max, MAX_QUANTITY);
  if (resetCount || Count < _min) return SetCount(_min);
  if (Count > _max) return SetCount(_max);
  UpdateButtonStatus();
  return *this;
}

YRStepper& YRStepper::SetCount(int count) {
  Count = std::max(_min, std::min(count, _max));
  ShowCount();
  UpdateButtonStatus();
  return *this;
}

void YRStepper::CountUp() {
  Count = std::min(_max, Count + 1);
  ChangeCount();
}

void YRStepper::CountDown() {
  Count = std::max(_min, Count - 1);
  ChangeCount();
}

void YRStepper::RepeatCountUp() {
  if (CanGrow()) SoundManager::Instance().PlaySe("TapObject");
  CountUp();
}

void YRStepper::RepeatCountDown() {
  if (CanShrink()) SoundManager::Instance().PlaySe("TapObject");
  CountDown();
}

void YRStepper::ChangeCount() {
  UpdateButtonStatus();
  ShowCount();
  OnChangeCount(Count);
}

/// Stops counting if one of the buttons changes between enabled and disabled.
void YRStepper::UpdateButtonStatus() {
  const auto set = [this](YRThickButton& button, bool on) {
    if (on && button.Enabled()) return;
    on ? button.Enable() : button.Disable();
    DisposeCountContinue();
  };
  set(*_plusButton, CanGrow());
  set(*_minusButton, CanShrink());
}

REGISTER_COMPONENT(YRStepper);

}  // namespace Halvo
