#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Pointer.h"

namespace Engine {

/// A value that the player changes by dragging along the node's rectangle, from left to right or upwards.
class Slider : public Component, public PointerListener {
 public:
  bool Vertical = false;
  float Min = 0, Max = 1;
  WeakRef<Node> Handle, Fill;  // the anchors of both follow the value; the layout sets their offsets
  Event<float> Changed;        // notified for changes by the player, not by SetValue()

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
  float _length = 0;  // length of the handle as a fraction of the track
  void Place();

 private:
  float Along(const Pointer& pointer) const;
  float Start() const;  // position of the handle's start on the track, from 0 to 1

  float _value = 0;
  float _grip = 0;  // distance from the handle's start to the finger that holds it
};

/// Scroll bar. The handle's length is the visible fraction of the content.
class ScrollBar final : public Slider {
 public:
  float Length() const { return _length; }
  void SetLength(float part);
};

}  // namespace Engine
