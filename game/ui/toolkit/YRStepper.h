#pragma once
#include "game/core/names/Amounts.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Control for a quantity from 1 to MAX_QUANTITY. Counts on while a button is held.
class YRStepper : public InteractiveUIComponent {
 public:
  int Count = 0;
  Callback<void(int count)> OnChangeCount;  // only called for changes by the player

  YRStepper& Initialize();
  YRStepper& SetRange(int min, int max, bool resetCount);
  YRStepper& SetCount(int count);
  virtual void RepeatCountUp();
  virtual void CountUp();
  virtual void RepeatCountDown();
  virtual void CountDown();
  virtual void ChangeCount();
  void UpdateButtonStatus();
  void DisposeCountContinue() { _longPressObserver.Cancel(); }

  void OnStart() override;
  void OnDisable() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _plusButton, _minusButton, _countText);
  }

 protected:
  virtual bool CanGrow() const { return Count < _max; }
  virtual bool CanShrink() const { return Count > _min; }

  WeakRef<YRThickButton> _plusButton, _minusButton;
  WeakRef<YRText> _countText;

 private:
  void Hold(void (YRStepper::*step)(), void (YRStepper::*repeat)());
  void ShowCount();

  int _min = 0, _max = MAX_QUANTITY;
  ScopedSubscription _longPressObserver;
};

}  // namespace Halvo
