#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/Input.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Details of a gesture, in screen pixels. For long presses, Delta.x is how long the finger has been down, and Delta.y
/// how long it must be, in seconds.
struct GestureInformation {
  bool IsTouch = false;
  Vec3 Origin, Current, Delta;
  float DeltaTime = 0;
  float DistanceBetweenFingers = 0, DistanceDelta = 0;  // only for pinches
  bool IsRepeat = false;                                // whether the press is the second one of a double tap
};
using GestureEvent = Event<GestureInformation>;

/// Turns touches outside of the UI into gestures. While any finger is on the UI, it detects nothing.
class GestureDetectorBehaviour final : public Component {
 public:
  static constexpr float POINTER_MOVE_THRESHOLD = 20;  // pixels after which a press is a swipe, and no longer a tap

  GestureEvent OnPointerDown, OnPointerMove, OnPointerUp, OnTap, OnSwipe;
  GestureEvent OnPinchIn, OnPinchOut;  // named the wrong way round: OnPinchIn is for fingers that move apart
  GestureEvent OnRest;                 // after a pinch, one finger has been lifted and the other one moves
  GestureEvent OnLongPressing, OnLongPressed, OnLongPressingCanceled;
  /// Notified when a gesture has begun but its last finger was lifted over the UI. There is no OnTap or OnPointerUp
  /// then.
  Event<> OnCancelled;
  float LongPressMinDurationSec = 0.3f, LongPressDurationThresholdSec = 1.3f;

  /// Continues a drag that began on the UI as a swipe, from this point on.
  void ContinueDrag(Vec2 finger);
  void OnLateUpdate(float dt) override;

 private:
  /// Returns false if the other touches of this frame are to be ignored.
  bool HandleFirst(const Touch& touch);
  void HandleLongPress(float dt);
  void HandlePinch(const Touch& a, const Touch& b);
  void GoOnWith(const Touch& other);
  GestureInformation LongPress() const;
  void Forget();

  bool _isPointerMoving = false, _isPointerBeingDown = false, _isLongPressDetecting = false;
  bool _isRest = false;
  bool _isBringing = false;    // whether a drag from the UI was passed on and hasn't moved yet
  bool _isTapIgnored = false;  // whether the press can only become a swipe, see Ui::MayClick()
  bool _isUnfinished = false;  // whether listeners know of a gesture that has not ended
  Touch _lastMove;
  Vec3 _pointerOrigin;
  float _longPressingElapsed = 0;
};

}  // namespace Halvo
