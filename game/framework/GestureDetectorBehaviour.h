#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Input.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Positions are screen pixels. Listeners of long presses find in Delta how long it lasts and how long it must.
struct GestureInformation {
  bool IsTouch = false;
  Vec3 Origin, Current, Delta;
  float DeltaTime = 0;
  float DistanceBetweenFingers = 0, DistanceDelta = 0;  // of two fingers
};
using GestureEvent = Event<GestureInformation>;

/// Turns touches into gestures. What lies on the UI belongs to the UI: then it hears nothing for the frame.
class GestureDetectorBehaviour final : public Component {
 public:
  static constexpr float POINTER_MOVE_THRESHOLD = 20;  // pixels; from there on a press is a drag

  GestureEvent OnPointerDown, OnPointerMove, OnPointerUp, OnTap, OnSwipe;
  GestureEvent OnPinchIn, OnPinchOut;  // named the other way round: spreading fingers are "in"
  GestureEvent OnRest;                 // one of two fingers has gone, and the other looks around
  GestureEvent OnLongPressing, OnLongPressed, OnLongPressingCanceled;
  /// All fingers have gone, and the last of them over the UI: nothing else tells that the gesture is over.
  Event<> OnCancelled;
  float LongPressMinDurationSec = 0.3f, LongPressDurationThresholdSec = 1.3f;

  /// A finger has brought something from the UI, and goes on here as a swipe.
  void ContinueDrag(Vec2 finger);
  void OnLateUpdate(float dt) override;

 private:
  /// False if nothing more of this frame counts.
  bool HandleFirst(const Touch& touch);
  void HandleLongPress(float dt);
  void HandlePinch(const Touch& a, const Touch& b);
  void GoOnWith(const Touch& other);
  GestureInformation LongPress() const;
  void Forget();

  bool _isPointerMoving = false, _isPointerBeingDown = false, _isLongPressDetecting = false;
  bool _isRest = false;
  bool _isBringing = false;    // something from the UI that doesn't lie under the finger yet
  bool _isTapIgnored = false;  // the press can only become a swipe, see Ui::MayClick()
  bool _isUnfinished = false;  // somebody has heard of it and not of its end
  Touch _lastMove;
  Vec3 _pointerOrigin;
  float _longPressingElapsed = 0;
};

}  // namespace Halvo
