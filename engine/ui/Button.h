#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// Notifies `Clicked` when it is tapped. While disabled it still catches touches, but notifies nobody.
class Button final : public Component, public PointerListener {
 public:
  Event<> Clicked;

  unsigned HandledEvents() const override { return Tap; }
  void OnClick(const Pointer&) override { Clicked(); }
};

}  // namespace Engine
