#pragma once
#include "engine/base/Geometry.h"

namespace Engine {

/// Position of a finger, and where it was put down, in screen pixels from the lower left corner.
struct Pointer {
  int Finger = 0;
  Vec2 PressPosition, Position;
  bool Dragging = false;  // whether the finger drags something, or the system has cancelled the touch
};

/// Receives the events of fingers and mouse; components implement it. An event goes to the front-most graphic under the
/// finger, and from there upwards to the nearest node with a listener that handles this kind of event. Enter and Exit
/// go to all listeners on the way.
///
/// The events of a tap are Enter, Down, Up, Click, Exit. Up comes wherever the finger is lifted, Click only if that is
/// still on the same listener. A drag goes to the nearest listener that handles Drag. If another listener was pressed,
/// it then gets Up with `Dragging` set, and no Click.
class PointerListener {
 public:
  /// `Once`, besides Click, leaves out the second click of a double click.
  enum : unsigned { Enter = 1, Down = 2, Up = 4, Click = 8, Exit = 16, Tap = 31, Drag = 32, Wheel = 64, Once = 128 };

  virtual unsigned HandledEvents() const = 0;
  virtual void OnEnter(const Pointer&) {}
  virtual void OnDown(const Pointer&) {}
  virtual void OnUp(const Pointer&) {}
  virtual void OnClick(const Pointer&) {}
  virtual void OnExit(const Pointer&) {}
  /// Called before OnDown when a press on this node, or below it, may become a drag. Return true to begin the drag at
  /// once, so that nothing is pressed or clicked: for touches that only stop a movement.
  virtual bool OnPotentialDrag(const Pointer&) { return false; }
  virtual void OnBeginDrag(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnEndDrag(const Pointer&) {}
  virtual void OnWheel(const Pointer&, float) {}  // notches: turns of the wheel, positive away from the player

 protected:
  PointerListener() = default;
  PointerListener(const PointerListener&) = delete;
  ~PointerListener();
};

}  // namespace Engine
