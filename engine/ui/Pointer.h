#pragma once
#include "engine/base/Geometry.h"

namespace Engine {

/// Where a finger is, in screen pixels from the lower left, and where it was put down.
struct Pointer {
  int Finger = 0;
  Vec2 PressPosition, Position;
  bool Dragging = false;  // the finger now belongs to a drag, or the system has taken it away
};

/// Implemented by components. The front graphic under a finger gets the event, and the nearest node from there upwards
/// with a listener that wants this kind of event handles it. Enter and Exit go to all of them.
///
/// A tap is enter, down, up, click, exit. The up comes wherever the finger is lifted, the click only if that is here. A
/// drag belongs to the nearest one that takes drags; others that were pressed hear an up with Dragging set, no click.
class PointerListener {
 public:
  enum : unsigned { Enter = 1, Down = 2, Up = 4, Click = 8, Exit = 16, Tap = 31, Drag = 32, Wheel = 64 };

  virtual unsigned HandledEvents() const = 0;
  virtual void OnEnter(const Pointer&) {}
  virtual void OnDown(const Pointer&) {}
  virtual void OnUp(const Pointer&) {}
  virtual void OnClick(const Pointer&) {}
  virtual void OnExit(const Pointer&) {}
  /// It or something in it is pressed: a drag may follow. True if the touch only catches what moves, and means nobody
  /// else.
  virtual bool OnPotentialDrag(const Pointer&) { return false; }
  virtual void OnBeginDrag(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnEndDrag(const Pointer&) {}
  virtual void OnWheel(const Pointer&, float) {}  // notches, away from the player

 protected:
  PointerListener() = default;
  PointerListener(const PointerListener&) = delete;
  ~PointerListener();
};

}  // namespace Engine
