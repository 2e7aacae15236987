#pragma once
#include "game/ui/toolkit/YRStepper.h"

namespace Halvo {

/// Stepper for decimal numbers. Also calls OnChangeCount when SetCount() changes the value.
class CinemaEditStepper final : public YRStepper {
 public:
  float Count = 0;
  Callback<void(float count)> OnChangeCount;

  CinemaEditStepper& Initialize(float interval, int decimals);
  CinemaEditStepper& SetRange(float min, float max, bool resetCount);
  CinemaEditStepper& SetCount(float count);

  void CountUp() override;
  void CountDown() override;
  void ChangeCount() override;
  void OnStart() override {}  // the owner calls Initialize()

 private:
  bool CanGrow() const override { return Count < _max; }
  bool CanShrink() const override { return Count > _min; }

  float _min = 0, _max = 999, _interval = 1;
  int _decimals = 0;
};

}  // namespace Halvo
