#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// A value that the player moves along the node's rectangle: from left to right, or upwards.
class Slider : public Component, public PointerListener {
 public:
  bool Vertical = false;
  float Min = 0, Max = 1;
  WeakRef<Node> Handle, Fill;  // their anchors follow the value; their offsets are the layout's
  Event<float> Changed;        // by the player, not from code

  float Value() const { return _value; }
  void SetValue(float value);

  void Describe(auto& field) {
    Component::Describe(field);
    field("vertical", Vertical);
    field("least", Min);
    field("most", Max);
    field("handle", Handle, Optional);
    field("fill", Fill, Optional);
    field("value", _value);
  }
  void OnWake() override { SetValue(_value); }

  unsigned HandledEvents() const override { return Down | Click | Drag; }
  void OnDown(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 protected:
  float _length = 0;  // of the handle, as a part of the way
  void Place();

 private:
  float Along(const Pointer& pointer) const;
  float Start() const;  // of the handle

  float _value = 0;
  float _grip = 0;  // where the handle is held, from its start
};

/// The bar of a scroll: its handle is as long as the part that is seen.
class ScrollBar final : public Slider {
 public:
  float Length() const { return _length; }
  void SetLength(float part);
};

}  // namespace Engine
