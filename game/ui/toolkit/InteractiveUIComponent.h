#pragma once
#include "engine/ui/Pointer.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// An element that reacts to touch. While it is disabled it still catches fingers, but calls nobody.
class InteractiveUIComponent : public BaseUIComponent, public PointerListener {
 public:
  using Handler = Callback<void(const Pointer&)>;

  Handler OnTappedHandler, OnEnterHandler, OnExitHandler, OnDownHandler, OnUpHandler;
  Callback<void()> OnLongTappedHandler;  // after the release, which may be a tap as well
  float LongTapThresholdMillisecond = 1000;

  virtual bool Enabled() const { return _enabled; }
  virtual void Enable() { _enabled = true; }
  virtual void Disable() { _enabled = false; }
  // For those that look different under a finger.
  virtual void SetTappedPosition() {}
  virtual void SetDefaultPosition() {}

  unsigned HandledEvents() const override { return Tap; }
  void OnClick(const Pointer& pointer) override;
  void OnDown(const Pointer& pointer) override;
  void OnEnter(const Pointer& pointer) override;
  void OnExit(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;

 private:
  int64_t _tapBeginTime = 0;  // milliseconds; also of presses while it is disabled
  bool _enabled = true;
};

}  // namespace Halvo
