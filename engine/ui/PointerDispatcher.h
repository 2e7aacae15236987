#pragma once
#include "engine/ui/Pointer.h"

namespace Engine {

/// Passes the events of the fingers to the UI. Input calls it at the start of each frame.
///
/// A quick second press at the same place clicks only the element that the first one has clicked, unless that element
/// wants one click. On other elements it can only begin a drag or stop a movement.
class PointerDispatcher {
 public:
  static constexpr double DOUBLE_CLICK = 0.4;  // seconds from one click to the next press

  /// `made`: when the press was made, by the game's clock. Slow devices handle it some frames later. Returns whether
  /// the press quickly repeats a click at the same place.
  static bool Begin(int finger, Vec2 at, double made);
  static void Move(int finger, Vec2 at);
  static void End(int finger, Vec2 at);
  static void Cancel(int finger);
  /// Returns false if no graphic lies at this point.
  static bool Wheel(Vec2 at, float notches);
  /// Called after the events of a frame, since what lies under a resting finger may have moved.
  static void Refresh();
  /// Returns whether the finger is on a graphic that takes touches.
  static bool IsOverUi(int finger);
  /// Returns whether the finger's press can be a click. False for a quick second press that has hit something else than
  /// the first, and for one on a canvas that has only just opened.
  static bool MayClick(int finger);
  /// Returns whether the finger's press quickly repeats the last click at the same place.
  static bool IsRepeat(int finger);
  /// Returns whether a new press at this point would be a click that no listener leaves out. Outside of all graphics,
  /// quick repetitions are left out, too.
  static bool MayClick(Vec2 at);
};

}  // namespace Engine
