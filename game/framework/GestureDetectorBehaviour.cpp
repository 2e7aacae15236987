#include "game/framework/GestureDetectorBehaviour.h"

#include "engine/ui/Ui.h"
#include "game/core/names/Constant.h"

namespace Halvo {

void GestureDetectorBehaviour::OnLateUpdate(float dt) {
  const auto& touches = Input::Touches();
  if (touches.empty()) {
    Forget();
    if (std::exchange(_isUnfinished, false)) OnCancelled();
  }
  for (auto& touch : touches) {
    if (Ui::IsPointerOver(touch.Finger)) return;
  }
  if (!touches.empty() && !HandleFirst(touches[0])) return;
  HandleLongPress(dt);
  if (touches.size() < 2) return;
  HandlePinch(touches[0], touches[1]);
  if (touches[0].State == Touch::Ended) GoOnWith(touches[1]);
}

/// Resets the state, so that an unfinished press doesn't affect the next one.
void GestureDetectorBehaviour::Forget() {
  _isPointerMoving = _isPointerBeingDown = _isLongPressDetecting = _isRest = _isBringing = _isTapIgnored = false;
  _longPressingElapsed = 0;
}

void GestureDetectorBehaviour::ContinueDrag(Vec2 finger) {
  Forget();
  _isPointerBeingDown = _isPointerMoving = _isBringing = true;
  _pointerOrigin = finger;
}

bool GestureDetectorBehaviour::HandleFirst(const Touch& touch) {
  const auto tell = [&](const GestureEvent& event, bool isTouch, const Touch& moved) {
    _isUnfinished = touch.State != Touch::Ended || _isRest;
    event({isTouch, _pointerOrigin, touch.Position, moved.Delta, moved.DeltaTime, 0, 0, Ui::IsRepeat(touch.Finger)});
  };
  if (touch.State == Touch::Began) {
    Forget();
    _isPointerBeingDown = true;
    _pointerOrigin = touch.Position;
    _isTapIgnored = !Ui::MayClick(touch.Finger);
    if (_isTapIgnored) return true;
    _isLongPressDetecting = true;
    tell(OnPointerDown, false, touch);
    return true;
  }
  const bool brings = std::exchange(_isBringing, false);  // a drag from the UI counts as a movement even at rest
  // In a slow frame a finger may move and be lifted at once.
  const bool slides = brings || touch.State == Touch::Moved || (touch.State == Touch::Ended && touch.Delta != Vec2());
  if (slides && (_isPointerBeingDown || _isRest)) {  // otherwise the press began on the UI
    const float distance = (touch.Position - _pointerOrigin.Flat()).Length();
    if (!_isPointerMoving && _pointerOrigin != Vec3() && distance >= POINTER_MOVE_THRESHOLD) {
      _isPointerMoving = true;
      _isLongPressDetecting = false;
      if (std::exchange(_isTapIgnored, false)) {
        OnPointerDown({false, _pointerOrigin, _pointerOrigin, {}, touch.DeltaTime});
      }
    }
    if (_isPointerMoving) {
      _lastMove = touch;
      tell(_isRest ? OnRest : OnSwipe, true, touch);
    }
  }
  if (touch.State == Touch::Ended) {
    const bool pressed = _isPointerBeingDown, moved = _isPointerMoving, ignored = _isTapIgnored;
    Forget();
    if (!pressed) return false;  // the press began on the UI
    if (ignored) return true;
    OnLongPressingCanceled(LongPress());
    // Fingers that flick are often lifted in the frame after their last movement.
    constexpr float AT_ONCE = 0.05f;
    const bool flicks = moved && touch.Delta == Vec2() && touch.DeltaTime < AT_ONCE;
    tell(moved ? OnPointerUp : OnTap, true, flicks ? _lastMove : touch);
  }
  return true;
}

GestureInformation GestureDetectorBehaviour::LongPress() const {
  return {false, _pointerOrigin, Input::Mouse(), {_longPressingElapsed, LongPressDurationThresholdSec}, 0};
}

void GestureDetectorBehaviour::HandleLongPress(float dt) {
  if (!_isLongPressDetecting) return;
  _longPressingElapsed += dt;
  if (_longPressingElapsed > LongPressDurationThresholdSec) {
    _isLongPressDetecting = false;
    OnLongPressed(LongPress());
  } else if (_longPressingElapsed > LongPressMinDurationSec) {
    OnLongPressing(LongPress());
  }
}

void GestureDetectorBehaviour::HandlePinch(const Touch& a, const Touch& b) {
  if (a.State != Touch::Moved && b.State != Touch::Moved) return;
  const auto isFast = [](const Touch& touch) {
    return touch.DeltaTime > 0 && touch.Delta.Length() / touch.DeltaTime > Constant::MIN_PINCH_SPEED;
  };
  if (!isFast(a) && !isFast(b)) return;
  _isPointerMoving = _isUnfinished = true;  // lifting these fingers is no tap
  _isLongPressDetecting = false;
  const float distance = (a.Position - b.Position).Length();
  const float change = distance - ((a.Position - a.Delta) - (b.Position - b.Delta)).Length();
  const auto& event = change + Constant::VARIANCE_IN_DISTANCES > 1 ? OnPinchIn : OnPinchOut;
  event({true, _pointerOrigin, a.Position, a.Delta, a.DeltaTime, distance, change});
}

/// Lets the remaining finger of a pinch go on. It must move some way first, since most players lift both fingers
/// shortly after each other.
void GestureDetectorBehaviour::GoOnWith(const Touch& other) {
  _isRest = other.State < Touch::Ended;
  _isPointerMoving = false;
  _pointerOrigin = other.Position;
}

}  // namespace Halvo
