#include "game/features/filmeditor/CinemaEditStepper.h"

#include "engine/scene/ComponentRegistry.h"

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
  UpdateButtonStatus();
  return *this;
}

CinemaEditStepper& CinemaEditStepper::SetCount(float count) {
  Count = std::max(_min, std::min(count, _max));
  ChangeCount();
  return *this;
}

void CinemaEditStepper::ChangeCount() {
  UpdateButtonStatus();
  _countText->SetText(Format::F(Count, _decimals));
  OnChangeCount(Count);
}

void CinemaEditStepper::CountUp() { SetCount(Count + _interval); }
void CinemaEditStepper::CountDown() { SetCount(Count - _interval); }

REGISTER_COMPONENT(CinemaEditStepper);

}  // namespace Halvo
