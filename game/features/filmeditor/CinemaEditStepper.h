#pragma once
#include "game/ui/toolkit/YRStepper.h"

namespace Halvo {

/// A stepper for decimal numbers. It tells of every count that it shows, also of one that it was given.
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
  void OnStart() override {}  // whoever has it sets it up

 private:
  bool CanGrow() const override { return Count < _max; }
  bool CanShrink() const override { return Count > _min; }

  float _min = 0, _max = 999, _interval = 1;
  int _decimals = 0;
};

}  // namespace Halvo
