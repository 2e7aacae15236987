#include "game/features/filmeditor/CinemaEditStepper.h"

#include "engine/scene/Kinds.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

CinemaEditStepper& CinemaEditStepper::Initialize(float interval, int decimals) {
  _interval = interval;
  _decimals = decimals;
  YRStepper::Initialize();
  return *this;
}

CinemaEditStepper& CinemaEditStepper::SetRange(float min, float max, bool resetCount) {
  _min = min;
  _max = max;
  if (resetCount || Count < _min || Count > _max) return SetCount(resetCount ? _min : Count);
  RefreshButtons();
  return *this;
}

CinemaEditStepper& CinemaEditStepper::SetCount(float count) {
  Count = std::max(_min, std::min(count, _max));
  ChangeCount();
  return *this;
}

void CinemaEditStepper::ChangeCount() {
  RefreshButtons();
  _countText->SetText(Format::F(Count, _decimals));
  OnChangeCount(Count);
}

void CinemaEditStepper::CountUp() { SetCount(Count + _interval); }
void CinemaEditStepper::CountDown() { SetCount(Count - _interval); }

void CinemaEditStepper::RepeatCountUp() {
  if (Count < _max) SoundManager::Instance().PlaySe("TapObject");
  CountUp();
}

void CinemaEditStepper::RepeatCountDown() {
  if (Count > _min) SoundManager::Instance().PlaySe("TapObject");
  CountDown();
}

/// A finger that holds a button goes on counting until one of them changes, or there is nothing left to count.
void CinemaEditStepper::RefreshButtons() {
  const auto set = [this](YRThickButton& button, bool on) {
    if (on && button.Enabled()) return;
    on ? button.Enable() : button.Disable();
    DisposeCountContinue();
  };
  set(*_plusButton, Count < _max);
  set(*_minusButton, Count > _min);
}

LAYOUT_KIND(CinemaEditStepper);

}  // namespace Halvo
