#include "game/ui/toolkit/InteractiveUIComponent.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

static int64_t Now() { return Time::ToMilliseconds(VeskClock::UtcNow()); }

void InteractiveUIComponent::OnClick(const Pointer& pointer) {
  SetDefaultPosition();
  if (Enabled()) OnTappedHandler(pointer);
}

void InteractiveUIComponent::OnDown(const Pointer& pointer) {
  _tapBeginTime = Now();
  if (!Enabled()) return;
  SetTappedPosition();
  OnDownHandler(pointer);
}

void InteractiveUIComponent::OnEnter(const Pointer& pointer) {
  if (!Enabled()) return;
  SetTappedPosition();
  OnEnterHandler(pointer);
}

void InteractiveUIComponent::OnExit(const Pointer& pointer) {
  SetDefaultPosition();
  if (Enabled()) OnExitHandler(pointer);
}

void InteractiveUIComponent::OnUp(const Pointer& pointer) {
  SetDefaultPosition();
  if (!Enabled()) return;
  OnUpHandler(pointer);
  if (float(Now() - _tapBeginTime) >= LongTapThresholdMillisecond) OnLongTappedHandler();
}

REGISTER_COMPONENT(InteractiveUIComponent);

}  // namespace Halvo
