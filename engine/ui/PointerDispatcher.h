#pragma once
#include "engine/ui/Pointer.h"

namespace Engine {

/// What the fingers do to the UI. The input tells it, at the start of a frame.
class PointerDispatcher {
 public:
  /// Many click everything twice. For so many seconds nothing takes a press that a click has just brought to light.
  static constexpr double DOUBLE_CLICK = 0.4;

  /// With when it was made, by the game's clock: on slow devices presses wait for their frame.
  static void Begin(int finger, Vec2 at, double made);
  static void Move(int finger, Vec2 at);
  static void End(int finger, Vec2 at);
  static void Cancel(int finger);
  /// False if the wheel is over no graphic.
  static bool Wheel(Vec2 at, float notches);
  /// After the events of a frame: what lies under a finger that stood still may have moved.
  static void Refresh();
  static bool IsOverUi(int finger);
  /// When the press was made that is being told, or now.
  static double EventTime();
};

}  // namespace Engine
