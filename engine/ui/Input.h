#pragma once
// Fingers, mouse, wheel and keys. Positions are screen pixels from the lower left corner.
#include <string>
#include <vector>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"

namespace Engine {

/// A finger on the screen; the left mouse button is finger 0. Its values stay the same for the whole frame.
struct Touch {
  enum Phase { Began, Moved, Stationary, Ended, Cancelled };
  int Finger = 0;
  Vec2 Position, Delta;  // `Delta`: movement since the last frame
  float DeltaTime = 0;   // seconds since the finger's last movement or press
  Phase State = Began;
};

/// Keys with a character have its lower-case code, as Key('a'). The others have SDL's codes.
enum class Key : int {
  // clang-format off
  Backspace = 8, Tab = 9, Enter = 13, Escape = 27, Delete = 127,
  Home = 0x4000004A, PageUp, End = 0x4000004D, PageDown, Right, Left, Down, Up,
  // clang-format on
};

/// An event of the window, or one that a test makes up.
struct InputEvent {
  enum Kind { Press, Move, Release, Cancel, Hover, Wheel, KeyDown, KeyUp, Type, Compose, Back } Action = Press;
  int Finger = 0;
  Vec2 Position;
  float Notches = 0;  // turns of the wheel, positive away from the player
  Key Code{};
  bool Shift = false, Command = false;  // Command: the modifier for shortcuts, Ctrl or ⌘
  std::string Text;                     // typed text, or the text that the input method is composing
  int From = 0, Count = 0;              // characters of Text that the input method is converting
};

/// Receives keyboard input while it has the focus.
class TextInputListener {
 public:
  virtual void OnKey(const InputEvent& key) = 0;
  virtual void OnText(const std::string& typed) = 0;
  virtual void OnCompose(const InputEvent& word) = 0;
  /// Called when the focus has been lost. `cancelled`: by the back button, by Escape or by CancelFocus().
  virtual void OnFocusLost(bool cancelled) = 0;
  /// Returns whether the typed text is hidden, as in password fields. The input method is off then.
  virtual bool IsSecret() const { return false; }

 protected:
  ~TextInputListener();
};

class Input {
 public:
  /// Returns the touches in the order in which they began, including those on the UI.
  static const std::vector<Touch>& Touches();
  static Vec2 Mouse();
  static bool IsKeyDown(Key key);
  /// Notified when the player presses the back button or Escape while nothing has the focus.
  static const Event<>& Back();

  /// Queues an event for the next frame. After a finger was put down or lifted, its next event waits for another frame,
  /// so that each state is visible for one frame.
  static void QueueEvent(InputEvent event);
  /// Queues the events of the window from now on.
  static void ListenToWindow();
  /// Shows or hides the system's input method, on phones with the keyboard. For a secret it stays off where the
  /// platform reports typed characters without it.
  static void ShowKeyboard(bool on, bool secret = false);

  /// Returns the listener that has the keyboard focus, or null. A press takes the focus away unless its handler calls
  /// SetFocus().
  static TextInputListener* Focus();
  static void SetFocus(TextInputListener* listener);
  /// Takes the focus away as the back button does, for a listener whose player hasn't finished.
  static void CancelFocus();
  /// Sets the position of the caret in screen pixels, so that the input method shows its candidates beside it.
  static void SetTextInputArea(Box pixels);
  static std::string ClipboardText();
};

}  // namespace Engine
