#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// Tells when it is tapped. While it is disabled it still catches the touch.
class Button final : public Component, public PointerListener {
 public:
  Event<> Clicked;

  unsigned HandledEvents() const override { return Tap; }
  void OnClick(const Pointer&) override { Clicked(); }
};

}  // namespace Engine
