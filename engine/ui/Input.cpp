#include "engine/ui/Input.h"

#include "engine/scene/World.h"
#include "engine/ui/PointerDispatcher.h"

namespace Engine {

namespace {

constexpr float PINCH_WIDTH = 100, PINCH_STEP = 20;

std::vector<Touch> touches;
struct QueuedEvent {
  InputEvent Event;
  double Since;  // when the event was queued, by the game's clock
};
std::vector<QueuedEvent> queue;
std::vector<Key> pressedKeys;
Vec2 mouse;
TextInputListener* focus = nullptr;
bool focused = false;   // whether SetFocus() was called during the last press
float zoom = 0;         // turns of the wheel that no graphic has handled
bool pinching = false;  // whether `touches` holds two simulated fingers that stand for the wheel

Event<>& BackEvent() {
  static Event<> back;
  return back;
}

void AgeTouches() {
  std::erase_if(touches, [](auto& touch) { return touch.State == Touch::Ended || touch.State == Touch::Cancelled; });
  pinching = pinching && !touches.empty();
  for (Touch& touch : touches) {
    touch.DeltaTime = (touch.State == Touch::Stationary ? touch.DeltaTime : 0) + float(World::Delta());
    touch.State = pinching ? Touch::Ended : Touch::Stationary;
    touch.Delta = {};
  }
}

void SetFocus(TextInputListener* listener, bool cancelled) {
  TextInputListener* const before = std::exchange(focus, listener);
  const auto isSecret = [](const TextInputListener* one) { return one && one->IsSecret(); };
  if (!before != !listener || isSecret(before) != isSecret(listener)) Input::ShowKeyboard(listener, isSecret(listener));
  if (before && before != listener) CatchAndLog([&] { before->OnFocusLost(cancelled); });
}

/// Returns false if the event has to wait for the next frame.
bool PlayFinger(const InputEvent& event, double since) {
  if (pinching) return false;
  const auto touch = std::ranges::find(touches, event.Finger, &Touch::Finger);
  const bool over = touch != touches.end() && (touch->State == Touch::Ended || touch->State == Touch::Cancelled);
  if (event.Finger == 0 && event.Action != InputEvent::Cancel) mouse = event.Position;
  if (event.Action == InputEvent::Press) {
    if (touch != touches.end()) return !over;
    touches.push_back({.Finger = event.Finger, .Position = event.Position});
    focused = false;
    const bool isRepeated = PointerDispatcher::Begin(event.Finger, event.Position, since);
    if (!focused && !isRepeated) SetFocus(nullptr, false);  // the first of two quick presses may have opened the field
    return true;
  }
  if (touch == touches.end() || over) return true;
  if (touch->State == Touch::Began) return false;
  if (event.Action == InputEvent::Cancel) {
    touch->State = Touch::Cancelled;
    PointerDispatcher::Cancel(event.Finger);
    return true;
  }
  touch->Delta += event.Position - touch->Position;
  touch->Position = event.Position;
  if (event.Action == InputEvent::Move) {
    touch->State = Touch::Moved;
    PointerDispatcher::Move(event.Finger, event.Position);
  } else {
    touch->State = Touch::Ended;
    PointerDispatcher::End(event.Finger, event.Position);
  }
  return true;
}

void PlayBack() {
  if (focus) Input::CancelFocus();  // this also closes the on-screen keyboard
  else BackEvent()();
}

void PlayKey(const InputEvent& event) {
  std::erase(pressedKeys, event.Code);
  if (event.Action == InputEvent::KeyUp) return;
  pressedKeys.push_back(event.Code);
  if (event.Code == Key::Escape) PlayBack();
  else if (focus) CatchAndLog([&] { focus->OnKey(event); });
}

bool Play(const InputEvent& event, double since) {
  switch (event.Action) {
    case InputEvent::Press:
    case InputEvent::Move:
    case InputEvent::Release:
    case InputEvent::Cancel: return PlayFinger(event, since);
    case InputEvent::Hover: mouse = event.Position; break;
    case InputEvent::Wheel:
      if (!PointerDispatcher::Wheel(event.Position, event.Notches)) zoom += event.Notches;
      break;
    case InputEvent::KeyDown:
    case InputEvent::KeyUp: PlayKey(event); break;
    case InputEvent::Type:
      if (focus) CatchAndLog([&] { focus->OnText(event.Text); });
      break;
    case InputEvent::Compose:
      if (focus) CatchAndLog([&] { focus->OnCompose(event); });
      break;
    case InputEvent::Back: PlayBack(); break;
  }
  return true;
}

/// Turns the wheel into a pinch where no graphic has handled it. The first simulated finger doesn't move, so that the
/// pinch is no tap.
void PlayZoom() {
  if (zoom == 0 || pinching) return;
  const float step = std::exchange(zoom, 0) > 0 ? PINCH_STEP : -PINCH_STEP;
  if (!touches.empty()) return;
  const float since = float(World::Delta());
  touches.push_back({.Finger = 0, .Position = mouse, .DeltaTime = since, .State = Touch::Stationary});
  touches.push_back({1, mouse + Vec2{PINCH_WIDTH, 0}, {step, 0}, since, Touch::Moved});
  pinching = true;
}

void PlayFrame() {
  AgeTouches();
  size_t played = 0;
  while (played < queue.size()) {
    const QueuedEvent next = std::move(queue[played]);  // a copy, since handling it may queue further events
    if (!Play(next.Event, next.Since)) {
      queue[played] = next;
      break;
    }
    ++played;
  }
  queue.erase(queue.begin(), queue.begin() + ptrdiff_t(played));
  PlayZoom();
  PointerDispatcher::Refresh();
}

}  // namespace

TextInputListener::~TextInputListener() {
  if (focus == this) focus = nullptr;
}

const std::vector<Touch>& Input::Touches() { return touches; }
Vec2 Input::Mouse() { return mouse; }
bool Input::IsKeyDown(Key key) { return std::ranges::find(pressedKeys, key) != pressedKeys.end(); }
const Event<>& Input::Back() { return BackEvent(); }

void Input::QueueEvent(InputEvent event) {
  static const bool JOINED = (World::AddFrameFunction(Stage::Input, PlayFrame), true);
  (void)JOINED;
  const bool moves = event.Action == InputEvent::Move || event.Action == InputEvent::Hover;
  const bool isSame =
      !queue.empty() && queue.back().Event.Action == event.Action && queue.back().Event.Finger == event.Finger;
  if (moves && isSame) queue.back().Event = std::move(event);  // of consecutive movements only the last one is kept
  else queue.push_back({std::move(event), World::Now()});
}

TextInputListener* Input::Focus() { return focus; }

void Input::SetFocus(TextInputListener* listener) {
  focused = true;
  Engine::SetFocus(listener, false);
}

void Input::CancelFocus() { Engine::SetFocus(nullptr, true); }

}  // namespace Engine
