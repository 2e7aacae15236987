#pragma once
#include "engine/ui/Pointer.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Component that reacts to touches. While disabled it still blocks touches, but calls no handlers.
class InteractiveUIComponent : public BaseUIComponent, public PointerListener {
 public:
  using Handler = Callback<void(const Pointer&)>;

  Handler OnTappedHandler, OnEnterHandler, OnExitHandler, OnDownHandler, OnUpHandler;
  Callback<void()> OnLongTappedHandler;  // called after the release of a long press, which can also count as a tap
  float LongTapThresholdMillisecond = 1000;
  /// Whether both clicks of a double click count. Usually the second one is left out, since many players click
  /// everything twice, and it would undo what the first one has done.
  bool TakesDoubleClicks = false;

  virtual bool Enabled() const { return _enabled; }
  virtual void Enable() { _enabled = true; }
  virtual void Disable() { _enabled = false; }
  // For components that look different while they are pressed.
  virtual void SetTappedPosition() {}
  virtual void SetDefaultPosition() {}

  unsigned HandledEvents() const override { return TakesDoubleClicks ? Tap : Tap | Once; }
  void OnClick(const Pointer& pointer) override;
  void OnDown(const Pointer& pointer) override;
  void OnEnter(const Pointer& pointer) override;
  void OnExit(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;

 private:
  int64_t _tapBeginTime = 0;  // start of the last press in milliseconds, also while disabled
  bool _enabled = true;
};

}  // namespace Halvo
