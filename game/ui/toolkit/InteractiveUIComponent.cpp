#include "game/ui/toolkit/InteractiveUIComponent.h"

#include "game/core/services/VeskClock.h"

namespace Halvo {

static int64_t Now() { return Time::ToMilliseconds(VeskClock::UtcNow()); }

void InteractiveUIComponent::OnClick(const Pointer& pointer) {
  if (Enabled()) OnTappedHandler(pointer);
}

void InteractiveUIComponent::OnDown(const Pointer& pointer) {
  _tapBeginTime = Now();
  if (Enabled()) OnDownHandler(pointer);
}

void InteractiveUIComponent::OnEnter(const Pointer& pointer) {
  if (Enabled()) OnEnterHandler(pointer);
}

void InteractiveUIComponent::OnExit(const Pointer& pointer) {
  if (Enabled()) OnExitHandler(pointer);
}

void InteractiveUIComponent::OnUp(const Pointer& pointer) {
  if (!Enabled()) return;
  OnUpHandler(pointer);
  if (float(Now() - _tapBeginTime) >= LongTapThresholdMillisecond) OnLongTappedHandler();
}

}  // namespace Halvo
