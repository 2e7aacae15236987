#include "game/ui/toolkit/YRRichButton.h"

#include "engine/base/Random.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

YRRichButton& YRRichButton::Initialize(const Halvo::ImageButtonStyle& style) {
  YRBaseButton::Initialize();
  UseDisableColor = false;
  SetSize(style.Width, style.Height);
  return *this;
}

void YRRichButton::Replace(Side& side, YRSkel* skel) {
  int order = 0;
  if (const WeakRef<YRSkel> old = side.Skel; old && old.Get() != skel) {
    order = old->SortingOrder();
    old->Host().Destroy();
  }
  side = {};
  if (!skel) return;
  if (order > 0) skel->SetForceSortingOrder(order);
  skel->AddTo(*this);
  side.Skel = skel;
  std::ranges::copy_if(skel->AnimationList, std::back_inserter(side.WaitingList),
                       [](auto& name) { return name.starts_with("waiting"); });
}

void YRRichButton::PlayAnimation(std::string_view key, bool toWaitAnimation) {
  for (const Side* side : {&_front, &_back}) {
    const auto& waiting = side->WaitingList;
    std::string next;
    if (toWaitAnimation && !waiting.empty()) next = waiting[size_t(Random::Between(0, int64_t(waiting.size()) - 1))];
    if (side->Skel) side->Skel->SetAnimation(key, false, std::move(next));
  }
}

void YRRichButton::PlayMotion(const std::string& key, bool toWaitAnimation) {
  if (!_isCancelPlayMotion) PlayAnimation(key, toWaitAnimation);
}

void YRRichButton::PrepareTap() {
  _isEnter = false;
  PlayMotion("tap" + ToggleNextEventName, true);
}

void YRRichButton::OnDown(const Pointer& pointer) {
  if (Enabled()) {
    _isEnter = true;
    PlayMotion("down" + ToggleNowEventName, false);
  }
  YRBaseButton::OnDown(pointer);
}

void YRRichButton::OnEnter(const Pointer& pointer) {
  if (Enabled() && !std::exchange(_isEnter, true)) PlayMotion("down" + ToggleNowEventName, false);
  YRBaseButton::OnEnter(pointer);
}

/// The finger has left the button, which cancels the press.
void YRRichButton::OnExit(const Pointer& pointer) {
  if (Enabled() && std::exchange(_isEnter, false)) PlayMotion("tap" + ToggleNowEventName, true);
  YRBaseButton::OnExit(pointer);
}

REGISTER_COMPONENT(YRRichButton);

}  // namespace Halvo
